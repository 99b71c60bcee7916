import { type Money, type Sum, sumIn } from '../format/money';
import type { FollowedPayment, Payment } from '../payment/payment';
import { costOf } from './price';

type AnswerAmounts = Partial<Record<'amount' | 'dueAmount' | 'subtotalAmount', unknown>> | null | undefined;

/**
 * Order, together with the payment for which it was created. The back end may have changed the amount: `payment` is a
 * copy of the payment's record with the amount of the order.
 */
export interface PaymentWithOrder<P extends Payment | FollowedPayment, Order> {
  /**
   * Payment as it was before the order changed its amount. If another order is needed, it is created from this record.
   */
  readonly originalPayment: P;
  readonly payment: P;
  readonly order: Order;
}

/**
 * Combines an order with the app's own record of the payment. All functions that create an order return this
 * combination.
 */
export function combineWithOrder<P extends Payment | FollowedPayment, Order extends { readonly data?: object | null }>(
  originalPayment: P,
  order: Order,
  money: Money,
): PaymentWithOrder<P, Order> {
  return { originalPayment, payment: newestPayment(originalPayment, order.data, money), order };
}

/**
 * Returns the payment with the amount that the back end's latest answer (`answer`) contains, if that is a new amount.
 * Pages show the payment's amount and requests send it, so later steps change it only through this function.
 */
export function newestPayment<P extends Payment | FollowedPayment>(
  payment: P,
  answer: object | null | undefined,
  money: Money,
): P {
  const known = costOf(payment, undefined, money);
  const cost = costInAnswer(payment, answer as AnswerAmounts, money);
  if (!cost || (known?.value === cost.value && known.currency === cost.currency)) return payment;
  // Don't tell the customer about a new price if only taxes were added: the subtotal then equals the price that was
  // shown.
  const isNews =
    known && ![cost.value, sumIn((answer as AnswerAmounts)?.subtotalAmount, money)?.value].includes(known.value);
  return {
    ...payment,
    // Change `enteredAmount` only for bills. For top-ups it is the amount that the line receives, which a new price
    // doesn't change.
    ...(payment.paymentFlowName === 'factura' && { enteredAmount: cost.amount }),
    cost,
    formerCost: isNews ? known : payment.formerCost,
    madeFrom: payment.madeFrom ?? payment,
  };
}

function costInAnswer(payment: Payment | FollowedPayment, answer: AnswerAmounts, money: Money): Sum | undefined {
  const { paymentFlowName: flow } = payment;
  if (!answer || flow === 'autopayment' || flow === 'saldoTransfer') return undefined;
  // If an amount names no currency, it has the currency of the price that was shown before.
  const currency = costOf(payment, undefined, money)?.currency;
  const amount = sumIn(answer.amount, money, currency);
  if (flow !== 'factura') return amount;
  const cost = amount ?? (isDueAmountPayable(payment, money) ? sumIn(answer.dueAmount, money, currency) : undefined);
  return cost && cost.value > 0 ? cost : undefined;
}

/**
 * Whether `dueAmount` in the back end's answer is the amount to pay now. For a partial payment, some back ends send the
 * whole debt there. The bill's details show which of the two amounts this back end sends.
 */
function isDueAmountPayable(
  payment: Extract<Payment | FollowedPayment, { paymentFlowName: 'factura' }>,
  money: Money,
): boolean {
  // When the customer returns from a bank's page, the bill's details are missing. The answer's `dueAmount` may then be
  // the whole debt instead of the amount to pay, so don't use it.
  if ('subject' in payment && payment.subject?.cost) return false;
  const { isPartialPayment, purchaseOrderDetail, enteredAmount } = payment;
  return !isPartialPayment || sumIn(purchaseOrderDetail?.dueAmount, money)?.value === Number(enteredAmount);
}
