import { type Money, type Sum, sumIn } from '../format/money';
import { type FollowedPayment, type PackagePurchase, type Payment, type TopUp, isPurchase } from '../payment/payment';
import type { InvoiceTopUpRequest, OrderDetails } from '../records/orders';

/**
 * What a payment costs, for the pages that show it and the requests that send it: what the back end says of the purchase
 * (`details`), else what was offered, or typed.
 */
export function costOf(
  payment: Payment | FollowedPayment,
  details: object | null | undefined,
  money: Money,
): Sum | undefined {
  const told = payment.cost ?? ('subject' in payment ? payment.subject?.cost : undefined);
  if (told) return told;
  const chosen = 'enteredAmount' in payment ? payment.enteredAmount : undefined;
  const known = sumIn('packageInfo' in payment ? payment.packageInfo?.price : chosen, money);
  if (!isPurchase(payment)) return known;
  // An amount alone is in the currency in which the package was offered.
  return sumIn((details as { amount?: unknown } | null | undefined)?.amount, money, known?.currency) ?? known;
}

/** The same for requests that take an amount as the details told it, with its currency. */
export function costAsTold(
  payment: PackagePurchase | TopUp,
  { data }: OrderDetails,
  money: Money,
): InvoiceTopUpRequest['amount'] {
  return data?.amount?.value || (costOf(payment, data, money)?.amount ?? '');
}
