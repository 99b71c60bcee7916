/*
 * Checks when the polls ask for the state of an order, how often, and with which outcome they end.
 * `follow` subscribes to a poll with scripted answers, logs each question in `questions` and
 * stores the outcome in `end`; the tests then move a fake clock and compare both. The clock must
 * therefore be faked before a poll starts, and both variables are reset before each test.
 */
import { Unpaid } from '@core/api/paying-request';
import type { OrderStatus } from '@core/records/orders';
import { NEVER, Subject, of, throwError } from 'rxjs';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type PollEnd, type PollPlan, finalStates, pollAtBackEndPace, pollOrder, pollPayment } from './order-poll';

const state = (value: string): OrderStatus => ({ data: { stateOrder: { value } } });
const pending = of(state('PAYMENT_PENDING'));
const paid = of(state('FULFILLMENT_COMPLETE'));
const failure = (status: number) => throwError(() => ({ status, error: { message: 'no' } }));

let questions: string[];
let end: PollEnd['orderStatus'] | undefined;

/**
 * Answers the requests for the state of the order in turn, and records when each was sent. The last answer is repeated.
 */
function follow(poll: typeof pollOrder, answers: ReturnType<PollPlan['ask']>[], more: Partial<PollPlan> = {}) {
  const start = Date.now();
  const ask: PollPlan['ask'] = ({ attempt, force }) => {
    // An entry such as "5 forced at 16" means attempt 5, with `force` set, 16 seconds after the
    // start.
    questions.push(`${attempt}${force ? ' forced' : ''} at ${(Date.now() - start) / 1000}`);
    // The question is already logged, so the count is one ahead of the index. With two answers,
    // the third question gives min(3, 2) - 1 = 1, the last answer again.
    return answers[Math.min(questions.length, answers.length) - 1];
  };
  return poll({ ask, finalStates: finalStates.accountOrders, ...more }).subscribe(({ orderStatus }) => {
    end = orderStatus;
  });
}

beforeEach(() => {
  vi.useFakeTimers();
  questions = [];
  end = undefined;
});
afterEach(() => vi.useRealTimers());

test('asks five times for the state of a pending order, the last time to close it, and returns "warning"', () => {
  follow(pollOrder, [pending]);
  // Stops one millisecond before the fifth question, which is due at 4 × 4 s = 16 s. Four pending
  // answers must not have ended the poll.
  vi.advanceTimersByTime(15_999);
  expect(end).toBeUndefined();
  // Runs far beyond the fifth question to show that no sixth follows.
  vi.advanceTimersByTime(60_000);
  expect(questions).toEqual(['1 at 0', '2 at 4', '3 at 8', '4 at 12', '5 forced at 16']);
  expect(end).toBe('warning');
});

test.each([
  ['that is pending at first', [pending, pending, paid], 3, 'success'],
  ['that is paid, although earlier requests failed,', [failure(0), failure(500), paid], 3, 'success'],
  ['without any answer', [failure(0)], 5, 'warning'],
  ['whose state can’t be loaded', [failure(500)], 5, 'warning'],
  ['for which all requests are refused', [failure(429)], 5, 'warning'],
  ['with empty answers', [of({})], 5, 'warning'],
] as const)('an order %s ends with $3 after $2 requests for its state', (_, answers, asked, outcome) => {
  follow(pollOrder, [...answers]);
  vi.advanceTimersByTime(60_000);
  expect([questions.length, end]).toEqual([asked, outcome]);
});

test('accepts a final state from any answer, and ignores a late answer that the order is pending', () => {
  const first = new Subject<OrderStatus>();
  const second = new Subject<OrderStatus>();
  follow(pollOrder, [first, second, NEVER]);
  // All five questions have been sent by now and none is answered. Earlier requests must stay open
  // when a new one starts, or the answer to the first would be lost.
  vi.advanceTimersByTime(16_000);
  second.next(state('PAYMENT_PENDING'));
  expect(end).toBeUndefined();
  first.next(state('PAYMENT_NON_COMPLETE'));
  expect(end).toBe('failed');
});

describe('outcome of a refused payment after one request for the state of its order', () => {
  // The error has a text but no state, so the text can become the answer only if the request for
  // the state brings none.
  const refused = new Unpaid({ status: 402, error: { message: 'Sin fondos' } });

  test.each([
    ['the state of the order counts', of(state('PAYMENT_NON_COMPLETE')), 'failed', state('PAYMENT_NON_COMPLETE')],
    ['an order that was paid before stays paid', paid, 'success', state('FULFILLMENT_COMPLETE')],
    ['the text of the refusal is used if the order has no state', of({}), 'failed', { message: 'Sin fondos' }],
    ['the text of the refusal is used if that request fails', failure(429), 'failed', { message: 'Sin fondos' }],
    [
      'the text of the refusal is used if that request is refused, too',
      failure(400),
      'failed',
      { message: 'Sin fondos' },
    ],
  ])('%s', (_, told, orderStatus, answer) => {
    const ask = vi.fn(() => told);
    const ends: PollEnd[] = [];
    // The delay of 4 s must have no effect here: after a refusal, the state is requested at once.
    const plan = { ask, finalStates: finalStates.accountOrders, delay: 4000 };
    pollPayment(plan, refused).subscribe((end) => ends.push(end));
    vi.advanceTimersByTime(60_000);
    // The single question is also the last one, so it is forced although it is attempt 1.
    expect(ask).toHaveBeenCalledExactlyOnceWith({ attempt: 1, force: true });
    expect(ends).toEqual([{ orderStatus, answer }]);
  });
});

test('asks no more once the poll is stopped, and ignores a late answer', () => {
  const answer = new Subject<OrderStatus>();
  const poll = follow(pollOrder, [answer]);
  // Even a delay of 0 goes through a timer, so the first question is sent only when the clock is
  // moved.
  vi.advanceTimersByTime(0);
  poll.unsubscribe();
  answer.next(state('FULFILLMENT_COMPLETE'));
  vi.advanceTimersByTime(60_000);
  expect([questions, end]).toEqual([['1 at 0'], undefined]);
});

describe('the first answer sets the number of questions and the time between them', () => {
  // `PENDING` is not a final state, so the poll goes on and has to use the pace given in `config`.
  const told = (retries: unknown, retryTime: unknown) =>
    of({ ...state('PENDING'), config: { options: { retries: { value: retries }, retryTime: { value: retryTime } } } });

  // The first question isn't counted in `retries`: 3 retries at 10 s give questions at 10, 20 and
  // 30 s after the one at 0. A count of 0 or an empty time is unusable, and the usual four further
  // questions follow at intervals of 4 s.
  test.each([
    ['3 more, 10 s apart', [told('3', 10), pending], ['2 at 10', '3 at 20', '4 forced at 30']],
    ['unusable values', [told('0', ''), pending], ['2 at 4', '3 at 8', '4 at 12', '5 forced at 16']],
    ['no answer', [failure(0), pending], ['2 at 4', '3 at 8', '4 at 12', '5 forced at 16']],
  ])('%s', (_, answers, expected) => {
    follow(pollAtBackEndPace, answers as ReturnType<PollPlan['ask']>[]);
    vi.advanceTimersByTime(60_000);
    expect([questions, end]).toEqual([['1 at 0', ...expected], 'warning']);
  });
});

test.each([
  ['PAYMENT_COMPLETE', 'success', 'warning', 'warning'],
  ['FULFILLMENT_NON_COMPLETE', 'success', 'failed', 'failed'],
  ['PAYMENT_NON_COMPLETE', 'failed', 'failed', 'failed'],
])('order state "%s" means %s for a card in Colombia, %s elsewhere, %s for a paying account', (value, ...expected) => {
  const tables = [finalStates.cardOrders('CO'), finalStates.cardOrders('PA'), finalStates.accountOrders];
  const outcomes = tables.map((table) => {
    // With a single check, the first question is also the last, so a state that is missing from
    // the table ends as "warning" at once instead of leaving `end` unset.
    follow(pollOrder, [of(state(value))], { checks: 1, finalStates: table });
    vi.advanceTimersByTime(0);
    return end;
  });
  expect(outcomes).toEqual(expected);
});
