import { listOf } from '@core/format/values';
import type { ListOf } from '@core/records/backend';
import type { PaymentResult, PaymentSummary } from '../order/summary.service';

/**
 * Returns the summary's buttons. The back end's answer describes them within the payment's data (`response`), or in a
 * separate field (`responseConfig`).
 */
export function actionsOf({ response, responseConfig }: PaymentSummary) {
  return (response?.config ?? responseConfig)?.actions ?? {};
}

/** True if the customer has paid, and also if they may still be charged because the outcome isn't known yet. */
export const mayBePaid = ({ orderStatus }: PaymentSummary): boolean => orderStatus !== 'failed';

/** Returns the bills that were paid together, separately for home accounts and mobile lines. */
export function billsOf(response: PaymentResult | null | undefined): Record<'home' | 'mobile', object[]> {
  const bills = (response?.['multiplePaymentInvoices'] ?? {}) as Partial<Record<'home' | 'mobile', ListOf<object>>>;
  return { home: listOf(bills.home), mobile: listOf(bills.mobile) };
}
