/*
 * Moves balance from the customer's line to another in three requests: formOf describes the form,
 * check previews the transfer, and transfer carries it out through completePurchase. Between the
 * last two, the app asks for a one-time code with the template id that check returns. The preview
 * reserves nothing and is not stored, so transfer works out limits and fee again from the line.
 * All steps share feeOf and limitsOf, which keeps the announced cost equal to the charged one.
 */
import { randomUUID } from 'node:crypto';
import type { BalanceTransferForm, CheckedTransfer } from '@core/records/balance-transfers';
import type { BalancePurchase } from '@core/records/orders';
import { DiallingCode } from '../../src/app/core/names/countries';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { button, shown, shownMoney } from '../back-ends/values';
import { factsOf, moneyText, price } from '../countries';
import { refuse } from '../http/endpoints';
import { roundToCents, type Line } from '../world/lines';
import type { World } from '../world/world';
import { completePurchase, numberOf, requireMobileLine, requireCode, takesTopUps } from './purchases';

const subscriber = '/api/v2.0/mobile/balancemanagement/subscribers/:number';

/** Template id of the message that contains the one-time code for a transfer. */
export const TRANSFER_MESSAGE = 'TRANSFERENCIA';

/**
 * Declares the endpoints for balance transfers to other lines. A request that is sent twice transfers the amount twice.
 */
export function balanceTransferRoutes({ app, content, world }: BackEnds): void {
  // The three endpoints belong together at one back end: the app back end in Colombia, the content
  // back end elsewhere.
  const backEnd = world.country === 'CO' ? app : content;
  backEnd.get(`${subscriber}/securetransferform?_format=json`, (call) => formOf(call.ownMobileLine()));
  backEnd.post(`${subscriber}/securetransferform?_format=json`, (call) => check(call, world));
  backEnd.post(`${subscriber}/securetransfer?_format=json`, (call) => transfer(call, world));
}

/**
 * The fee is paid by the sender on top of the transferred value, so limitsOf applies to the value
 * without it.
 */
const feeOf = ({ country }: Line): number => price(country, 0.25);
const limitsOf = ({ country }: Line) => ({ min: price(country, 1), max: price(country, 20) });

/**
 * The form is enabled only if the balance covers the smallest transfer plus the fee. With a
 * minimum of 1 and a fee of 0.25, a balance of 1.20 leaves it disabled.
 */
function formOf(line: Line): BalanceTransferForm {
  const { country, balance } = line;
  const { min, max } = limitsOf(line);
  const { length } = factsOf(country).mobile;
  return {
    data: {
      balance: shownMoney(country, balance, 'Saldo actual'),
      fee: shownMoney(country, feeOf(line), 'Costo de la transferencia'),
    },
    config: {
      title: shown('Transfiere saldo'),
      form: {
        enableForm: balance >= min + feeOf(line),
        targetMsisdn: {
          show: true,
          label: 'Número Norvo que recibe',
          type: 'tel',
          placeholder: '0'.repeat(length),
          description: `Ingresa los ${length} dígitos de un número Norvo.`,
          validations: { minLength: length, maxLength: length },
        },
        transferAmount: {
          show: true,
          label: 'Valor a transferir',
          type: 'number',
          placeholder: '0',
          description: `Desde ${moneyText(country, min)} hasta ${moneyText(country, max)}.`,
          validations: { minValue: min, maxValue: String(max) },
        },
      },
      actions: { submit: button('Transferir'), messageAction: button('Recargar') },
      message: 'Tu saldo no alcanza para una transferencia.',
      footer: '<p>El saldo transferido <b>no se puede devolver</b>.</p>',
    },
  };
}

/**
 * Changes nothing. Wrong input is reported beside its field, for number and amount at once,
 * instead of being refused with an error status.
 */
function check(call: CustomerCall, world: World): CheckedTransfer {
  const line = call.ownMobileLine();
  const { country, balance } = line;
  const { targetMsisdn, amount: typed } = call.requireFields('targetMsisdn', 'amount');
  // The customer types the number without the dialling code, so it is added for the lookup.
  const receiver = world.mobileLine(DiallingCode[country] + targetMsisdn);
  const amount = Number(typed);
  const { min, max } = limitsOf(line);
  // Rounding removes binary fractions such as 0.1 + 0.2 = 0.30000000000000004, which could make a
  // total that equals the balance seem too large.
  const total = roundToCents(amount + feeOf(line));
  // Holds a message, or false if the number is fine. The missing receiver is tested first, so
  // takesTopUps gets an existing line.
  const wrongNumber =
    !receiver || !takesTopUps(receiver)
      ? 'Este número no puede recibir saldo.'
      : receiver === line && 'Es el número de tu propia línea.';
  // The negated range test also catches NaN from text that is no number. An amount with fractions
  // of a cent differs from its rounded value and is rejected. The balance is compared last, and a
  // total equal to it passes: 4.75 plus a fee of 0.25 fits a balance of 5.
  const wrongAmount =
    !(amount >= min && amount <= max) || roundToCents(amount) !== amount
      ? 'Este valor no se puede transferir.'
      : total > balance && `Tu saldo de ${moneyText(country, balance)} no alcanza.`;
  // A missing receiver has already set wrongNumber; testing it again lets TypeScript treat
  // receiver as defined below.
  if (wrongNumber || wrongAmount || !receiver) {
    return {
      data: {
        targetMsisdn: { value: wrongNumber || '', show: Boolean(wrongNumber) },
        transferAmount: { value: wrongAmount || '', show: Boolean(wrongAmount) },
      },
      config: { result: 'fail' },
    };
  }
  return {
    data: {
      productType: shown('Transferencia de saldo', 'Producto:'),
      transferAmount: shownMoney(country, amount, 'Valor a transferir:'),
      fee: shownMoney(country, feeOf(line), 'Costo:'),
      totalTransferAmount: shownMoney(country, total, 'Total:'),
      // The app has to send the receiver's number back in the request for the transfer.
      targetMsisdn: { ...shown(receiver.account.displayId, 'Recibe:'), value: numberOf(receiver) },
      paymentMethod: shown('Saldo', 'Método de pago:'),
      balance: shownMoney(country, balance, 'Saldo actual:'),
      newBalance: shownMoney(country, roundToCents(balance - total), 'Saldo después:'),
    },
    config: {
      result: 'success',
      description: 'El saldo llega de inmediato al número que lo recibe.',
      confirmation: { otpTemplateId: TRANSFER_MESSAGE },
      actions: { cancel: button('Cancelar'), confirm: button('Transferir') },
    },
  };
}

function transfer(call: CustomerCall, world: World): BalancePurchase {
  const line = call.ownMobileLine();
  const { country, account } = line;
  const {
    targetMsisdn,
    amount: sent,
    verificationCode,
  } = call.requireFields('targetMsisdn', 'amount', 'verificationCode');
  // Unlike in check, no dialling code is added, because the app sends back the value that numberOf
  // produced there.
  const receiver = requireMobileLine(world, targetMsisdn);
  const credited = Number(sent);
  const { min, max } = limitsOf(line);
  // Repeated here because this request can arrive without a preceding check.
  if (!takesTopUps(receiver) || receiver === line || !(credited >= min && credited <= max))
    throw refuse(400, 'Esta transferencia no es posible.');
  // The code belongs to the paying line, the number under which the code endpoint sent it. It is
  // examined only once receiver and limits are accepted.
  requireCode(world, numberOf(line), verificationCode);

  // The purchase carries both figures: for a credited value of 5 and a fee of 0.25, amount is
  // 5.25.
  const amount = roundToCents(credited + feeOf(line));
  const purchase = { kind: 'transfers', customer: call.customer, line, receiver, amount, credited } as const;
  const transactionId = randomUUID();
  // Answer with the status 200 even if the balance is too small, as the real back ends do.
  if (!completePurchase(world, purchase, { id: transactionId, method: 'coreBalance' })) {
    const formattedValue = 'Tu saldo no es suficiente.';
    return { data: { result: { value: false, label: 'No se transfirió tu saldo', formattedValue, show: true } } };
  }
  // Names the credited value, without the fee; the details below list fee and total separately.
  const text = `${moneyText(country, credited)} para el ${receiver.account.displayId}`;
  return {
    data: {
      result: { value: true, label: '¡Transferencia exitosa!', formattedValue: text, show: true },
      transactionId,
      transactionDetails: {
        productType: shown('Transferencia de saldo', 'Producto:'),
        originMsisdn: shown(account.displayId, 'Envía:'),
        targetMsisdn: shown(receiver.account.displayId, 'Recibe:'),
        fee: shownMoney(country, feeOf(line), 'Costo:'),
        totalTransferAmount: shownMoney(country, credited, 'Valor transferido:'),
        totalTransfer: shownMoney(country, amount, 'Total:'),
      },
      paymentMethod: shown('Saldo', 'Método de pago:'),
    },
    config: {},
  };
}
