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

/** Combines an order with its payment. Everything that creates an order returns it in this form. */
export function orderedAs<P extends Payment | FollowedPayment, Order extends { readonly data?: object | null }>(
  asked: P,
  order: Order,
  money: Money,
): Ordered<P, Order> {
  return { asked, payment: newestPayment(asked, order.data, money), order };
}

/**
 * Returns the payment with the amount that the back end has named last, in the details or in the answer to the order.
 * Later steps change the record only through this function. Pages show the amount from the record, and requests send
 * it, so that both agree.
 */
export function newestPayment<P extends Payment | FollowedPayment>(
  payment: P,
  told: object | null | undefined,
  money: Money,
): P {
  const known = costOf(payment, undefined, money);
  const cost = toldCost(payment, told as Told, money);
  if (!cost || (known?.value === cost.value && known.currency === cost.currency)) return payment;
  // Taxes on top of the price are listed separately, so they don't count as a change.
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
  // An amount without a currency is in the one that was shown before.
  const currency = costOf(payment, undefined, money)?.currency;
  const amount = sumIn(told.amount, money, currency);
  if (flow !== 'factura') return amount;
  const cost = amount ?? (namesPart(payment, money) ? sumIn(told.dueAmount, money, currency) : undefined);
  return cost && cost.value > 0 ? cost : undefined;
}

/**
 * Whether the back end's amount is the part to be paid. For a partial payment, some back ends name the whole debt
 * instead: the details show which kind this is.
 */
function namesPart(payment: Extract<Payment | FollowedPayment, { paymentFlowName: 'factura' }>, money: Money): boolean {
  // The details are lost after an outside page.
  if ('subject' in payment && payment.subject?.cost) return false;
  const { isPartialPayment, purchaseOrderDetail, enteredAmount } = payment;
  return !isPartialPayment || sumIn(purchaseOrderDetail?.dueAmount, money)?.value === Number(enteredAmount);
}
