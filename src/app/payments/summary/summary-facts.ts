import { listOf } from '@core/format/values';
import type { ListOf } from '@core/records/backend';
import type { PaymentResult, PaymentSummary } from '../order/summary.service';

/** Returns the buttons that the back end describes for the summary. They are in the answer or beside it. */
export function actionsOf({ response, responseConfig }: PaymentSummary) {
  return (response?.config ?? responseConfig)?.actions ?? {};
}

/** Whether the payment is made or may still be. */
export const mayBePaid = ({ orderStatus }: PaymentSummary): boolean => orderStatus !== 'failed';

/** Returns the records of several bills that were paid together. */
export function billsOf(response: PaymentResult | null | undefined): Record<'home' | 'mobile', object[]> {
  const bills = (response?.['multiplePaymentInvoices'] ?? {}) as Partial<Record<'home' | 'mobile', ListOf<object>>>;
  return { home: listOf(bills.home), mobile: listOf(bills.mobile) };
}
