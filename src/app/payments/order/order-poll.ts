import {
  type Observable,
  catchError,
  filter,
  map,
  mergeMap,
  of,
  switchMap,
  take,
  throwError,
  timeout,
  timer,
} from 'rxjs';
import { failureText } from '@core/api/failure-text';
import type { StatusQuestion } from '@core/api/order-addresses';
import type { CountryCode } from '@core/names/countries';
import type { OrderStatus } from '@core/records/orders';
import type { Outcome } from '@core/purchases/payment-facts';
import { isRefusal } from './refusal';

/** What ends a poll. Every state that a table doesn't name means that the order is still under way. */
export interface FinalStates {
  readonly [state: string]: 'success' | 'failed' | undefined;
  /** An answer that names no state; it counts at the last question only. */
  readonly none?: 'failed';
}

const accountOrders = {
  FULFILLMENT_COMPLETE: 'success',
  FULFILLMENT_NON_COMPLETE: 'failed',
  PAYMENT_NON_COMPLETE: 'failed',
} as const satisfies FinalStates;

/** The tables differ on purpose: what a state means depends on who handles the order. */
export const finalStates = {
  accountOrders,
  cardOrders: (country: CountryCode): FinalStates =>
    country === 'CO'
      ? {
          ...accountOrders,
          PAYMENT_COMPLETE: 'success',
          // Paid, and delivered a little later.
          FULFILLMENT_NON_COMPLETE: 'success',
          none: 'failed',
        }
      : { ...accountOrders, none: 'failed' },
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
  /** The number of the first question. */
  firstAttempt?: number;
}

export interface PollEnd {
  orderStatus: Outcome;
  /** The answer that ended it, or the body of the failure that did. Nothing when there was no answer. */
  answer?: OrderStatus;
}

export const POLL_INTERVAL = 4000;
const POLL_CHECKS = 5;
/** A question that hangs counts as one without an answer. */
const ANSWER_LIMIT = 30_000;

/**
 * Asks how an order stands until it is decided. A final state ends it whenever it comes; a pending answer or a
 * failed question counts only at the last one. It emits once; leaving it stops the questions, and an answer that
 * is still out changes nothing. Without a value it ends when the session does.
 */
export function pollOrder(plan: PollPlan): Observable<PollEnd> {
  const { ask, delay = 0, interval = POLL_INTERVAL, checks = POLL_CHECKS, firstAttempt = 1 } = plan;
  return timer(delay, interval).pipe(
    take(checks),
    mergeMap((index) => {
      const isLast = index + 1 === checks;
      return limited(ask({ attempt: firstAttempt + index, force: isLast })).pipe(
        map((answer) => endOf(answer, plan.finalStates, isLast)),
        catchError((failure) => of(isLast ? endOfFailure(failure) : undefined)),
      );
    }),
    filter((end) => end !== undefined),
    take(1),
  );
}

/** The same where the first answer says how often and how long apart to ask on. */
export function pollAsTold(plan: PollPlan): Observable<PollEnd> {
  return limited(plan.ask({ attempt: 1, force: false })).pipe(
    map((answer) => ({ end: endOf(answer, plan.finalStates, false), pace: paceOf(answer) })),
    catchError(() => of({ end: undefined, pace: ordinaryPace })),
    switchMap(({ end, pace }) =>
      end ? of(end) : pollOrder({ ...plan, ...pace, delay: pace.interval, firstAttempt: 2 }),
    ),
  );
}

function limited(question: Observable<OrderStatus>): Observable<OrderStatus> {
  return question.pipe(timeout({ first: ANSWER_LIMIT, with: () => throwError(() => ({ status: 0 })) }));
}

const ordinaryPace = { interval: POLL_INTERVAL, checks: POLL_CHECKS - 1 };

function paceOf({ config }: OrderStatus): typeof ordinaryPace {
  const checks = Number.parseInt(String(config?.options?.retries?.value), 10);
  const interval = Number.parseInt(String(config?.options?.retryTime?.value), 10) * 1000;
  return checks > 0 && interval > 0 ? { checks, interval } : ordinaryPace;
}

function endOf(answer: OrderStatus, states: FinalStates, isLast: boolean): PollEnd | undefined {
  const state = answer.data?.stateOrder?.value;
  const final = state && states[state];
  if (final) return { orderStatus: final, answer };
  return isLast ? { orderStatus: (!state && states.none) || 'warning', answer } : undefined;
}

/** What a failed request makes of a payment: refused, when the back end says so in its own words, else unknown. */
export function endOfFailure(failure: unknown): PollEnd {
  if (!isRefusal(failure) || !failureText(failure, '')) return { orderStatus: 'warning' };
  return { orderStatus: 'failed', answer: (failure as { error?: OrderStatus }).error };
}
