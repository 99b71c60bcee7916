import type { PaymentFlowName, PaymentMethodCode } from '../names/payments';
import { listOf } from '../format/values';
import type { BackendResponse, BackendValue, ListOf } from '../records/backend';
import type { OrderDetailsConfig, PaymentMethodMap, PaymentMethodOption } from '../records/orders';
import { oneClickMethodOf } from './one-click-offer';

/** Outcome of a payment, as far as it is known. "warning": the payment is still being processed. */
export type Outcome = 'success' | 'failed' | 'warning';

/**
 * Returns the outcome of a payment. `isDone` is undefined if the back end's answer doesn't say whether it was paid: the
 * payment then counts as still being processed.
 */
export function outcomeOf(isDone: boolean | undefined): Outcome {
  if (isDone === undefined) return 'warning';
  return isDone ? 'success' : 'failed';
}

interface FlowRow {
  /**
   * Name of this flow's orders in the addresses of back-end requests. Orders for the automatic renewal of a package use
   * "autopackets" instead.
   */
  orderKind: 'invoices' | 'topups' | 'packets';
  /** Name of the payment flow in surveys. */
  transactionType: 'PACKAGE' | 'RECHARGE' | 'INVOICE_PAYMENT' | 'AUTOPAYMENTS' | 'BALANCE_TRANSFER' | 'unknown';
  /** Texts of the summary page if the back end sends none. */
  texts: {
    /** Title after a successful payment. It has no fixed text below it, because that text depends on the purchase. */
    success: string;
    failed: readonly [title: string, text: string];
    warning: readonly [title: string, text: string];
  };
}

/**
 * Returns the translation keys for the summary of a payment flow. Each flow has a number (`flow`), with which its keys
 * end.
 */
const texts = (flow: '' | 1 | 2 | 3): FlowRow['texts'] => ({
  success: `SUMMARY.PRIMARYSUCCESSTITLE${flow}`,
  failed: [`SUMMARY.PRIMARYFAILTITLE${flow === 3 ? '' : flow}`, `SUMMARY.SECONDARYFAILTITLE${flow}`],
  warning: [`SUMMARY.PRIMARYWARNINGTITLE${flow}`, `SUMMARY.SECONDARYWARNINGTITLE${flow}`],
});

export const paymentFlows: Readonly<Record<PaymentFlowName, FlowRow>> = {
  compras: { orderKind: 'packets', transactionType: 'PACKAGE', texts: texts(1) },
  recargas: { orderKind: 'topups', transactionType: 'RECHARGE', texts: texts(2) },
  factura: { orderKind: 'invoices', transactionType: 'INVOICE_PAYMENT', texts: texts('') },
  autopayment: { orderKind: 'invoices', transactionType: 'AUTOPAYMENTS', texts: texts(3) },
  saldoTransfer: { orderKind: 'packets', transactionType: 'BALANCE_TRANSFER', texts: texts('') },
  autoPacks: { orderKind: 'packets', transactionType: 'PACKAGE', texts: texts('') },
  packetsTopups: { orderKind: 'packets', transactionType: 'unknown', texts: texts('') },
};

/**
 * Group of payment methods that are chosen and paid in the same way. "wallet": only the operator's own. "account": the
 * customer stores or enters their account at a bank or wallet, as for Nequi. "bank": they fill in a form of the bank, as
 * for PSE. "free": packages that cost nothing.
 */
export type MethodGroup =
  'card' | 'balance' | 'loan' | 'bill' | 'free' | 'wallet' | 'account' | 'bank' | 'qr' | 'paypal';

/**
 * Place where an order is paid. "here": in the app, with data that the customer enters. "code": in the app, with a
 * one-time code that the customer receives. "page" and "window": outside the app. "phone": in another app on the
 * customer's phone, or on a web page if the back end sends its address.
 */
type Place = 'here' | 'code' | 'page' | 'window' | 'phone';

/**
 * Way in which a bank or wallet account pays an order: it was stored before, it is new, or the customer has accepted
 * the payment elsewhere.
 */
export type AccountUse = 'stored' | 'new' | 'accepted';

/**
 * Effect that pressing the pay button may have had if the answer is lost. "pays": the payment may have been made.
 * "leadsOn": nothing was paid, because the button only leads to the place where the customer pays.
 */
type Press = 'pays' | 'leadsOn';

/** Time during which an order can be paid outside the app, after the app has led the customer there. */
interface PayableOutside {
  hours: number;
}

interface MethodRow {
  group: MethodGroup;
  /**
   * Effect of the pay button. With Nequi and Bancolombia it depends on the account: a new one is charged only after the
   * customer has accepted the payment in Nequi's app or on the bank's page.
   */
  press: Press | Readonly<Record<AccountUse, Press>>;
  place?: Place;
  /** Set if the customer can also pay the order outside the app. Otherwise only a request of the app can pay it. */
  payableOutside?: PayableOutside;
  /**
   * Texts about the outcome that replace those of the payment flow, for example because the customer gets a loan.
   */
  texts?: Partial<FlowRow['texts']>;
  /**
   * Warning about an order that the customer may have left unpaid on the page of a bank or wallet. It replaces the
   * warning of `texts`. Back ends report such an order as pending, whether it was paid or not.
   */
  ifPaidOutside?: string;
  /**
   * True if the customer accepts the payment in another app and then confirms it in Kelda. Only the confirmation pays.
   */
  confirmedHere?: true;
  /**
   * True if the page that sent the payment shows why it was refused, so that the customer can correct it. With other
   * methods, the app asks the back end for the outcome of the refused order.
   */
  refusedOnPage?: true;
  /**
   * Offer id in an order for a package: "own" is the id of the package itself, "entry" the id that the back end sends
   * with the payment method.
   */
  offer?: 'own' | 'entry';
  /**
   * Way of asking the back end for the outcome of a payment that was made outside the app (see `statusPlan`). "usual"
   * depends on the country.
   */
  status?: 'usual' | 'once' | 'settling' | 'repeated' | 'atBackEndPace';
  /** Set if the back end has a separate address for orders with this payment method. */
  addressPrefix?: 'bitcoins';
  /** True if the payment gateway has to identify the device before the payment. */
  fingerprint?: true;
  /** Set if the customer has to enter a one-time code to buy with this payment method. No order is created then. */
  pays?: 'withCode';
  /** True if the customer names the paying account before the order is created. */
  asksPayer?: true;
  /** True if customers enter new cards in the card processor's window. */
  usesProcessor?: true;
  /** Set if the payment method can be stored to pay later bills. "only": it can't be used for anything else. */
  subscribes?: 'too' | 'only';
  /**
   * True if customers can store the accounts from which they pay with this method. If a bill is paid with such a
   * method, no analytics event reports the outcome.
   */
  keepsAccounts?: true;
  /**
   * True if customers enter a new paying account in a form of this payment method. The form contains everything that
   * the request to pay needs.
   */
  hasAccountForm?: true;
  /** Titles of the page for choosing the paying account, and of the page for adding one. */
  accountTitles?: readonly [paying: string, adding: string];
  /** Title and heading of the step with the form for the payer's data. */
  form?: {
    title: string;
    heading: string;
    /** True if the order itself contains a link to the terms that customers accept in the bank's form. */
    hasOwnTerms?: true;
  };
}

/**
 * Properties of a payment method. `Columns` names those that its method group requires: the compiler reports them if
 * they are missing.
 */
type Complete<Group extends MethodGroup, Columns extends keyof MethodRow = never> = MethodRow & {
  group: Group;
} & Required<Pick<MethodRow, Columns>>;
type CompleteRow =
  | Complete<'card' | 'balance' | 'loan' | 'bill' | 'free' | 'qr'>
  | Complete<'wallet', 'place' | 'offer'>
  | Complete<'account', 'place' | 'offer' | 'status' | 'accountTitles'>
  | Complete<'bank', 'place' | 'offer' | 'status' | 'form'>
  | Complete<'paypal', 'place' | 'offer' | 'status'>;

/**
 * Titles of the pages for accounts at a wallet. The common texts name the wallet Nequi; a country with another wallet
 * has its own texts.
 */
const phoneAccount = ['NEQUI_PAYMENT.SELECT_ACCOUNT_PAGE_TITLE', 'NEQUI_PAYMENT.ADD_SUBSCRIPTION_PAGE_TITLE'] as const;
const bankAccount = [
  'NEQUI_PAYMENT.SELECT_ACCOUNT_PAGE_TITLE_TOKEN_BOX',
  'NEQUI_PAYMENT.ADD_SUBSCRIPTION_PAGE_TITLE_TOKEN_BOX',
] as const;
const savings = { title: 'BILLPAY.PAYMENT_WITH_SAVING_ACCOUNTS', heading: 'BILLPAY.BANK_INFORMATION' };

const ifPaid = (where: string) => `Si terminaste el pago ${where}, puede tardar unos minutos.`;
const IF_PAID_AT_PAYPAL = ifPaid('en PayPal');

/** Everything that distinguishes the payment methods, with one row for each method. */
export const paymentMethods = {
  creditCard: { group: 'card', press: 'pays', fingerprint: true, subscribes: 'too' },
  bancard: { group: 'card', press: 'pays', usesProcessor: true, subscribes: 'too' },
  bancardAsync: { group: 'card', press: 'pays', usesProcessor: true, place: 'window' },
  coreBalance: { group: 'balance', press: 'pays' },
  invoiceCharge: { group: 'bill', press: 'pays' },
  invoiceChargeSecurity: { group: 'bill', press: 'pays', pays: 'withCode' },
  freePacket: { group: 'free', press: 'pays' },
  Loan_Packets: { group: 'loan', press: 'pays' },
  Loan_Balance: { group: 'loan', press: 'pays' },
  emergencyLoan: {
    group: 'loan',
    press: 'pays',
    texts: {
      success: '¡Préstamo realizado con éxito!',
      failed: ['Tu préstamo no ha finalizado con éxito.', 'Te recomendamos intentarlo más tarde.'],
      warning: [
        '¡Tu préstamo está en proceso!',
        'Procesar tu préstamo está tardando más de lo esperado. Antes de pedir otro, revisa tu saldo.',
      ],
    },
  },
  Async_NorvoMoney: { group: 'wallet', press: 'pays', place: 'page', offer: 'own' },
  norvoMoney: { group: 'wallet', press: 'pays', place: 'here', offer: 'own' },
  Async_NorvoMoney_Inv: {
    group: 'wallet',
    press: 'pays',
    place: 'page',
    offer: 'own',
    asksPayer: true,
  },
  norvoMoney_Inv: { group: 'wallet', press: 'pays', place: 'here', offer: 'own', asksPayer: true },
  Async_Nequi: {
    group: 'account',
    press: { stored: 'pays', new: 'leadsOn', accepted: 'pays' },
    place: 'phone',
    payableOutside: { hours: 72 },
    confirmedHere: true,
    offer: 'entry',
    status: 'usual',
    fingerprint: true,
    subscribes: 'too',
    keepsAccounts: true,
    accountTitles: phoneAccount,
    form: savings,
  },
  Async_Bancolombia: {
    group: 'account',
    press: { stored: 'pays', new: 'leadsOn', accepted: 'pays' },
    place: 'here',
    payableOutside: { hours: 72 },
    offer: 'entry',
    status: 'atBackEndPace',
    keepsAccounts: true,
    hasAccountForm: true,
    accountTitles: bankAccount,
  },
  Async_Yappy: {
    group: 'account',
    press: 'pays',
    place: 'phone',
    refusedOnPage: true,
    offer: 'own',
    status: 'settling',
    accountTitles: phoneAccount,
  },
  Async_Wompi: {
    group: 'account',
    press: 'leadsOn',
    place: 'page',
    offer: 'entry',
    status: 'usual',
    subscribes: 'only',
    keepsAccounts: true,
    accountTitles: bankAccount,
  },
  Async_PSE: {
    group: 'bank',
    press: 'leadsOn',
    place: 'page',
    payableOutside: { hours: 72 },
    offer: 'entry',
    status: 'usual',
    fingerprint: true,
    ifPaidOutside: ifPaid('en la página de tu banco'),
    form: savings,
  },
  Async_ClaveCard: {
    group: 'bank',
    press: 'leadsOn',
    place: 'page',
    payableOutside: { hours: 72 },
    offer: 'own',
    status: 'usual',
    ifPaidOutside: ifPaid('con Clave'),
    form: { title: 'BILLPAY.PAYMENT_WITH_CLAVE', heading: 'BILLPAY.ENTER_YOUR_EMAIL' },
  },
  Async_bitcoins: {
    group: 'bank',
    press: 'leadsOn',
    place: 'page',
    payableOutside: { hours: 72 },
    offer: 'own',
    status: 'usual',
    addressPrefix: 'bitcoins',
    ifPaidOutside: ifPaid('con bitcoin'),
    form: { title: 'BILLPAY.PAYMENT_WITH_BIT_COINS', heading: 'BILLPAY.BANK_INFORMATION', hasOwnTerms: true },
  },
  Async_Daviplata: {
    group: 'bank',
    press: 'pays',
    place: 'code',
    refusedOnPage: true,
    offer: 'entry',
    status: 'repeated',
    form: { title: 'BILLPAY.PAYMENT_WITH_DEVIPLATA', heading: 'BILLPAY.BANK_INFORMATION' },
  },
  qrPayment: { group: 'qr', press: 'leadsOn', payableOutside: { hours: 24 } },
  norvoQrPos: { group: 'qr', press: 'leadsOn', payableOutside: { hours: 24 } },
  Async_Paypal: {
    group: 'paypal',
    press: 'leadsOn',
    place: 'page',
    payableOutside: { hours: 72 },
    offer: 'own',
    status: 'once',
    // PayPal reports an order as pending even if the customer has left its page without paying.
    texts: { warning: [IF_PAID_AT_PAYPAL, IF_PAID_AT_PAYPAL] },
  },
} as const satisfies Record<PaymentMethodCode, CompleteRow>;

/**
 * Returns the rules for a payment method, such as its steps and texts. Returns an empty record if `method` is
 * undefined.
 */
export function factsOfMethod(method: PaymentMethodCode): MethodRow;
export function factsOfMethod(method: PaymentMethodCode | undefined): Partial<MethodRow>;
export function factsOfMethod(method: PaymentMethodCode | undefined): Partial<MethodRow> {
  return method ? paymentMethods[method] : {};
}

export function outcomeTexts(flow: PaymentFlowName, method: PaymentMethodCode | undefined): FlowRow['texts'] {
  return { ...paymentFlows[flow].texts, ...factsOfMethod(method).texts };
}

/**
 * Whether the customer may have paid although the answer to the request that pays was lost. If so, the app requests the
 * state of the order. Otherwise the customer may press the button to pay again.
 */
export function mayHavePaid(method: PaymentMethodCode | undefined, use: AccountUse = 'stored'): boolean {
  const { press = 'pays' } = factsOfMethod(method);
  return (typeof press === 'string' ? press : press[use]) === 'pays';
}

/**
 * Whether the app may close an order when it asks for the outcome. It must not do so while a bank, a wallet or an
 * outside page can still decide, or while the customer can pay in the card processor's window.
 */
export function isSettledHere(method: PaymentMethodCode, isCardWindowOpen: boolean): boolean {
  const { group, place = 'here' } = factsOfMethod(method);
  if (place === 'window') return !isCardWindowOpen;
  return place === 'here' && (group === 'card' || group === 'wallet');
}

/**
 * Returns the payment methods that the back end offers, by their keys. The result is empty if the back end sends a
 * message instead.
 */
export function methodMapOf(methods: OfferedMethods): PaymentMethodMap {
  return listOf(methods as ListOf<PaymentMethodMap>)[0] ?? {};
}

/**
 * Returns a payment method, with its label and settings, from the list of those that the back end offers. The back end
 * may write the method's code in upper or lower case.
 */
export function offeredMethod(methods: OfferedMethods, code: PaymentMethodCode): PaymentMethodOption | undefined {
  const entry = Object.entries(methodMapOf(methods)).find(([key]) => key.toLowerCase() === code.toLowerCase());
  return entry?.[1] ?? undefined;
}

/** Returns the message that the back end sends instead of payment methods. */
export function noticeOf(methods: OfferedMethods): string | undefined {
  const { show, label, value } = (methods ?? {}) as BackendValue<string>;
  return (show && (label || value)) || undefined;
}

/**
 * Throws if the back end's answer doesn't say what the customer pays for, or contains neither a payment method nor a
 * message that explains why there is none.
 */
export function assertPayable({ data, config }: BackendResponse<object, OfferingConfig>): void {
  const methods = config?.actions?.paymentMethods;
  const isOffered = Object.values(methodMapOf(methods)).some((method) => method?.show);
  const isPayable = isOffered || oneClickMethodOf(config?.oneClickPayment) || noticeOf(methods);
  if (!data || !isPayable) throw new Error('The details offer no way to pay');
}
interface OfferingConfig {
  actions?: { paymentMethods?: OfferedMethods } | null;
  oneClickPayment?: OrderDetailsConfig['oneClickPayment'];
}
type OfferedMethods = NonNullable<OrderDetailsConfig['actions']>['paymentMethods'];
