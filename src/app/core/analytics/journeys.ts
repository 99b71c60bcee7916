import type { PurchaseStateService } from '../session/purchase-state.service';
import type { BillPayment, Payment } from '../purchases/payment';
import type { TrackField } from './track-records';

/** The property that groups events by what the user is about. */
export function getJourneyForSegmentTrack(journey: string): TrackField {
  return { field: 'journey', value: journey };
}

export const getJourneyObject = () => getJourneyForSegmentTrack('recurrent payments');
export const getCreditCardJourneyObject = () => getJourneyForSegmentTrack('Credit cards');
export const getShareOfferJourneyObj = () => getJourneyForSegmentTrack('special offer');
export const getZendeskSegmentProperties = (): TrackField[] => [
  getJourneyForSegmentTrack('help center'),
  { field: 'channel', value: 'zendesk' },
];

export const SEVERAL_BILLS_JOURNEY = getJourneyForSegmentTrack('multiple bill payment');
export const PROFILE_JOURNEY: readonly TrackField[] = [getJourneyForSegmentTrack('Profile Management')];
export const AUTOMATIC_PAYMENT_JOURNEY: TrackField = getJourneyForSegmentTrack('Automatic Payment');

/** The journey of the purchase or payment under way. */
export function purchasesJourney(purchase: PurchaseStateService, recurring = false): string {
  if (purchase.isJourneyThirdPurchases()) return 'third_purchases';
  if (recurring || purchase.isAutoPacksRecurrent()) return 'recurrent purchases';
  if (purchase.isBillPaymentFlow()) return 'bill payment';
  return purchase.isAutoPaymentFlow() ? 'recurrent payments' : 'purchases';
}

/** The same for orders, which also know packages of remote components. */
export function orderJourney(purchase: PurchaseStateService): string {
  return purchase.wcPackagePurchaseJourney() || purchasesJourney(purchase);
}

/** Bills of several accounts that are paid together have a journey of their own. Other payments have none here. */
export function severalBillsJourney(payment: Pick<Payment, 'paymentFlowName'> & Pick<BillPayment, 'invoices'>) {
  return payment.invoices ? { journey: SEVERAL_BILLS_JOURNEY.value } : {};
}
