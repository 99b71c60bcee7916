import { type Observable, catchError, filter, map, mergeMap, of, switchMap, take, throwError, timer } from 'rxjs';
import { failureText } from '@core/api/failure-text';
import type { StatusQuestion } from '@core/api/order-addresses';
import { Unpaid } from '@core/api/paying-request';
import { isRefusal } from '@core/api/verdict';
import { type CountryCode, countryRules } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import type { OrderStatus } from '@core/records/orders';
import { type Outcome, factsOfMethod } from '@core/payment/payment-facts';

/** States that end a poll, with their outcomes. An order with any other state, or none, is still being processed. */
export type FinalStates = Readonly<Record<string, 'success' | 'failed' | undefined>>;

const accountOrders = {
  FULFILLMENT_COMPLETE: 'success',
  FULFILLMENT_NON_COMPLETE: 'failed',
  PAYMENT_NON_COMPLETE: 'failed',
} as const satisfies FinalStates;

const cardOrders = (country: CountryCode): FinalStates =>
  countryRules[country].orders.doneWhen === 'paid'
    ? {
        ...accountOrders,
        PAYMENT_COMPLETE: 'success',
        // This state counts as a success, because the order is paid and will be delivered a little later.
        FULFILLMENT_NON_COMPLETE: 'success',
      }
    : accountOrders;

/**
 * Final states of each kind of order. The tables differ on purpose, because the meaning of a state depends on the
 * system that handles the order.
 */
export const finalStates = {
  /** Final states of orders that are paid at a bank or from a wallet. */
  accountOrders,
  cardOrders,
  /** Final states of a pending payment, whichever payment method it was made with. */
  pendingPayments: (method: PaymentMethodCode | undefined, country: CountryCode): FinalStates =>
    ['wallet', 'qr'].includes(factsOfMethod(method).group ?? '') ? accountOrders : cardOrders(country),
};

export interface PollPlan {
  ask: (question: StatusQuestion) => Observable<OrderStatus>;
  finalStates: FinalStates;
  /** Milliseconds before the first request for the state of the order. */
  delay?: number;
  /** Milliseconds between two requests for the state of the order. */
  interval?: number;
  /**
   * Highest number of requests for the state of the order. The last one makes the back end close the order if it is
   * unpaid, unless `settles` is false.
   */
  checks?: number;
  /** False if the back end must not close an unpaid order, because a bank may still decide about the payment. */
  settles?: boolean;
  /** Attempt number that the first request contains. It is higher than 1 if the state was requested before. */
  firstAttempt?: number;
}

export interface PollEnd {
  orderStatus: Outcome;
  /** Answer that ended the poll. Undefined if there was none. */
  answer?: OrderStatus;
}

/** Text that the overlay shows if the outcome of a payment takes long. */
export const BEING_CHECKED = 'Estamos verificando tu pago. Espera, por favor.';

export const POLL_INTERVAL = 4000;
const POLL_CHECKS = 5;

/**
 * Requests the state of an order until it is final, and emits the outcome once. If the last request brings no final
 * state, the order counts as still being processed, because a failed request says nothing about the payment.
 * Unsubscribing stops the requests and ignores late answers. Completes without a value if the session ends.
 */
export function pollOrder(plan: PollPlan): Observable<PollEnd> {
  const { ask, delay = 0, interval = POLL_INTERVAL, checks = POLL_CHECKS, firstAttempt = 1, settles = true } = plan;
  return timer(delay, interval).pipe(
    take(checks),
    mergeMap((index) => {
      const isLast = index + 1 === checks;
      return ask({ attempt: firstAttempt + index, force: isLast && settles }).pipe(
        map((answer) => endOf(answer, plan.finalStates, isLast)),
        catchError(() => of<PollEnd | undefined>(isLast ? { orderStatus: 'warning' } : undefined)),
      );
    }),
    filter((end) => end !== undefined),
    take(1),
  );
}

/**
 * Requests the state of an order like `pollOrder`, but the first answer sets the number of further requests and the
 * time between them.
 */
export function pollAtBackEndPace(plan: PollPlan): Observable<PollEnd> {
  return plan.ask({ attempt: 1, force: false }).pipe(
    map((answer) => ({ end: endOf(answer, plan.finalStates, false), pace: paceOf(answer) })),
    catchError(() => of({ end: undefined, pace: ordinaryPace })),
    switchMap(({ end, pace }) =>
      end ? of(end) : pollOrder({ ...plan, ...pace, delay: pace.interval, firstAttempt: 2 }),
    ),
  );
}

/**
 * Requests the state of an order after the app has tried to pay it. `failure` is the error of that attempt, if any.
 * After a refused payment, the state is requested only once: if the answer doesn't contain it, the order counts as
 * failed. In all other cases the order may be paid, so its state is requested until it is final. Throws `failure` if
 * the payment was never sent.
 */
export function pollPayment(plan: PollPlan, failure: unknown, poll = pollOrder): Observable<PollEnd> {
  if (!(failure instanceof Unpaid)) return poll(plan);
  if (!failure.reason) throw failure;
  const refusal = (failure.reason as { error?: OrderStatus }).error;
  // If the back end refuses not only the payment, but also the request for its state, use the second refusal as an
  // answer, because it may contain the message that the first one lacks.
  const ask: PollPlan['ask'] = (question) =>
    plan.ask(question).pipe(catchError((thrown) => (isRefusal(thrown) ? of(thrown.error) : throwError(() => thrown))));
  return pollOrder({ ...plan, ask, delay: 0, checks: 1 }).pipe(
    map((end) => {
      if (stateOf(end.answer)) return end;
      const answer = [refusal, end.answer].find((error) => failureText({ error }, '')) ?? refusal;
      return { orderStatus: 'failed', answer };
    }),
  );
}

const ordinaryPace = { interval: POLL_INTERVAL, checks: POLL_CHECKS - 1 };

function paceOf({ config }: OrderStatus): typeof ordinaryPace {
  const checks = Number.parseInt(String(config?.options?.retries?.value), 10);
  const interval = Number.parseInt(String(config?.options?.retryTime?.value), 10) * 1000;
  return checks > 0 && interval > 0 ? { checks, interval } : ordinaryPace;
}

function endOf(answer: OrderStatus, states: FinalStates, isLast: boolean): PollEnd | undefined {
  const orderStatus = states[stateOf(answer) ?? ''];
  if (orderStatus) return { orderStatus, answer };
  return isLast ? { orderStatus: 'warning', answer } : undefined;
}

const stateOf = (answer: OrderStatus | undefined) => answer?.data?.stateOrder?.value;
