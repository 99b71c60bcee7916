import { type Money, type Sum, sumIn } from '../format/money';
import { type FollowedPayment, type PackagePurchase, type Payment, type TopUp, isPurchase } from '../payment/payment';
import type { InvoiceTopUpRequest, OrderDetails } from '../records/orders';

/**
 * Returns the price of a payment, for pages that show it and requests that send it. This is the price in `details`, the
 * back end's data of the purchase, or else the one that was offered or typed.
 */
export function costOf(
  payment: Payment | FollowedPayment,
  details: object | null | undefined,
  money: Money,
): Sum | undefined {
  const latestCost = payment.cost ?? ('subject' in payment ? payment.subject?.cost : undefined);
  if (latestCost) return latestCost;
  const chosen = 'enteredAmount' in payment ? payment.enteredAmount : undefined;
  const known = sumIn('packageInfo' in payment ? payment.packageInfo?.price : chosen, money);
  if (!isPurchase(payment)) return known;
  // If the back end's data of the purchase names no currency, the price is in the currency of the package's offer.
  return sumIn((details as { amount?: unknown } | null | undefined)?.amount, money, known?.currency) ?? known;
}

/**
 * Returns the price of a purchase for requests that must repeat it exactly as the back end sent it with the details of
 * the purchase, even if that was a list of prices.
 */
export function costForRequest(
  payment: PackagePurchase | TopUp,
  { data }: OrderDetails,
  money: Money,
): InvoiceTopUpRequest['amount'] {
  return data?.amount?.value || (costOf(payment, data, money)?.amount ?? '');
}
