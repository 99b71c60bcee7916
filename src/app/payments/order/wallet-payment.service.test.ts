/*
 * Follows a wallet payment whose confirming PUT fails, through the real `WalletPaymentService` and
 * `OrderPoller`, with fake HTTP and fake timers. Each case answers the PUT with an error, then
 * lets 30 seconds pass and answers the status questions without a state, so that polling has to
 * end by itself. The recorded questions, the result or thrown error, and the calls of `taken`
 * together show which path was taken.
 */
import { TestBed } from '@angular/core/testing';
import { testApi } from '@core/api/testing/test-api';
import type { OrderVerification } from '@core/payment-flow/hand-overs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OrderPoller } from './order-poller.service';
import { OrderReportsService } from './order-reports.service';
import { WalletPaymentService, type WalletSecrets } from './wallet-payment.service';

const given: OrderVerification = {
  by: 'wallet',
  method: 'norvoMoney_Inv',
  payment: { paymentFlowName: 'factura', selectedAccountNumber: '59171234567' },
  order: { id: 'PO-1', cards: [], allowedCards: [], data: {}, config: {} },
};
const pin = { code: '1234' };

let http: ReturnType<typeof testApi>['http'];
beforeEach(() => {
  vi.useFakeTimers();
  const reports = { reportBill: vi.fn(), updateMedalliaValues: vi.fn() };
  TestBed.configureTestingModule({
    providers: [WalletPaymentService, OrderPoller, { provide: OrderReportsService, useValue: reports }],
  });
  ({ http } = testApi({ countryCode: 'BO' }));
});
afterEach(() => vi.useRealTimers());

// The last column lists the `attempt` number of each expected status question, with `!` if it
// carries `force`.
test.each<[string, number, WalletSecrets | undefined, object, string[]]>([
  ['lets the user correct a refused PIN, and leaves the order open', 400, pin, { reason: { status: 400 } }, []],
  ['asks once for the order’s state after a refusal without a PIN', 400, undefined, { orderStatus: 'failed' }, ['1!']],
  ['does not treat a lost answer as a refusal', 504, pin, { orderStatus: 'warning' }, ['1', '2', '3', '4', '5!']],
])('%s', async (_, status, secrets, expected, questions) => {
  const taken = vi.fn();
  const paying = TestBed.inject(WalletPaymentService).pay(given, secrets, taken);
  // Turns a rejection into a value right away. Otherwise the refused PIN would count as an
  // unhandled rejection while the loop below runs.
  const end = paying.catch((thrown: unknown) => thrown);
  http.expectOne(({ method }) => method === 'PUT').flush({ message: 'No' }, { status, statusText: 'Failed' });
  const asked: string[] = [];
  for (let second = 0; second < 30; second++) {
    // The async variant also runs promise callbacks, so that a question due in this second has
    // been sent before `match` looks for it.
    await vi.advanceTimersByTimeAsync(1000);
    for (const question of http.match(({ method }) => method === 'GET')) {
      const query = new URL(question.request.url, 'http://app').searchParams;
      asked.push(`${query.get('attempt')}${query.has('force') ? '!' : ''}`);
      question.flush({ data: {} });
    }
  }
  expect(asked).toEqual(questions);
  expect(await end).toMatchObject(expected);
  // `pay` calls `onAccepted` just before it starts to follow the order, so a case without
  // questions must not have called it.
  expect(taken).toHaveBeenCalledTimes(questions.length ? 1 : 0);
});
