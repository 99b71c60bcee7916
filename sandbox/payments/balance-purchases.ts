import { randomUUID } from 'node:crypto';
import type { BalancePurchase, BalancePurchaseRequest, CodeTemplate, InvoiceTopUpRequest } from '@core/records/orders';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { button, shown, validityOf } from '../back-ends/values';
import { factsOf, moneyText, price } from '../countries';
import { refuse, type Call } from '../http/endpoints';
import { offers } from '../world/catalogue';
import { isMobile, topUp, type Line } from '../world/lines';
import { CODE } from '../world/messages';
import type { Purchase } from '../world/purchase-types';
import type { World } from '../world/world';
import { TRANSFER_MESSAGE } from './balance-transfers';
import { borrow, isLoan } from './loans';
import { methodsFor, TOP_UP_ID } from './payment-methods';
import {
  parseAmount,
  completePurchase,
  moneySources,
  numberOf,
  productOf,
  requireMobileLine,
  requireCode,
  topUpAmount,
} from './purchases';

/**
 * Declares the endpoints for purchases from the balance or with the bill. They have no order, so a request that is sent
 * twice buys twice.
 */
export function balancePurchaseRoutes({ app, content, openApp, openContent, world }: BackEnds): void {
  // Declare the endpoint at both back ends: purchases with a one-time code go to the content back end, all others to
  // the app back end.
  for (const backEnd of new Set([app, content])) {
    backEnd.post(
      '/api/v2.0/mobile/upselling/subscribers/:number/acquiredoffers?[type=loan]&targetMsisdn&_format=json',
      (call) => (isLoan(call) ? borrow(call, world) : buy(call, world)),
    );
  }

  app.post('/api/v2.0/mobile/upselling/subscribers/:number/rechargeclaim?_format=json&targetMsisdn', (call) =>
    claim(call, world),
  );

  // Don't require a bearer token for a one-time code, because the app sends none if the user requests another code.
  (world.country === 'CO' ? openApp : openContent).post(
    '/api/v2.0/mobile/otp/subscribers/:number/code?_format=json',
    (call: Call): CodeTemplate => {
      const { templateId } = call.requireFields('templateId');
      if (templateId === TRANSFER_MESSAGE) {
        const { amount, targetmsisdn } = call.within('params').requireFields('amount', 'targetmsisdn');
        if (!(Number(amount) > 0)) throw refuse(400, `"${amount}" is no amount`);
        requireMobileLine(world, targetmsisdn);
      }
      const line = requireMobileLine(world, call.path['number']);
      world.messages.sendCode('pay from a line', numberOf(line));
      return {
        config: {
          title: shown(`Te enviamos un código al ${line.account.displayId}`),
          description: shown(
            `Escríbelo para confirmar tu ${templateId === TRANSFER_MESSAGE ? 'transferencia' : 'compra'}.`,
          ),
          forms: {
            code: {
              show: true,
              label: 'Código',
              placeholder: '000000',
              type: 'tel',
              validations: { required: true, minLength: CODE.length, maxLength: CODE.length },
            },
          },
          actions: {
            cancel: button('Nuevo código'),
            purchase: button('Confirmar'),
            newCode: button('Otro código'),
            confirm: button('Pagar'),
          },
        },
      };
    },
  );
}

function buy(call: CustomerCall, world: World): BalancePurchase {
  const body = call.body as unknown as BalancePurchaseRequest | InvoiceTopUpRequest;
  const purchase = purchaseOf(call, body, world);
  const { amount, offer, receiver } = purchase;
  const { country } = world;

  const method = methodsFor(purchase, world)[body.paymentMethodName];
  const name = method?.paymentMethodName;
  if (!method || !name || !moneySources[name] || moneySources[name] === 'loan')
    throw refuse(400, `"${body.paymentMethodName}" can't pay this`);
  if (name === 'invoiceChargeSecurity') requireCode(world, numberOf(purchase.line), body.verificationCode);
  if (method.otpRequired && !('otpValidation' in body && body.otpValidation?.token === CODE))
    throw refuse(400, 'El código no es correcto.');

  const transactionId = randomUUID();
  // Answer with the status 200 even if the balance is too small, as the real back ends do.
  if (!completePurchase(world, purchase, { id: transactionId, method: name })) {
    const result = {
      value: false,
      label: 'Tu compra no se realizó',
      formattedValue: 'Tu saldo no es suficiente.',
      show: true,
    };
    return { data: { result } };
  }
  const text = `${productOf(purchase)} para el ${receiver.account.displayId}`;
  return {
    data: {
      ...(!offer?.slow && { result: { value: true, label: '¡Compra exitosa!', formattedValue: text, show: true } }),
      transactionId,
      transactionDetails: {
        detail: shown(productOf(purchase), 'Detalle:'),
        ...(offer && { validity: validityOf(offer) }),
        targetMSISDN: shown(receiver.account.displayId ?? '', 'Número de línea:'),
        price: shown(moneyText(country, amount), 'Total:'),
        orderId: shown(transactionId.slice(0, 8).toUpperCase(), 'Orden:'),
      },
      paymentMethod: shown(method.label ?? '', 'Método de pago:'),
    },
    config: {},
  };
}

/**
 * Tops up a line with the code of a printed top-up card. The customer has paid for the card in a shop, so nothing is
 * charged here.
 */
function claim(call: CustomerCall, world: World): BalancePurchase {
  call.ownLine();
  const { code } = call.requireFields('code', 'transactionId');
  const receiver = requireMobileLine(world, call.query['targetMsisdn']);
  const amount = topUpAmount(receiver, price(world.country, 5));
  if (!/^\d{8,}$/.test(String(code))) throw refuse(400, 'El código de la tarjeta no es válido.');
  if (world.usedCodes.has(code)) throw refuse(400, 'Esta tarjeta ya fue usada.');
  world.usedCodes.add(code);
  topUp(receiver, amount);
  const text = `${moneyText(world.country, amount)} para el ${receiver.account.displayId}`;
  return {
    data: { result: { value: true, label: '¡Recarga exitosa!', formattedValue: text, show: true } },
    config: {},
  };
}

function purchaseOf(call: CustomerCall, body: BalancePurchaseRequest | InvoiceTopUpRequest, world: World): Purchase {
  const { customer } = call;
  const { country } = world;
  const line = payerOf(call);
  const receiver = requireMobileLine(world, call.query['targetMsisdn']);
  const topUpOf = (sent: unknown): Purchase => {
    return { kind: 'topups', customer, line, receiver, amount: topUpAmount(receiver, sent) };
  };
  if (!('packageId' in body)) {
    if (body.targetMsisdn !== call.query['targetMsisdn'])
      throw refuse(400, 'The field "targetMsisdn" names another line');
    // The amount may be wrapped in a list, because the app returns it exactly as it received it with the order details.
    return topUpOf(Array.isArray(body.amount) ? body.amount[0]?.amount : body.amount);
  }
  const { currencyId } = factsOf(country).money;
  if (body.paymentCurrencyId !== currencyId) throw refuse(400, `The currency is ${currencyId}`);
  if (body.packageId === TOP_UP_ID) return topUpOf(body.paymentAmount);
  const offer = offers.find(({ id }) => id === String(body.packageId));
  if (!offer) throw refuse(404, 'Este paquete ya no está disponible.');
  const amount = price(country, offer.dollars);
  if ((amount ? parseAmount(country, body.paymentAmount) : Number(body.paymentAmount)) !== amount)
    throw refuse(400, `El precio es ${moneyText(country, amount)}.`);
  return { kind: 'packets', customer, line, receiver, amount, offer };
}

/** Returns the line that pays. Purchases with a one-time code contain its number without the dialling prefix. */
function payerOf(call: CustomerCall): Line {
  const { number } = call.path;
  return call.customer.lines.find((line) => isMobile(line) && line.account.displayId === number) ?? call.ownLine();
}
