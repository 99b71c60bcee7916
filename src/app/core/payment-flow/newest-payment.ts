import { type Money, type Sum, sumIn } from '../format/money';
import type { FollowedPayment, Payment } from '../payment/payment';
import { costOf } from './price';

type Told = Partial<Record<'amount' | 'dueAmount' | 'subtotalAmount', unknown>> | null | undefined;

/** An order with its payment, which is for the amount that the order names. Only the steps of the order's method use it. */
export interface Ordered<P extends Payment | FollowedPayment, Order> {
  /** The payment as the customer chose it. Another order for the same purchase is made from this record. */
  readonly asked: P;
  readonly payment: P;
  readonly order: Order;
}

/** Whoever creates an order returns it like this. */
export function orderedAs<P extends Payment | FollowedPayment, Order extends { readonly data?: object | null }>(
  asked: P,
  order: Order,
  money: Money,
): Ordered<P, Order> {
  return { asked, payment: newestPayment(asked, order.data, money), order };
}

/**
 * The payment by what the back end has told last: its details, then the answer to its order. Here alone its record is
 * made anew on the way. Pages write from it what is paid, and requests are made of it, so that both agree.
 */
export function newestPayment<P extends Payment | FollowedPayment>(
  payment: P,
  told: object | null | undefined,
  money: Money,
): P {
  const known = costOf(payment, undefined, money);
  const cost = toldCost(payment, told as Told, money);
  if (!cost || (known?.value === cost.value && known.currency === cost.currency)) return payment;
  // Taxes that come on top are listed beside it.
  const isNews = known && ![cost.value, sumIn((told as Told)?.subtotalAmount, money)?.value].includes(known.value);
  return {
    ...payment,
    // A bill is ordered by its amount. A top-up is ordered by what the line gets, whatever that costs.
    ...(payment.paymentFlowName === 'factura' && { enteredAmount: cost.amount }),
    cost,
    formerCost: isNews ? known : payment.formerCost,
    madeFrom: payment.madeFrom ?? payment,
  };
}

function toldCost(payment: Payment | FollowedPayment, told: Told, money: Money): Sum | undefined {
  const { paymentFlowName: flow } = payment;
  if (!told || flow === 'autopayment' || flow === 'saldoTransfer') return undefined;
  // An amount alone is in the currency that was shown before.
  const currency = costOf(payment, undefined, money)?.currency;
  const amount = sumIn(told.amount, money, currency);
  if (flow !== 'factura') return amount;
  const cost = amount ?? (namesPart(payment, money) ? sumIn(told.dueAmount, money, currency) : undefined);
  return cost && cost.value > 0 ? cost : undefined;
}

/** Of a part, some back ends tell the whole debt where others tell what is paid: the details have shown which. */
function namesPart(payment: Extract<Payment | FollowedPayment, { paymentFlowName: 'factura' }>, money: Money): boolean {
  // After an outside page the details are gone.
  if ('subject' in payment && payment.subject?.cost) return false;
  const { isPartialPayment, purchaseOrderDetail, enteredAmount } = payment;
  return !isPartialPayment || sumIn(purchaseOrderDetail?.dueAmount, money)?.value === Number(enteredAmount);
}
