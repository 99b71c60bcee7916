import { address } from '../api/address';
import type { AccountType } from '../names/accounts';
import { type PaymentMethodCode, paymentMethodCodes } from '../names/payments';
import { type LinkQuery, linkQueryOf } from './link-query';

/*
 * The addresses at which banks and wallets send the customer back, with the paying account and the order in them:
 *
 *     /status/mobile/packets/subscribers/50760010101/po/4711
 */

export interface PaymentReturn {
  readonly accountType: AccountType;
  readonly kind: 'packets' | 'topups' | 'invoices';
  readonly accountNumber: string;
  readonly purchaseOrderId: string;
  readonly method?: PaymentMethodCode;
  /** The wallet's proof of the payment. It is never written down. */
  readonly norvoMoneyCode?: string;
}

const place =
  /^\/(?:status|status_nm|status_clave|(bitcoins|yappy|paypal))\/(mobile|home)\/(packets|topups|invoices)\/(?:subscribers|billingaccounts)(?:\/(.*))?$/;

/** Words that stand for a method, as do the codes themselves. In lower case. */
const ReturnMethodCodes: Readonly<Record<string, PaymentMethodCode | undefined>> = {
  ...Object.fromEntries(paymentMethodCodes.map((code) => [code.toLowerCase(), code])),
  pse: 'Async_PSE',
  nequi: 'Async_Nequi',
  bancolombia: 'Async_Bancolombia',
  norvomoney: 'Async_NorvoMoney',
  bitcoins: 'Async_bitcoins',
  yappy: 'Async_Yappy',
  paypal: 'Async_Paypal',
};

export const isPaymentReturn = (path: string): boolean => place.test(path);

/** What the address says; `methodOf` knows that of an order. Nothing when there is no order to ask for. */
export function paymentReturnOf(
  path: string,
  query: LinkQuery = {},
  methodOf: (purchaseOrderId: string) => PaymentMethodCode | undefined = () => undefined,
): PaymentReturn | undefined {
  const [, door, accountType, kind, rest = ''] = place.exec(path) ?? [];
  // Some hang their parameters on the path itself.
  const [order, ...more] = rest.split('&');
  const parameters = { ...linkQueryOf(`?${more.join('&')}`), ...query };
  const word = parameters['lapPaymentMethodType'] || door;
  const [, accountNumber = '', purchaseOrderId = ''] = /^([^/]+)\/(?:.*?po\/([^/]+))?/.exec(order) ?? [];
  const method = word ? ReturnMethodCodes[word.toLowerCase()] : methodOf(purchaseOrderId);
  // Of a subscription there is no order.
  if (!(accountNumber && purchaseOrderId) && method !== 'Async_Wompi') return undefined;
  return {
    accountType: accountType as PaymentReturn['accountType'],
    kind: kind as PaymentReturn['kind'],
    accountNumber,
    purchaseOrderId,
    method,
    norvoMoneyCode: parameters['code'] || undefined,
  };
}

/** The same address with all but the wallet's code, to lead back to the order once more. */
export function returnLinkOf({ accountType, kind, accountNumber, purchaseOrderId, method }: PaymentReturn): string {
  const holder = accountType === 'home' ? 'billingaccounts' : 'subscribers';
  const path = address`/status/${accountType}/${kind}/${holder}/${accountNumber}/po/${purchaseOrderId}`;
  return method ? `${path}&lapPaymentMethodType=${method}` : path;
}
