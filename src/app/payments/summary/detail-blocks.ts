import type { BackendValue } from '@core/records/backend';
import { type MethodGroup, factsOfMethod } from '@core/payment/payment-facts';
import { rowNames } from '../order/row-names';
import type { PaymentSummary } from '../order/summary.service';
import { billsOf } from './summary-facts';

export interface DetailRow {
  label: string;
  text: string;
}
export type DetailBlock = readonly DetailRow[];

/** Details of a payment that the summary lists. */
export interface SummaryDetails {
  /** Rows that are always visible, below the outcome. */
  header: DetailBlock;
  /**
   * Rows of the section "details", in columns. A column consists of blocks, such as one for each bill. Narrow screens
   * show the columns one below the other.
   */
  columns: readonly (readonly DetailBlock[])[];
  /** Amount of a top-up, and the last digits of the card that paid it. */
  amount?: string;
  cardEnd?: string;
}

/**
 * Tells for each method group whether the summary lists the details of an order, or of a purchase that was made without
 * one.
 */
const listedOf: Readonly<Record<MethodGroup, 'order' | 'purchase'>> = {
  card: 'order',
  wallet: 'order',
  account: 'order',
  bank: 'order',
  qr: 'order',
  paypal: 'order',
  balance: 'purchase',
  loan: 'purchase',
  bill: 'purchase',
  free: 'purchase',
};

const orderFields = ['product', 'changed', 'orderId', 'productType', 'paymentMethod', 'frequency', 'payerAccount'];
const transferFields = ['productType', 'originMsisdn', 'targetMsisdn', 'fee', 'totalTransferAmount', 'totalTransfer'];
const transactionFields = ['detail', 'validity', 'targetMSISDN', 'price', 'orderId', 'fee'];

export function detailsOf(summary: PaymentSummary): SummaryDetails {
  const { payment, method, response, orderStatus } = summary;
  const { group } = factsOfMethod(method);
  const listed = group && listedOf[group];
  if (listed === 'purchase') return { header: [], columns: purchaseColumns(summary) };
  if (summary.isBarCode) {
    const fields = [...transactionFields, 'paymentMethod', 'secretCode'];
    return { header: [], columns: [[blockOf(response?.transactionDetails, fields)]] };
  }
  if (!listed || orderStatus !== 'success') return { header: [], columns: [] };
  return payment.paymentFlowName === 'autopayment' ? enrollmentDetails(summary) : orderDetails(summary);
}

/**
 * Returns the text of the amount that was paid. For a transfer, it includes the fee. Undefined for a loan, because the
 * customer hasn't paid it yet.
 */
export function paidSum({ method, response }: PaymentSummary): string | undefined {
  if (factsOfMethod(method).group === 'loan') return undefined;
  const [sum] = [
    ...blockOf(response, ['amount']),
    ...blockOf(response?.transactionDetails, ['price', 'totalTransfer', 'totalTransferAmount']),
  ];
  return sum?.text;
}

/**
 * Returns a row for each field that the back end marks as visible. If two fields have the same label, only the later
 * one is shown.
 */
export function blockOf(source: unknown, fields: readonly string[], start: readonly DetailRow[] = []): DetailBlock {
  const rows = new Map(start.map((row) => [row.label, row]));
  for (const field of fields) {
    const { show, label, formattedValue } = valueOf(source, field) ?? {};
    // Back ends send null for unknown values.
    if (!show || formattedValue == null) continue;
    const name = label || rowNames[field];
    rows.set(name ?? field, { label: name ?? '', text: String(formattedValue) });
  }
  return [...rows.values()];
}

function orderDetails({ payment, method, response }: PaymentSummary): SummaryDetails {
  const { home, mobile } = billsOf(response);
  const isWallet = factsOfMethod(method).group === 'wallet';
  const card = blockOf(response, isWallet ? ['cardBrand'] : ['cardBrand', 'maskedAccountId']);
  const transaction = blockOf(response, ['numberReference', 'numberAccess', 'transactionId']);
  const bills = [
    ...home.map((bill) => blockOf(bill, ['billingAccountId', 'amount'])),
    ...mobile.map((bill) => blockOf(bill, ['msisdn', 'amount'])),
  ];
  const listed = (header: DetailBlock, paid: DetailBlock): SummaryDetails => ({
    header,
    columns: [
      [paid, card],
      [transaction, ...bills],
    ],
  });

  switch (payment.paymentFlowName) {
    case 'factura': {
      const fields = [...(bills.length ? ['invoicesPayment'] : []), 'accountId', 'accountNumber', 'amount', 'changed'];
      return listed(blockOf(response, fields), blockOf(response, [...fields, 'period', ...orderFields]));
    }
    case 'recargas': {
      const kind = [{ label: 'Detalle:', text: 'Recarga' }];
      return {
        ...listed(
          blockOf(response, ['accountNumber', 'amount']),
          blockOf(response, ['accountId', 'accountNumber', 'amount', ...orderFields], kind),
        ),
        amount: textOf(response, 'amount'),
        cardEnd: textOf(response, 'maskedAccountId')?.split(' ')[1],
      };
    }
    default: {
      const fields = isWallet
        ? ['productType', 'accountId', 'accountNumber', 'validity', 'amount', 'changed', 'orderId', 'payerAccount']
        : [
            'product',
            'productType',
            'name',
            'validity',
            'accountId',
            'accountNumber',
            'amount',
            'frequency',
            'orderId',
          ];
      return listed([], blockOf(response, isWallet ? fields : [...fields, ...orderFields]));
    }
  }
}

function enrollmentDetails({ response }: PaymentSummary): SummaryDetails {
  const { invoice, enrollment } = (response?.['data'] ?? {}) as Record<string, unknown>;
  const bill = blockOf(invoice, ['accountNumber', 'accountToEnroll', 'invoiceAmount', 'transactionType']);
  const card = blockOf(enrollment, ['cardType', 'maskedCreditCardNumber', 'expirationDate']);
  const customer = blockOf(enrollment, ['customerName', 'email', 'enrollmentId']);
  return { header: [], columns: [[bill, card], [customer]] };
}

/**
 * Returns the details of a purchase that was made without an order: from the balance, as a loan, or charged to the
 * bill.
 */
function purchaseColumns(summary: PaymentSummary): DetailBlock[][] {
  const { response, payment } = summary;
  const fields = payment.paymentFlowName === 'saldoTransfer' ? transferFields : transactionFields;
  const source = response?.['paymentMethod'] ? response : response?.transactionDetails;
  const rows = blockOf(source, ['paymentMethod']);
  return [[blockOf(response?.transactionDetails, fields)], [rows.length ? rows : methodRow(summary)]];
}

/** Returns a row that names the payment method. It is used if the back end's answer contains no such row. */
function methodRow({ payment, method, option }: PaymentSummary): DetailBlock {
  const isLent = payment.paymentFlowName !== 'recargas' && option?.description?.validForPurchase === false;
  const means: Partial<Record<NonNullable<PaymentSummary['method']>, string>> = {
    coreBalance: 'Saldo',
    invoiceCharge: 'Cargo a Factura',
    ...(isLent && { Loan_Balance: 'Norvo te presta', Loan_Packets: 'Norvo te presta' }),
  };
  const text = method && means[method];
  return text ? [{ label: 'Método de pago:', text }] : [];
}

function valueOf(source: unknown, field: string): BackendValue | null | undefined {
  return (source as Record<string, BackendValue | null | undefined> | null | undefined)?.[field];
}

/** Returns the text of a field, which some back ends send as a number. */
function textOf(source: unknown, field: string): string | undefined {
  const text = valueOf(source, field)?.formattedValue ?? undefined;
  return text === undefined ? undefined : String(text);
}
