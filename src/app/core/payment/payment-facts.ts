import type { PaymentFlowName, PaymentMethodCode } from '../names/payments';
import { listOf } from '../format/values';
import type { BackendResponse, BackendValue, ListOf } from '../records/backend';
import type { OrderDetailsConfig, PaymentMethodMap, PaymentMethodOption } from '../records/orders';
import { oneClickMethodOf } from './one-click-offer';

/** How a payment stands when it is left: "warning" means that it is still under way. */
export type Outcome = 'success' | 'failed' | 'warning';

/** Of what nothing is said is under way. */
export function outcomeOf(isDone: boolean | undefined): Outcome {
  if (isDone === undefined) return 'warning';
  return isDone ? 'success' : 'failed';
}

interface FlowRow {
  /** The path word of its orders. Packages that renew themselves have "autopackets" in its place. */
  orderKind: 'invoices' | 'topups' | 'packets';
  /** As the surveys name it. */
  transactionType: 'PACKAGE' | 'RECHARGE' | 'INVOICE_PAYMENT' | 'AUTOPAYMENTS' | 'BALANCE_TRANSFER' | 'unknown';
  /** What the summary says when the back end says nothing. */
  texts: {
    /** The title alone: what stands below it depends on what was paid. */
    success: string;
    failed: readonly [title: string, text: string];
    warning: readonly [title: string, text: string];
  };
}

/** The keys end in the number of their flow. */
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

/** Methods of a group are chosen and paid in the same way. */
export type MethodGroup =
  'card' | 'balance' | 'loan' | 'bill' | 'free' | 'wallet' | 'account' | 'bank' | 'qr' | 'paypal';

/**
 * Where an order is paid: with what was entered in the app, with a code that is sent for it, on a page or in a window
 * of its own, or in an app on the customer's phone, for which there may be a page.
 */
type Place = 'here' | 'code' | 'page' | 'window' | 'phone';

/** How the order of an account is sent: with a stored one, a new one, or after the customer accepted it elsewhere. */
export type AccountUse = 'stored' | 'new' | 'accepted';

/** What a press has done whose answer is lost: it may have paid, or it only led on to where that is done. */
type Press = 'pays' | 'leadsOn';

/** How long an order can be paid outside the app, once the customer was led to where they can. */
interface PayableOutside {
  hours: number;
  /** The order is decided when the customer comes back. Elsewhere a bank may decide it later. */
  until?: 'return';
}

interface MethodRow {
  group: MethodGroup;
  /** Nequi charges a new account only once the customer has accepted it there. */
  press: Press | Readonly<Record<AccountUse, Press>>;
  place?: Place;
  /** Left out if only a request of the app pays. */
  payableOutside?: PayableOutside;
  /** What is said of the outcome if the customer gets something else than the flow's product. */
  texts?: FlowRow['texts'];
  /** What the customer accepts on the phone is confirmed here afterwards. That pays; only the phone knows how it ends. */
  confirmedHere?: true;
  /** What it refuses is corrected on the page that sent it. Any other refused order is asked how it ended. */
  refusedOnPage?: true;
  /** Whose offer id a package has in its order: its own, or that of the method's entry. */
  offer?: 'own' | 'entry';
  /** How it is asked for that is paid elsewhere: see `statusPlan`. "usual" leaves it to the country. */
  status?: 'usual' | 'once' | 'settling' | 'repeated' | 'asTold';
  /** Its orders have a door of their own. */
  door?: 'bitcoins';
  /** The payment gateway wants to recognise the device. */
  fingerprint?: true;
  /** A purchase that is made at once needs a code. */
  pays?: 'withCode';
  /** The account that is to pay is asked for before there is an order. */
  asksPayer?: true;
  /** New cards are registered in the processor's own window. */
  usesProcessor?: true;
  /** It can be stored to pay later bills; some do nothing else. */
  subscribes?: 'too' | 'only';
  /** Accounts are kept for the next payment. How a bill ended that one paid is not reported. */
  keepsAccounts?: true;
  /** A new account is entered in the method's own form, which makes the whole confirmation. */
  hasAccountForm?: true;
  /** Of the page on which an account is chosen, and of that on which one is added. */
  accountTitles?: readonly [paying: string, adding: string];
  /** The form that a bank wants filled in. */
  form?: {
    title: string;
    heading: string;
    /** The order says what the customer agrees to. */
    hasOwnTerms?: true;
  };
}

/** What the compiler asks for in a row, so that no screen has to guess. */
type Complete<Group extends MethodGroup, Columns extends keyof MethodRow = never> = MethodRow & {
  group: Group;
} & Required<Pick<MethodRow, Columns>>;
type CompleteRow =
  | Complete<'card' | 'balance' | 'loan' | 'bill' | 'free' | 'qr'>
  | Complete<'wallet', 'place' | 'offer'>
  | Complete<'account', 'place' | 'offer' | 'status' | 'accountTitles'>
  | Complete<'bank', 'place' | 'offer' | 'status' | 'form'>
  | Complete<'paypal', 'place' | 'offer' | 'status'>;

/** The common texts name Nequi. A country with another wallet has its own wording in texts/. */
const phoneAccount = ['NEQUI_PAYMENT.SELECT_ACCOUNT_PAGE_TITLE', 'NEQUI_PAYMENT.ADD_SUBSCRIPTION_PAGE_TITLE'] as const;
const bankAccount = [
  'NEQUI_PAYMENT.SELECT_ACCOUNT_PAGE_TITLE_TOKEN_BOX',
  'NEQUI_PAYMENT.ADD_SUBSCRIPTION_PAGE_TITLE_TOKEN_BOX',
] as const;
const savings = { title: 'BILLPAY.PAYMENT_WITH_SAVING_ACCOUNTS', heading: 'BILLPAY.BANK_INFORMATION' };

/** A method is a row; what sets it apart from the others stands here and nowhere else. */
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
    press: 'pays',
    place: 'here',
    offer: 'entry',
    status: 'asTold',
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
    form: savings,
  },
  Async_ClaveCard: {
    group: 'bank',
    press: 'leadsOn',
    place: 'page',
    payableOutside: { hours: 72 },
    offer: 'own',
    status: 'usual',
    form: { title: 'BILLPAY.PAYMENT_WITH_CLAVE', heading: 'BILLPAY.ENTER_YOUR_EMAIL' },
  },
  Async_bitcoins: {
    group: 'bank',
    press: 'leadsOn',
    place: 'page',
    payableOutside: { hours: 72 },
    offer: 'own',
    status: 'usual',
    door: 'bitcoins',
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
    payableOutside: { hours: 3, until: 'return' },
    offer: 'own',
    status: 'once',
  },
} as const satisfies Record<PaymentMethodCode, CompleteRow>;

/** Of a payment whose method isn't known there are none. */
export function factsOfMethod(method: PaymentMethodCode): MethodRow;
export function factsOfMethod(method: PaymentMethodCode | undefined): Partial<MethodRow>;
export function factsOfMethod(method: PaymentMethodCode | undefined): Partial<MethodRow> {
  return method ? paymentMethods[method] : {};
}

/** The texts for the outcome of a payment, worded by what the customer gets. */
export function outcomeTexts(flow: PaymentFlowName, method: PaymentMethodCode | undefined): FlowRow['texts'] {
  return factsOfMethod(method).texts ?? paymentFlows[flow].texts;
}

/**
 * Whether a press may have paid though its answer is lost: then the order is asked how it stands. Else the customer may
 * press again. `use`: how an account was sent.
 */
export function mayHavePaid(method: PaymentMethodCode | undefined, use: AccountUse = 'stored'): boolean {
  const { press = 'pays' } = factsOfMethod(method);
  return (typeof press === 'string' ? press : press[use]) === 'pays';
}

/** Whether a question may close an order: none does that a bank, a phone or an outside page still settles. */
export function isSettledHere(method: PaymentMethodCode): boolean {
  const { group, place = 'here' } = factsOfMethod(method);
  return place === 'here' && (group === 'card' || group === 'wallet');
}

/** The methods that an answer offers, by their keys. A notice may stand in their place. */
export function methodMapOf(methods: OfferedMethods): PaymentMethodMap {
  return listOf(methods as ListOf<PaymentMethodMap>)[0] ?? {};
}

/** What is offered for one method. Its key may be written in any letter case. */
export function offeredMethod(methods: OfferedMethods, code: PaymentMethodCode): PaymentMethodOption | undefined {
  const entry = Object.entries(methodMapOf(methods)).find(([key]) => key.toLowerCase() === code.toLowerCase());
  return entry?.[1] ?? undefined;
}

/** What the back end says in place of any method. */
export function noticeOf(methods: OfferedMethods): string | undefined {
  const { show, label, value } = (methods ?? {}) as BackendValue<string>;
  return (show && (label || value)) || undefined;
}

/**
 * Has the details of a payment fail when they don't say what is paid, or neither offer a method nor say why there is
 * none: nobody could go on with them.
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
