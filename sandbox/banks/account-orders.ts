import { randomUUID } from 'node:crypto';
import type { CustomerCall } from '../back-ends/back-ends';
import { button, link, shown } from '../back-ends/values';
import { refuse } from '../http/endpoints';
import { isNativeNequi } from '../payments/payment-methods';
import { refuseOrder, settle } from '../payments/settlement';
import { maskedAccountNumber, type PaymentAccount } from '../world/bank';
import type { MethodsOf, Order } from '../world/purchase-types';
import type { AsyncMethod } from './async-method';
import { bankPageAnswer, bankMethod, requireSamePurchase } from './bank-orders';
import { nequiAppTexts, bankTerms, formsOf } from './payment-accounts';

/** Phone numbers with this ending have no account at Nequi or Yappy. */
const NO_ACCOUNT = '000';

/** Returns the accounts that can pay an order. Stored accounts are only listed in full sessions. */
const accountConfig: AsyncMethod['orderConfig'] = ({ method, purchase }, world, { origin, signIn }) => {
  const own = signIn.secure ? purchase.customer.paymentAccounts.filter((account) => account.method === method) : [];
  return {
    accounts: {
      previousAccounts: own.map((account) => ({
        maskedAccountId: { ...shown(maskedAccountNumber(account)), value: account.number },
        tokenId: shown(account.id),
      })),
    },
    forms: formsOf(method, world, signIn.secure),
    termsAndConditions: bankTerms(origin),
    actions: { login: link('Usar una cuenta guardada'), cancel: button('Cancelar'), submit: button('Continuar') },
  };
};

/** Checks the paying account. A new account is stored if the customer wants that and the session is a full one. */
function checkPayingAccount(call: CustomerCall, { method }: Order, number: string, isKept: boolean): void {
  const { customer, body, signIn } = call;
  const { paymentAccounts } = customer;
  const isStored = (account: PaymentAccount) => account.method === method && account.id === body['tokenId'];
  if (body['tokenId'] !== undefined) {
    if (!paymentAccounts.some(isStored)) throw refuse(403, "The account is not the customer's");
    return;
  }
  const isKnown = paymentAccounts.some((account) => account.method === method && account.number === number);
  if (isKept && signIn.secure && !isKnown) paymentAccounts.push({ id: randomUUID(), method, number });
}

/**
 * Payments that the customer accepts in Nequi's app. The order is paid once our app confirms that the customer has
 * accepted.
 */
const nequi: AsyncMethod = {
  orderConfig: accountConfig,
  confirm: (call, order, world) => {
    const { body, origin } = call;
    if (body['isNative'] !== true) throw refuse(400, 'The field "isNative" is missing');
    if (body['confirmSubscription'] === true) {
      if (!order.account) throw refuse(409, 'Todavía no elegiste una cuenta.');
      settle(world, order);
      return { data: { purchaseOrderId: shown(order.id) } };
    }
    const { numberSubscription } = call.requireFields('deviceId', 'numberSubscription');
    requireSamePurchase(call, order);
    if (numberSubscription.endsWith(NO_ACCOUNT)) {
      refuseOrder(order, 'Este número no tiene Nequi.');
      throw refuse(402, 'Este número no tiene Nequi.');
    }
    checkPayingAccount(call, order, numberSubscription, true);
    order.account = numberSubscription;
    return {
      data: { purchaseOrderId: shown(order.id) },
      config: { pending: { show: true, actions: nequiAppTexts(origin, 'payment') } },
    };
  },
};

/** Payments with a Bancolombia account: a stored one pays at once, a new one on the bank's page. */
const bancolombia: AsyncMethod = {
  orderConfig: accountConfig,
  confirm: (call, order, world) => {
    requireSamePurchase(call, order);
    const data = { purchaseOrderId: shown(order.id) };
    if (call.body['tokenId'] !== undefined) {
      checkPayingAccount(call, order, '', false);
      settle(world, order);
      return { data };
    }
    const { documentNumber } = call.requireFields('deviceId', 'documentType', 'documentNumber', 'email');
    checkPayingAccount(call, order, documentNumber, call.body['rememberSubscription'] === true);
    return { data: { ...data, ...bankPageAnswer(call.origin, order, world) } };
  },
};

const yappy: AsyncMethod = {
  orderConfig: accountConfig,
  confirm: (call, order, world) => {
    const { numberSubscription } = call.requireFields('deviceId', 'numberSubscription');
    if (numberSubscription.endsWith(NO_ACCOUNT)) throw refuse(402, 'Este número no tiene Yappy.');
    return { data: { purchaseOrderId: shown(order.id), ...bankPageAnswer(call.origin, order, world) } };
  },
};

/** Returns the way to pay an order with Nequi: packages are paid on Nequi's page, everything else in Nequi's app. */
const nequiOf = ({ purchase }: Order): AsyncMethod => (isNativeNequi(purchase) ? nequi : bankMethod);

export const accountMethods: Record<MethodsOf<'account'>, AsyncMethod> = {
  Async_Nequi: {
    orderConfig: (order, ...more) => nequiOf(order).orderConfig(order, ...more),
    confirm: (call, order, world) => nequiOf(order).confirm(call, order, world),
  },
  Async_Bancolombia: bancolombia,
  Async_Yappy: yappy,
};
