/*
 * Takes wallet payments from opening to settlement. `open` stores the order in `world.orders` and,
 * with what the wallet demands, in the local `orders` map; `answer` turns that into rows and
 * forms, also when the app reads the order again. The PUT calls `requireApproval`, which compares
 * the request with those demands, and then settles the order. Methods with a page of their own
 * take a detour in between: the page records an `approvalCode` or refuses the order, then leads
 * back to the app by `returnLink`.
 */
import { randomUUID } from 'node:crypto';
import type { PaymentMethodCode } from '@core/names/payments';
import type { PurchaseOrder, WalletConfirmation } from '@core/records/orders';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { button, link, shown } from '../back-ends/values';
import { refuse } from '../http/endpoints';
import { htmlPage } from '../http/html-page';
import { invoiceForm, requireInvoiceData } from '../payments/invoice-data';
import { billRows, productRows } from '../payments/order-details';
import { linePurchase, ownOrder, statusOf } from '../payments/orders';
import { methodsFor } from '../payments/payment-methods';
import { withOrderAmount, numberOf, requireMobileLine, requireCode } from '../payments/purchases';
import { refuseOrder, settle } from '../payments/settlement';
import { billPurchase } from '../payments/several-bills';
import { WALLET } from '../payments/wallet-methods';
import { CODE } from '../world/messages';
import type { Order, Purchase } from '../world/purchase-types';
import type { WalletDemand } from '../world/world';
import { returnLink } from './bank-page';

/** PIN of all wallet accounts. */
const PIN = '1234';

interface WalletOrder {
  order: Order;
  /**
   * Taken from `world.wallet` at opening, so a later change there doesn't alter what this order
   * needs.
   */
  demand: WalletDemand;
  /** Code that the wallet's page adds to the link back to the app after the customer has authorised the payment. */
  approvalCode?: string;
}

/** Declares the endpoints for orders that are paid with the operator's wallet. */
export function walletRoutes({ app, content, outside, world }: BackEnds): void {
  const { country } = world;
  // It holds the same `Order` objects as `world.orders`, so a change of state shows in both.
  const orders = new Map<string, WalletOrder>();
  const pathOf = (kinds: string) => `/api/v2.0/payment/:accountType/:kind{${kinds}}/:holder/:number`;
  const resource = 'norvomoney/purchaseorders';

  const open = (call: CustomerCall, purchase: Purchase): PurchaseOrder => {
    const method = call.requireFields('deviceId', 'paymentMethodName').paymentMethodName as PaymentMethodCode;
    // The first letter is left out, so names with "NorvoMoney" and "norvoMoney" both match.
    if (!method.includes('orvoMoney') || !methodsFor(purchase, world)[method])
      throw refuse(400, `"${method}" can't pay this`);
    // Bills must name the account that pays. For packages and top-ups `payer` stays undefined, and
    // `requireApproval` uses the number of the purchase's own line instead.
    const payer = purchase.kind === 'invoices' ? call.requireFields('payerAccount').payerAccount : undefined;
    if (payer) requireMobileLine(world, payer);
    const order: Order = { id: randomUUID(), purchase: withOrderAmount(purchase, world), method, state: 'open', payer };
    const opened = { order, demand: world.wallet };
    world.orders.set(order.id, order);
    orders.set(order.id, opened);
    return answer(call, opened);
  };
  app.post(`${pathOf('packets|topups')}/${resource}?targetMsisdn&_format=json`, (call) =>
    open(call, linePurchase(call, world)),
  );
  app.post(`${pathOf('invoices')}/${resource}?_format=json`, (call) =>
    open(call, billPurchase(call, call.ownLineCheckingType())),
  );

  const answer = (call: CustomerCall, { order, demand }: WalletOrder): PurchaseOrder => {
    const { id, purchase, method, payer } = order;
    const isBill = purchase.kind === 'invoices';
    const { msisdn, detail, ...rows } = productRows(purchase);
    const field = (label: string, length: number, type: string) => {
      const validations = { required: true, minLength: length, maxLength: length };
      return { show: true, label, type, validations };
    };
    const hidden = { show: false };
    const wantsCode = demand === 'code' || demand === 'both';
    // With "both", a method without its own page gets the PIN and the code field. With
    // Async_NorvoMoney, the PIN field is hidden and `pinless` is true, since the customer
    // authorises on the wallet's page. "account" shows the PIN field too, though `requireApproval`
    // will refuse the payment.
    const wantsPin = ['pin', 'both', 'account'].includes(demand) && !hasOwnPage(method);
    const norvoMoneyForm = {
      code: wantsPin ? field(`PIN de ${WALLET}`, PIN.length, 'password') : hidden,
      otp: wantsCode ? field('Código', CODE.length, 'tel') : hidden,
    };
    const billingDataForm = isBill ? undefined : invoiceForm(country, purchase.customer);
    const infoMessage = {
      description: shown(`Esta línea todavía no tiene una cuenta ${WALLET}.`),
      actions: { register: button('Crear cuenta'), change: button('Cambiar método') },
    };
    const page = hasOwnPage(method)
      ? `/backend/processor/wallet?order=${id}`
      : '/backend/pages/crear-cuenta-norvo-money';
    // Methods with their own page get `forms` as a list, others as one object that also has
    // `infoMessage`.
    return {
      data: {
        ...(isBill ? billRows(purchase) : { ...rows, accountNumber: msisdn, description: detail }),
        purchaseOrderId: { value: id },
        paymentMethod: shown(WALLET, 'Método de pago:'),
        ...(payer && { payerAccount: shown(payer, 'Cuenta que paga:') }),
        pinless: { value: !wantsPin },
        redirectUrl: { value: call.origin + page },
      },
      config: {
        isValidNorvoMoneyAccount: demand !== 'account',
        description: shown(wantsCode && wantsPin ? 'Escribe el código que te enviamos y tu PIN.' : 'Escribe tu PIN.'),
        forms: hasOwnPage(method)
          ? [{ billingDataForm }, { norvoMoneyForm }]
          : { billingDataForm, norvoMoneyForm, infoMessage },
        confirmation: {
          otpTemplateId: 'NORVO_MONEY',
          confirmationTitle: { show: true, label: `Revisa tu pago con ${WALLET}` },
          invoiceDetails: { show: true, label: 'Datos de tu factura' },
          actions: {
            purchase: button('Pagar'),
            cancel: button('Cancelar'),
            changeInvoiceDetails: button('Editar'),
            termsOfServices: link('Términos y condiciones'),
          },
        },
      },
    };
  };

  app.put(`${pathOf('packets|topups|invoices')}/${resource}/:order?_format=json`, (call) => {
    const order = ownOrder(call, world);
    const sent = call.requireFields('purchaseorderId', 'paymentMethodName');
    if (sent.purchaseorderId !== order.id || sent.paymentMethodName !== order.method)
      throw refuse(400, 'The body is about another order');
    if (order.state === 'refused') throw refuse(409, order.reason ?? '');
    // An order that is no longer open skips the approval, so repeating a payment doesn't ask for
    // the PIN or code again.
    if (order.state === 'open') requireApproval(call.body as unknown as WalletConfirmation, order);
    settle(world, order);
    return { data: { purchaseOrderId: shown(order.id) } };
  });

  const requireApproval = (body: WalletConfirmation, { id, method, purchase, payer }: Order): void => {
    const { demand, approvalCode } = orders.get(id) ?? {};
    const wantsCode = demand === 'code' || demand === 'both';
    if (demand === 'account') throw refuse(403, `Esta línea no tiene una cuenta ${WALLET}.`);
    if (hasOwnPage(method)) {
      // `body.code` has two meanings: here it is the approval code from the link back to the app,
      // in the branch below it is the PIN. An approval code must exist even if the wallet demands
      // no code, so the customer has to visit the page first.
      if (!approvalCode || (wantsCode && body.code !== approvalCode))
        throw refuse(403, `Autoriza el pago en ${WALLET}.`);
      if (wantsCode && body.msisdn !== numberOf(purchase.line)) throw refuse(400, 'The field "msisdn" is missing');
    } else if ((demand === 'pin' || demand === 'both') && body.code !== PIN) {
      throw refuse(400, 'El PIN no es correcto.');
    }
    // A demand of "nothing" waives the invoice data as well, and bills have no form for it.
    if (demand !== 'nothing' && purchase.kind !== 'invoices') requireInvoiceData(country, body.billingData);
    // The message code comes last, so a wrong PIN or refused invoice data ends the request before
    // the code is looked at. It belongs to the payer's number if there is one.
    if (wantsCode) requireCode(world, payer ?? numberOf(purchase.line), body.verificationCode);
  };

  content.get(
    `${pathOf('packets|topups|invoices')}/${resource}/:order/status?[targetMsisdn]&_format=json&attempt&[force=true]`,
    (call) => statusOf(call, ownOrder(call, world), world),
  );

  // The app reads the order again when the customer returns from the wallet's page.
  app.get(
    `${pathOf('packets|topups|invoices')}/purchaseorders/:order/orderDetails?targetMsisdn&_format=json`,
    (call): PurchaseOrder => {
      const opened = orders.get(call.path['order']);
      // An unknown id gives undefined, which differs from the line, so it gets the same 404 as an
      // order of another line.
      if (opened?.order.purchase.line !== call.ownLineCheckingType()) throw refuse(404, 'The order is unknown');
      return answer(call, opened);
    },
  );

  outside.get('/backend/processor/wallet?order&[answer]', ({ query, origin }) => {
    const opened = orders.get(query['order']);
    if (!opened) throw refuse(404, 'The order is unknown');
    const { order } = opened;
    const link = (answer: string, text: string) =>
      `<a style="display:block;margin:1rem 0" href="/backend/processor/wallet?order=${order.id}&answer=${answer}">${text}</a>`;
    // The first visit has no answer and shows two links, which lead back here with "yes" or "no".
    if (!query['answer']) return htmlPage(WALLET, link('yes', 'Autorizar el pago') + link('no', 'Rechazar el pago'));
    // `??=` keeps the first code, so authorising again doesn't invalidate a link that was already
    // followed. The code is the part of a UUID before its first hyphen. An answer other than "yes"
    // refuses the order.
    if (query['answer'] === 'yes') opened.approvalCode ??= randomUUID().slice(0, 8);
    else refuseOrder(order, `Rechazaste el pago en ${WALLET}.`);
    // After a refusal the code in the link is empty, unless the customer had authorised the
    // payment before.
    return Response.redirect(`${origin}${returnLink(order)}?code=${opened.approvalCode ?? ''}`);
  });
}

/**
 * The prefix alone decides: "Async_NorvoMoney" has a page, while a method without the prefix is
 * confirmed within the app.
 */
const hasOwnPage = (method: PaymentMethodCode): boolean => method.startsWith('Async_');
