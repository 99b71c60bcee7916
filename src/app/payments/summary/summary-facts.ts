import type { PaymentResult, PaymentSummary } from '../order/summary.service';

/** What the back end offers after the payment; it stands in the answer or beside it. */
export function actionsOf({ response, responseConfig }: PaymentSummary) {
  return (response?.config ?? responseConfig)?.actions ?? {};
}

/** The payment is made, or may still be. */
export const mayBePaid = ({ orderStatus }: PaymentSummary): boolean => orderStatus !== 'failed';

interface PaidBills {
  home?: object[];
  mobile?: object[];
}

/** Of a payment of several bills: one record for each. */
export function billsOf(response: PaymentResult | undefined): Required<PaidBills> {
  const { home = [], mobile = [] } = (response?.['multiplePaymentInvoices'] ?? {}) as PaidBills;
  return { home, mobile };
}
