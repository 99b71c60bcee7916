import { type Money, type Sum, sumIn } from '../format/money';
import { type FollowedPayment, type Payment, isPurchase } from '../payment/payment';

/**
 * What a payment costs, for the pages that show it and the requests that send it: what the back end says of the purchase
 * (`details`), else what was offered, or typed.
 */
export function costOf(
  payment: Payment | FollowedPayment,
  details: object | null | undefined,
  money: Money,
): Sum | undefined {
  const chosen = 'enteredAmount' in payment ? payment.enteredAmount : undefined;
  const known = sumIn('packageInfo' in payment ? payment.packageInfo?.price : chosen, money);
  if (!isPurchase(payment)) return known;
  // An amount alone is in the currency in which the package was offered.
  return sumIn((details as { amount?: unknown } | null | undefined)?.amount, money, known?.currency) ?? known;
}
