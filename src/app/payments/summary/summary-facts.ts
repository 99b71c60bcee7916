import { listOf } from '@core/format/values';
import type { ListOf } from '@core/records/backend';
import type { PaymentResult, PaymentSummary } from '../order/summary.service';

/**
 * Returns the summary's buttons as the back end describes them, either in its answer about the payment or beside it.
 */
export function actionsOf({ response, responseConfig }: PaymentSummary) {
  return (response?.config ?? responseConfig)?.actions ?? {};
}

/** Whether the customer has paid, or may still be charged because the outcome isn't known yet. */
export const mayBePaid = ({ orderStatus }: PaymentSummary): boolean => orderStatus !== 'failed';

/** Returns the bills that were paid together, separately for home accounts and mobile lines. */
export function billsOf(response: PaymentResult | null | undefined): Record<'home' | 'mobile', object[]> {
  const bills = (response?.['multiplePaymentInvoices'] ?? {}) as Partial<Record<'home' | 'mobile', ListOf<object>>>;
  return { home: listOf(bills.home), mobile: listOf(bills.mobile) };
}
