import { type Observable, catchError, filter, map, mergeMap, of, switchMap, take, throwError, timer } from 'rxjs';
import { failureText } from '@core/api/failure-text';
import type { StatusQuestion } from '@core/api/order-addresses';
import { Unpaid } from '@core/api/paying-request';
import { isRefusal } from '@core/api/verdict';
import { type CountryCode, countryRules } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import type { OrderStatus } from '@core/records/orders';
import { type Outcome, factsOfMethod } from '@core/payment/payment-facts';

/** What ends a poll. An order without a state, or with one that a table doesn't name, is still under way. */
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
        // Paid, and delivered a little later.
        FULFILLMENT_NON_COMPLETE: 'success',
      }
    : accountOrders;

/** The tables differ on purpose: what a state means depends on who handles the order. */
export const finalStates = {
  /** Also of an account's order, right after its confirmation. */
  accountOrders,
  cardOrders,
  /** For who comes back to an order, on whichever page they hear of it. */
  leftOrders: (method: PaymentMethodCode | undefined, country: CountryCode): FinalStates =>
    ['wallet', 'qr'].includes(factsOfMethod(method).group ?? '') ? accountOrders : cardOrders(country),
};

export interface PollPlan {
  ask: (question: StatusQuestion) => Observable<OrderStatus>;
  finalStates: FinalStates;
  /** Milliseconds before the first question. */
  delay?: number;
  /** Milliseconds between questions. */
  interval?: number;
  /** How many questions; the last is forced, so that a single one settles the order. */
  checks?: number;
  /** false: none is forced, for that could close an order which a bank still settles. */
  settles?: boolean;
  /** The number of the first question. */
  firstAttempt?: number;
}

export interface PollEnd {
  orderStatus: Outcome;
  /** The answer that ended it; nothing when there was none. */
  answer?: OrderStatus;
}

/** What the overlay says when that takes long. */
export const BEING_CHECKED = 'Estamos verificando tu pago. Espera, por favor.';

export const POLL_INTERVAL = 4000;
const POLL_CHECKS = 5;

/**
 * Asks how an order stands until it is decided. A final state ends it whenever it comes. An order of which nothing
 * is known after the last question is under way: that a question fails says nothing of the payment. It emits once;
 * leaving it stops the questions, and an answer that is still out changes nothing. Without a value it ends when the
 * session does.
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

/** The same where the first answer says how often and how long apart to ask on. */
export function pollAsTold(plan: PollPlan): Observable<PollEnd> {
  return plan.ask({ attempt: 1, force: false }).pipe(
    map((answer) => ({ end: endOf(answer, plan.finalStates, false), pace: paceOf(answer) })),
    catchError(() => of({ end: undefined, pace: ordinaryPace })),
    switchMap(({ end, pace }) =>
      end ? of(end) : pollOrder({ ...plan, ...pace, delay: pace.interval, firstAttempt: 2 }),
    ),
  );
}

/**
 * Follows an order that was sent its payment. One whose request failed may be paid all the same, unless it was refused:
 * a single question settles that, and what the question doesn't tell, the refusal does. Throws when it was never sent.
 */
export function pollPayment(plan: PollPlan, failure: unknown, poll = pollOrder): Observable<PollEnd> {
  if (!(failure instanceof Unpaid)) return poll(plan);
  if (!failure.reason) throw failure;
  const refusal = (failure.reason as { error?: OrderStatus }).error;
  // Where the refusal had no words, that of the question may have some.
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
