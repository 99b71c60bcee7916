import type { PurchaseStateService } from '../state/purchase-state.service';
import { type BillPayment, type PackagePurchase, type Payment, renewsItself } from '../payment/payment';
import type { Properties, TrackField } from './track-records';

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
export const DELETE_USER_JOURNEY: readonly TrackField[] = [getJourneyForSegmentTrack('Delete User')];
export const AUTOMATIC_PAYMENT_JOURNEY: TrackField = getJourneyForSegmentTrack('Automatic Payment');

const RECURRENT_PURCHASES = 'recurrent purchases';

/** The journey of the purchase or payment under way. */
export function purchasesJourney(purchase: PurchaseStateService, recurring = false): string {
  if (purchase.isJourneyThirdPurchases()) return 'third_purchases';
  if (recurring) return RECURRENT_PURCHASES;
  if (purchase.isBillPaymentFlow()) return 'bill payment';
  return purchase.isAutoPaymentFlow() ? 'recurrent payments' : 'purchases';
}

/** The same for orders, which also know packages of remote components. */
export function orderJourney(purchase: PurchaseStateService): string {
  return purchase.wcPackagePurchaseJourney() || purchasesJourney(purchase);
}

/** Some payments have a journey of their own, whatever led there; the others have none here. */
export function ownJourney(
  payment: Pick<Payment, 'paymentFlowName'> &
    Pick<BillPayment, 'invoices'> &
    Pick<PackagePurchase, 'isFromWcComp' | 'renews' | 'thirdPartyNumber'>,
): Properties {
  if (payment.invoices) return { journey: SEVERAL_BILLS_JOURNEY.value };
  const isAnothers = payment.thirdPartyNumber || payment.isFromWcComp;
  return renewsItself(payment) && !isAnothers ? { journey: RECURRENT_PURCHASES } : {};
}
