import type { AccountType } from '../names/accounts';
import type { PaymentMethodCode } from '../names/payments';
import { factsOfMethod } from '../payment/payment-facts';
import { address, withQuery } from './address';

/** Data of an order that appear in the addresses of its requests. */
export interface OrderAddressParts {
  accountType: AccountType;
  kind: 'invoices' | 'topups' | 'packets' | 'autopackets';
  /** Number of the account that was selected when the payment began. */
  accountNumber: string;
  /** Id of the account that was selected when the payment began. `subscriptionType` says which kind of id it is. */
  subscriber: string;
  subscriptionType: 'uuid' | 'subscribers' | 'billingaccounts';
  /** Number of the line or account that the payment is for. */
  target: string;
  /** Id of the order. Empty before the order is created. */
  orderId: string;
}

export interface StatusQuestion {
  /** Number of requests for the status of this order so far, including this one. */
  attempt: number;
  /** True if the back end has to give the order a final state before it answers. */
  force: boolean;
}

/** Last part of the address that creates an order. */
export type OrderEndpoint =
  'purchaseorders' | 'purchaseordersasync' | 'bancard/purchaseordersasync' | 'qr/purchaseorders';

const payment = '/api/v2.0/payment';
const json = { _format: 'json' };

/**
 * Returns the start of most addresses for existing orders that are not paid by card. It contains the number of the
 * account that was selected when the payment began.
 */
const asyncOrders = (order: OrderAddressParts) => underOwnNumber({ ...order, kind: asyncKind(order) });
const underOwnNumber = ({ accountType, kind, accountNumber }: OrderAddressParts) => {
  const holder = accountType === 'home' ? 'billingaccounts' : 'subscribers';
  return payment + address`/${accountType}/${kind}/${holder}/${accountNumber}`;
};
/**
 * Returns the kind of an order, as its address contains it. Orders paid through banks and wallets have the same kind
 * for all packages, even for those that renew themselves.
 */
const asyncKind = ({ kind }: Pick<OrderAddressParts, 'kind'>) => (kind === 'autopackets' ? 'packets' : kind);
const purchase = ({ accountType, kind, subscriber, orderId }: OrderAddressParts) =>
  payment + address`/${accountType}/${kind}/subscribers/${subscriber}/purchaseorders/${orderId}`;
const bill = ({ accountType, kind, subscriptionType, subscriber, orderId }: OrderAddressParts) =>
  payment + address`/${accountType}/${kind}/${subscriptionType}/${subscriber}/purchaseorders/${orderId}`;

const ofWallet = (order: OrderAddressParts) => {
  const { accountType, subscriptionType, subscriber, orderId } = order;
  const path = payment + address`/${accountType}/${asyncKind(order)}/${subscriptionType}/${subscriber}`;
  return path + address`/norvomoney/purchaseorders/${orderId}`;
};

/** Returns the last part of the address that creates an order paid through a bank or a wallet. */
const asyncEndpoint = (method: PaymentMethodCode) => {
  const { addressPrefix } = factsOfMethod(method);
  return addressPrefix ? `${addressPrefix}/purchaseordersasync` : 'purchaseordersasync';
};

const targetUnlessBill = ({ kind, target }: OrderAddressParts) => (kind === 'invoices' ? undefined : target);

/**
 * Returns the line or account that gets a purchase, for addresses in which the customer's own account has the same id
 * in both places.
 */
const targetOrSubscriber = ({ target, accountNumber, subscriber }: OrderAddressParts) =>
  target === accountNumber ? subscriber : target;

/*
 * Addresses of the requests for an order paid by card. Some look alike, but the back end expects exactly these
 * differences between them, even in the order of the query values.
 */

interface CardOrderRow {
  pay: (order: OrderAddressParts) => string;
  status: (order: OrderAddressParts, question: StatusQuestion) => string;
  /** Names that failure reports use for the requests `pay` and `status`. */
  events: readonly [pay: string, status: string];
}

const payPurchase: CardOrderRow['pay'] = (order) => withQuery(purchase(order), { targetMsisdn: order.target, ...json });
const purchaseStatus: CardOrderRow['status'] = (order, { attempt, force }) =>
  withQuery(`${purchase(order)}/status`, { targetMsisdn: order.target, attempt, force: force || undefined, ...json });

/** Addresses of orders paid by card, by payment flow. */
export const cardOrders = {
  compras: {
    pay: payPurchase,
    status: purchaseStatus,
    events: ['buyPackagePurchaseOrder', 'buyPackageStatus'],
  },
  recargas: {
    pay: payPurchase,
    status: purchaseStatus,
    events: ['recargaPurchaseOrder', 'recargaStatus'],
  },
  autoPacks: {
    pay: (order) => withQuery(purchase(order), json),
    status: (order, { attempt, force }) =>
      withQuery(`${bill(order)}/status`, { attempt, force: force || undefined, ...json, renew: true }),
    events: ['buyPackagePurchaseOrder', 'payment_status'],
  },
  factura: {
    pay: (order) => withQuery(bill(order), json),
    status: (order, { attempt, force }) =>
      withQuery(`${bill(order)}/status`, { targetMsisdn: order.target, attempt, force: force || undefined, ...json }),
    events: ['send_payment', 'payment_status'],
  },
} as const satisfies Record<string, CardOrderRow>;

const details = ({ accountType, subscriptionType, subscriber }: OrderAddressParts, product: 'packets' | 'recharge') =>
  address`/api/v2.0/${accountType}/upselling/${subscriptionType}/${subscriber}/${product}/orderdetails`;

const enrollments = ({ accountType, subscriptionType, subscriber }: OrderAddressParts) =>
  address`/api/v2.0/recurringpayment/${accountType}/invoices/${subscriptionType}/${subscriber}/enrollments`;

export const orderAddresses = {
  // Endpoints that return the price and the payment methods, before an order is created
  packageDetails: (
    order: OrderAddressParts,
    { paymentMethod, ...query }: { packetId: string | number; deviceId: string; paymentMethod?: string },
  ) =>
    withQuery(details(order, 'packets'), {
      targetMsisdn: targetOrSubscriber(order),
      ...query,
      ...json,
      paymentMethod,
    }),
  topUpDetails: (
    order: OrderAddressParts,
    { amount, paymentMethod }: { amount: string | number; paymentMethod?: string },
  ) =>
    withQuery(details(order, 'recharge'), { amount, targetMsisdn: targetOrSubscriber(order), ...json, paymentMethod }),
  billDetails: (
    { accountType, subscriptionType, subscriber }: OrderAddressParts,
    { paymentMethod, ...query }: { dueamount: string | number; isPartialPayment: boolean; paymentMethod?: string },
  ) => {
    const path = payment + address`/${accountType}/invoices/${subscriptionType}/${subscriber}/orderdetails`;
    return withQuery(path, { ...query, ...json, paymentMethod });
  },
  severalBillsDetails: (
    { accountType, subscriptionType, subscriber }: OrderAddressParts,
    dueamount: string | number,
  ) => {
    const path = payment + address`/${accountType}/invoices/${subscriptionType}/${subscriber}/orderdetails`;
    return withQuery(path, { dueamount, ...json });
  },

  create: (order: OrderAddressParts, endpoint: OrderEndpoint) => {
    const { accountType, kind, subscriptionType, subscriber } = order;
    const path = payment + address`/${accountType}/${kind}/${subscriptionType}/${subscriber}`;
    return withQuery(`${path}/${endpoint}`, { targetMsisdn: targetUnlessBill(order), ...json });
  },
  renew: ({ accountNumber }: Pick<OrderAddressParts, 'accountNumber'>) =>
    payment + address`/mobile/autopackets/subscribers/${accountNumber}/purchaseorders?_format=json&renew=true`,

  /**
   * Loads an order again, with the customer's current cards. Unlike in `asyncOrders`, the address for a package that
   * renews itself contains "autopackets", not "packets".
   */
  readAgain: (order: OrderAddressParts) =>
    withQuery(underOwnNumber(order) + address`/purchaseorders/${order.orderId}`, json),

  // Endpoints for orders that are paid through a bank, a wallet or another outside service
  createAsync: (order: OrderAddressParts, method: PaymentMethodCode) => {
    const { accountType, subscriptionType, subscriber } = order;
    const path = payment + address`/${accountType}/${asyncKind(order)}/${subscriptionType}/${subscriber}`;
    const targetMsisdn = order.kind === 'invoices' ? undefined : targetOrSubscriber(order);
    const { group, addressPrefix } = factsOfMethod(method);
    if (group === 'wallet') return withQuery(`${path}/norvomoney/purchaseorders`, { targetMsisdn, ...json });
    const query = addressPrefix ? { targetMsisdn, ...json } : { ...json, targetMsisdn };
    return withQuery(`${path}/${asyncEndpoint(method)}`, query);
  },
  confirmAsync: (order: OrderAddressParts, method: PaymentMethodCode) =>
    withQuery(`${asyncOrders(order)}/${asyncEndpoint(method)}` + address`/${order.orderId}`, {
      ...json,
      targetMsisdn: targetUnlessBill(order),
    }),
  /** The address for PayPal orders has no query value `_format`, unlike all other addresses. */
  openPaypal: (order: OrderAddressParts) =>
    withQuery(asyncOrders(order) + address`/purchaseordersasync/${order.orderId}`, { targetMsisdn: order.target }),
  asyncStatus: (order: OrderAddressParts, { attempt, force }: StatusQuestion) =>
    withQuery(asyncOrders(order) + address`/purchaseorders/${order.orderId}/status`, {
      attempt,
      ...json,
      force: force || undefined,
      targetMsisdn: targetUnlessBill(order),
    }),
  /**
   * Address that returns the status of an order that is paid outside the app. For packages and top-ups, `targetMsisdn`
   * is the line that was selected when the payment began, even if another line gets the package or top-up.
   */
  progress: (order: OrderAddressParts, method: PaymentMethodCode | undefined, { attempt, force }: StatusQuestion) => {
    const endpoint = method && factsOfMethod(method).addressPrefix ? asyncEndpoint(method) : 'purchaseorders';
    return withQuery(`${asyncOrders(order)}/${endpoint}` + address`/${order.orderId}/status`, {
      targetMsisdn: order.kind === 'invoices' ? undefined : order.accountNumber,
      attempt,
      force: force || undefined,
      ...json,
    });
  },

  // Endpoints for orders that are paid with the operator's wallet
  confirmWallet: (order: OrderAddressParts) => withQuery(ofWallet(order), json),
  /** Loads an order again after the customer returns from the wallet's page. */
  readWalletOrder: (order: OrderAddressParts) =>
    withQuery(asyncOrders(order) + address`/purchaseorders/${order.orderId}/orderDetails`, {
      targetMsisdn: order.accountNumber,
      ...json,
    }),
  walletStatus: (order: OrderAddressParts, method: PaymentMethodCode, { attempt, force }: StatusQuestion) => {
    const { place, asksPayer } = factsOfMethod(method);
    return withQuery(`${ofWallet(order)}/status`, {
      targetMsisdn: place === 'page' && !asksPayer ? order.target : undefined,
      ...json,
      attempt,
      force: force || undefined,
    });
  },

  // Endpoints for orders that are paid by QR code
  qrCode: (order: OrderAddressParts) => {
    const { accountType, kind, subscriptionType, subscriber, orderId } = order;
    const path = payment + address`/${accountType}/${kind}/${subscriptionType}/${subscriber}`;
    return withQuery(path + address`/qr/purchaseorders/${orderId}`, json);
  },
  qrStatus: (order: OrderAddressParts, { attempt, force }: StatusQuestion) =>
    withQuery(asyncOrders(order) + address`/purchaseorders/${order.orderId}/status`, {
      targetMsisdn: targetUnlessBill(order),
      attempt,
      force: force || undefined,
      ...json,
      paymentMethod: 'qr',
    }),

  subscribe: (accountType: AccountType, billingType: string) =>
    withQuery(payment + address`/${accountType}/invoices/me/subscription/newsubscription`, { ...json, billingType }),

  // Endpoints for the automatic payment of bills
  enrollments,
  enrollmentForm: (order: OrderAddressParts) => withQuery(`${enrollments(order)}/newcardform`, json),
  enroll: (order: OrderAddressParts) => withQuery(enrollments(order), json),
};
