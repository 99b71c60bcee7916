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
  /** Code with which the operator's wallet proves that the customer has allowed the payment. It is never stored. */
  readonly norvoMoneyCode?: string;
}

/** Payment methods by the names that return links use: the method's code in lower case, with or without "async_". */
const ReturnMethodCodes: ReadonlyMap<string, PaymentMethodCode> = new Map(
  // The name "norvomoney" fits two payment methods: "norvoMoney" and "Async_NorvoMoney". Put the second one into this
  // map last, so that it replaces the first, because customers return by a link only after paying with the second one.
  ['', 'async_'].flatMap((start) =>
    paymentMethodCodes
      .filter((code) => code.toLowerCase().startsWith(start))
      .map((code) => [code.toLowerCase().slice(start.length), code] as const),
  ),
);

/**
 * Payment methods of orders whose return links begin with "status_nm". Only the operator's wallet uses such links, so
 * the method is known even if the customer returns in a browser that has no record of the order.
 */
const walletMethods = {
  packets: 'Async_NorvoMoney',
  topups: 'Async_NorvoMoney',
  invoices: 'Async_NorvoMoney_Inv',
} as const satisfies Record<PaymentReturn['kind'], PaymentMethodCode>;

const usualPaths = [
  'mobile/packets/subscribers',
  'mobile/topups/subscribers',
  'mobile/invoices/subscribers',
  'home/invoices/billingaccounts',
];

/**
 * Valid addresses for the return from a payment, by the first segment of their path. This segment sometimes names the
 * payment method.
 */
const returnPaths: ReadonlyMap<string, readonly string[]> = new Map([
  ['status', usualPaths],
  ['status_nm', usualPaths],
  ['status_clave', usualPaths],
  ['bitcoins', usualPaths],
  ['yappy', usualPaths],
  ['paypal', ['mobile/packets/subscribers', 'mobile/topups/subscribers', 'home/packets/billingaccounts']],
]);

export function isPaymentReturn(path: string): boolean {
  const [, firstWord, accountType, kind, holder, account] = path.split('/');
  const isReturn = returnPaths.get(firstWord)?.includes(`${accountType}/${kind}/${holder}`) ?? false;
  return isReturn && account !== undefined;
}

/**
 * Reads the order and its payment method from the address of a return link. `methodOf` looks up the method if the
 * address doesn't name it. Returns undefined if the address contains no order.
 */
export function paymentReturnOf(
  path: string,
  query: LinkQuery = {},
  methodOf: (purchaseOrderId: string) => PaymentMethodCode | undefined = () => undefined,
): PaymentReturn | undefined {
  if (!isPaymentReturn(path)) return undefined;
  const [, firstWord, accountType, kind, , ...rest] = path.split('/');
  // In some return links, the parameters follow the path after "&" instead of "?".
  const [order, ...more] = rest.join('/').split('&');
  const parameters = { ...linkQueryOf(`?${more.join('&')}`), ...query };
  const word = parameters['lapPaymentMethodType'] || (ReturnMethodCodes.has(firstWord) ? firstWord : undefined);
  const [, accountNumber = '', purchaseOrderId = ''] = /^([^/]+)\/(?:.*?po\/([^/]+))?/.exec(order) ?? [];
  const known = firstWord === 'status_nm' ? walletMethods[kind as PaymentReturn['kind']] : undefined;
  const method = word ? ReturnMethodCodes.get(word.toLowerCase()) : (known ?? methodOf(purchaseOrderId));
  // Every return link must name an order, except after the customer has added a bank account at Wompi.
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

/** Returns a link that can open the order again later. It leaves out the wallet's code, which must not be stored. */
export function returnLinkOf({ accountType, kind, accountNumber, purchaseOrderId, method }: PaymentReturn): string {
  const holder = accountType === 'home' ? 'billingaccounts' : 'subscribers';
  // If a package for a home account was bought, the link must begin with "paypal", because the app accepts no such link
  // that begins with "status". The payment method needn't be PayPal: the end of the link can name another one.
  const firstWord = accountType === 'home' && kind === 'packets' ? 'paypal' : 'status';
  const path = address`/${firstWord}/${accountType}/${kind}/${holder}/${accountNumber}/po/${purchaseOrderId}`;
  return method ? `${path}&lapPaymentMethodType=${method}` : path;
}
