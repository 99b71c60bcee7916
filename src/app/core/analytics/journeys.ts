import type { PurchaseStateService } from '../state/purchase-state.service';
import { type BillPayment, type PackagePurchase, type Payment, renewsItself } from '../payment/payment';
import type { Properties } from './track-records';

// Property "journey" of analytics events. It groups events by what the user is doing.
export const RECURRING_PAYMENTS_JOURNEY = { journey: 'recurrent payments' };
export const CREDIT_CARDS_JOURNEY = { journey: 'Credit cards' };
export const SEVERAL_BILLS_JOURNEY = { journey: 'multiple bill payment' };
export const PROFILE_JOURNEY = { journey: 'Profile Management' };
export const DELETE_USER_JOURNEY = { journey: 'Delete User' };
export const AUTOMATIC_PAYMENT_JOURNEY = { journey: 'Automatic Payment' };

const RECURRENT_PURCHASES = 'recurrent purchases';

/**
 * Returns the kind of the current purchase or payment, such as "bill payment", for the property "journey" of analytics
 * events.
 */
export function purchasesJourney(purchase: PurchaseStateService, recurring = false): string {
  if (purchase.isJourneyThirdPurchases()) return 'third_purchases';
  if (recurring) return RECURRENT_PURCHASES;
  if (purchase.isBillPaymentFlow()) return 'bill payment';
  return purchase.isAutoPaymentFlow() ? 'recurrent payments' : 'purchases';
}

/**
 * Returns the kind of purchase or payment, such as "bill payment", for the property "journey" of analytics events about
 * an order. A remote component that sells a package can set another value.
 */
export function orderJourney(purchase: PurchaseStateService): string {
  return purchase.wcPackagePurchaseJourney() || purchasesJourney(purchase);
}

/**
 * Returns the analytics property "journey" for payments of several bills and for packages that renew themselves.
 * Returns an empty record for other payments.
 */
export function ownJourney(
  payment: Pick<Payment, 'paymentFlowName'> &
    Pick<BillPayment, 'invoices'> &
    Pick<PackagePurchase, 'isFromWcComp' | 'renews' | 'thirdPartyNumber'>,
): Properties {
  if (payment.invoices) return SEVERAL_BILLS_JOURNEY;
  const isAnothers = payment.thirdPartyNumber || payment.isFromWcComp;
  return renewsItself(payment) && !isAnothers ? { journey: RECURRENT_PURCHASES } : {};
}
