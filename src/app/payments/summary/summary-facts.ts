import { listOf } from '@core/format/values';
import type { ListOf } from '@core/records/backend';
import type { PaymentResult, PaymentSummary } from '../order/summary.service';

/** What the back end offers after the payment; it stands in the answer or beside it. */
export function actionsOf({ response, responseConfig }: PaymentSummary) {
  return (response?.config ?? responseConfig)?.actions ?? {};
}

/** The payment is made, or may still be. */
export const mayBePaid = ({ orderStatus }: PaymentSummary): boolean => orderStatus !== 'failed';

/** Of a payment of several bills: one record for each. */
export function billsOf(response: PaymentResult | null | undefined): Record<'home' | 'mobile', object[]> {
  const bills = (response?.['multiplePaymentInvoices'] ?? {}) as Partial<Record<'home' | 'mobile', ListOf<object>>>;
  return { home: listOf(bills.home), mobile: listOf(bills.mobile) };
}
