import type { PaymentFlowName, PaymentMethodCode } from '../names/payments';
import type { BackendResponse } from '../records/backend';
import type { OrderDetailsConfig, PaymentMethodMap, PaymentMethodOption } from '../records/orders';
import { oneClickMethodOf } from './one-click-offer';

/** How a payment stands when it is left: "warning" means that it is still under way. */
export type Outcome = 'success' | 'failed' | 'warning';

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

interface MethodRow {
  group: MethodGroup;
  /** A purchase that is made at once needs a code. */
  pays?: 'withCode';
  /** The account that is to pay is asked for before there is an order. */
  asksPayer?: true;
  /** The user allows the payment on a page outside the app. */
  hasOwnPage?: true;
  /** An order may lead to no page: the customer is asked on the phone, or has paid within the app by then. */
  withoutPage?: 'phone' | 'here';
  /** New cards are registered in the processor's own window. */
  usesProcessor?: true;
  /** Which details the summary lists: of an order, or of a purchase that was made at once. */
  details?: 'order' | 'balance';
}

/** A method is a row; what sets it apart from the others stands here and nowhere else. */
export const paymentMethods = {
  creditCard: { group: 'card', details: 'order' },
  bancard: { group: 'card', usesProcessor: true, details: 'order' },
  bancardAsync: { group: 'card', usesProcessor: true, withoutPage: 'here', details: 'order' },
  coreBalance: { group: 'balance', details: 'balance' },
  invoiceCharge: { group: 'bill', details: 'balance' },
  invoiceChargeSecurity: { group: 'bill', pays: 'withCode', details: 'balance' },
  freePacket: { group: 'free', details: 'balance' },
  Loan_Packets: { group: 'loan', details: 'balance' },
  Loan_Balance: { group: 'loan', details: 'balance' },
  emergencyLoan: { group: 'loan', details: 'balance' },
  Async_NorvoMoney: { group: 'wallet', hasOwnPage: true, details: 'order' },
  norvoMoney: { group: 'wallet', details: 'order' },
  Async_NorvoMoney_Inv: { group: 'wallet', asksPayer: true, hasOwnPage: true, details: 'order' },
  norvoMoney_Inv: { group: 'wallet', asksPayer: true, details: 'order' },
  Async_Nequi: { group: 'account', withoutPage: 'phone', details: 'order' },
  Async_Bancolombia: { group: 'account', details: 'order' },
  Async_Yappy: { group: 'account', withoutPage: 'phone', details: 'order' },
  Async_Wompi: { group: 'account' },
  Async_PSE: { group: 'bank', details: 'order' },
  Async_ClaveCard: { group: 'bank', details: 'order' },
  Async_bitcoins: { group: 'bank', details: 'order' },
  Async_Daviplata: { group: 'bank', withoutPage: 'here', details: 'order' },
  qrPayment: { group: 'qr', details: 'order' },
  norvoQrPos: { group: 'qr', details: 'order' },
  Async_Paypal: { group: 'paypal', details: 'order' },
} as const satisfies Record<PaymentMethodCode, MethodRow>;

export const factsOfMethod = (method: PaymentMethodCode): MethodRow => paymentMethods[method];

/** The methods that an answer offers, by their keys. A notice may stand in their place. */
export function methodMapOf(methods: OfferedMethods): PaymentMethodMap {
  return (Array.isArray(methods) && methods[0]) || {};
}

/** What is offered for one method. Its key may be written in any letter case. */
export function offeredMethod(methods: OfferedMethods, code: PaymentMethodCode): PaymentMethodOption | undefined {
  const entry = Object.entries(methodMapOf(methods)).find(([key]) => key.toLowerCase() === code.toLowerCase());
  return entry?.[1] ?? undefined;
}

/** What the back end says in place of any method. */
export function noticeOf(methods: OfferedMethods): string | undefined {
  if (!methods || typeof methods === 'string' || !('show' in methods) || !methods.show) return undefined;
  return methods.label || methods.value || undefined;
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
