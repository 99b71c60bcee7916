import { address } from '../api/address';
import type { AccountType } from '../names/accounts';
import { type PaymentMethodCode, paymentMethodCodes } from '../names/payments';
import { type LinkQuery, linkQueryOf } from './link-query';

/*
 * Return links of payments: addresses at which banks and wallets send the customer back. They contain the paying
 * account and the order:
 *
 *     /status/mobile/packets/subscribers/50760010101/po/4711
 */

export interface PaymentReturn {
  readonly accountType: AccountType;
  readonly kind: 'packets' | 'topups' | 'invoices';
  readonly accountNumber: string;
  readonly purchaseOrderId: string;
  readonly method?: PaymentMethodCode;
  /** Code with which the wallet proves that the customer has allowed the payment. It is never stored. */
  readonly norvoMoneyCode?: string;
}

/** Payment methods by the names that return links use: the method's code in lower case, with or without "async_". */
const ReturnMethodCodes: ReadonlyMap<string, PaymentMethodCode> = new Map(
  // If two methods share a name, the one that is paid outside the app takes precedence, because it is added last.
  ['', 'async_'].flatMap((start) =>
    paymentMethodCodes
      .filter((code) => code.toLowerCase().startsWith(start))
      .map((code) => [code.toLowerCase().slice(start.length), code] as const),
  ),
);

/**
 * Payment methods of return links that begin with "status_nm", which only the operator's wallet uses. The customer may
 * return in another browser, which has no record of the order's method.
 */
const walletMethods = {
  packets: 'Async_NorvoMoney',
  topups: 'Async_NorvoMoney',
  invoices: 'Async_NorvoMoney_Inv',
} as const satisfies Record<PaymentReturn['kind'], PaymentMethodCode>;

const usualPlaces = [
  'mobile/packets/subscribers',
  'mobile/topups/subscribers',
  'mobile/invoices/subscribers',
  'home/invoices/billingaccounts',
];

/** Valid return addresses by their first word, which sometimes names the payment method. */
const returnPlaces: ReadonlyMap<string, readonly string[]> = new Map([
  ['status', usualPlaces],
  ['status_nm', usualPlaces],
  ['status_clave', usualPlaces],
  ['bitcoins', usualPlaces],
  ['yappy', usualPlaces],
  ['paypal', ['mobile/packets/subscribers', 'mobile/topups/subscribers', 'home/packets/billingaccounts']],
]);

export function isPaymentReturn(path: string): boolean {
  const [, door, accountType, kind, holder, account] = path.split('/');
  const isPlace = returnPlaces.get(door)?.includes(`${accountType}/${kind}/${holder}`) ?? false;
  return isPlace && account !== undefined;
}

/**
 * Reads a return address. `methodOf` looks up the method of an order that the address doesn't name. Returns undefined
 * if the address contains no order.
 */
export function paymentReturnOf(
  path: string,
  query: LinkQuery = {},
  methodOf: (purchaseOrderId: string) => PaymentMethodCode | undefined = () => undefined,
): PaymentReturn | undefined {
  if (!isPaymentReturn(path)) return undefined;
  const [, door, accountType, kind, , ...rest] = path.split('/');
  // Some payment pages append their parameters to the path with "&", without a "?".
  const [order, ...more] = rest.join('/').split('&');
  const parameters = { ...linkQueryOf(`?${more.join('&')}`), ...query };
  const word = parameters['lapPaymentMethodType'] || (ReturnMethodCodes.has(door) ? door : undefined);
  const [, accountNumber = '', purchaseOrderId = ''] = /^([^/]+)\/(?:.*?po\/([^/]+))?/.exec(order) ?? [];
  const known = door === 'status_nm' ? walletMethods[kind as PaymentReturn['kind']] : undefined;
  const method = word ? ReturnMethodCodes.get(word.toLowerCase()) : (known ?? methodOf(purchaseOrderId));
  // Only the return from a Wompi subscription has no order.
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

/** Returns a return address for an order, without the wallet's code. The address can open the order again later. */
export function returnLinkOf({ accountType, kind, accountNumber, purchaseOrderId, method }: PaymentReturn): string {
  const holder = accountType === 'home' ? 'billingaccounts' : 'subscribers';
  // Return addresses for packages of home accounts can't begin with "status", so "paypal" is used. The method that is
  // appended overrides that word.
  const door = accountType === 'home' && kind === 'packets' ? 'paypal' : 'status';
  const path = address`/${door}/${accountType}/${kind}/${holder}/${accountNumber}/po/${purchaseOrderId}`;
  return method ? `${path}&lapPaymentMethodType=${method}` : path;
}
