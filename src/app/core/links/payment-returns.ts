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

/** What they call a method: its code, with or without how it begins. In lower case. */
const ReturnMethodCodes: ReadonlyMap<string, PaymentMethodCode> = new Map(
  // Of two that would be called alike, the one that is paid outside is meant.
  ['', 'async_'].flatMap((start) =>
    paymentMethodCodes
      .filter((code) => code.toLowerCase().startsWith(start))
      .map((code) => [code.toLowerCase().slice(start.length), code] as const),
  ),
);

/** Only the wallet returns to "status_nm", maybe in another browser, which knows nothing of the order. */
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

/** All return addresses, by their first word. Some of these words name the payment method. */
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

/** What the address says; `methodOf` knows that of an order. Nothing when there is no order to ask for. */
export function paymentReturnOf(
  path: string,
  query: LinkQuery = {},
  methodOf: (purchaseOrderId: string) => PaymentMethodCode | undefined = () => undefined,
): PaymentReturn | undefined {
  if (!isPaymentReturn(path)) return undefined;
  const [, door, accountType, kind, , ...rest] = path.split('/');
  // Some hang their parameters on the path itself.
  const [order, ...more] = rest.join('/').split('&');
  const parameters = { ...linkQueryOf(`?${more.join('&')}`), ...query };
  const word = parameters['lapPaymentMethodType'] || (ReturnMethodCodes.has(door) ? door : undefined);
  const [, accountNumber = '', purchaseOrderId = ''] = /^([^/]+)\/(?:.*?po\/([^/]+))?/.exec(order) ?? [];
  const known = door === 'status_nm' ? walletMethods[kind as PaymentReturn['kind']] : undefined;
  const method = word ? ReturnMethodCodes.get(word.toLowerCase()) : (known ?? methodOf(purchaseOrderId));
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
  // Packages of home accounts have no address that begins with "status". The method that follows overrides this word.
  const door = accountType === 'home' && kind === 'packets' ? 'paypal' : 'status';
  const path = address`/${door}/${accountType}/${kind}/${holder}/${accountNumber}/po/${purchaseOrderId}`;
  return method ? `${path}&lapPaymentMethodType=${method}` : path;
}
