/*
 * Checks card payments, enrolments in automatic payment and the encryption of card data against a
 * simulated back end. `start` builds a fresh service for each test and fills the shared `http` and
 * `service`, so it must run before either is used. A payment is one PUT followed by GET questions
 * about the order, timed by a fake clock; an enrolment is a single POST whose answer decides the
 * outcome at once.
 */
import type { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { TrackingService } from '@core/analytics/tracking.service';
import { testApi } from '@core/api/testing/test-api';
import type { CountryCode } from '@core/names/countries';
import type { OrderStatus } from '@core/records/orders';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { deviceID } from '@core/storage/stored-keys';
import forge from 'node-forge';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type CardPayment, CardPaymentService } from './card-payment.service';
import { OrderPoller } from './order-poller.service';
import { OrderReportsService } from './order-reports.service';
import type { PaymentEnd } from './summary.service';

/**
 * This is a stored card without a security code, so `encryptCard` returns its token without
 * loading a key. That keeps the PUT and the status questions the only requests in the payment
 * tests.
 */
const topUp: CardPayment = {
  by: 'card',
  payment: {
    paymentFlowName: 'recargas',
    selectedAccountNumber: '50588001122',
    thirdPartyNumber: '50577001122',
    enteredAmount: 10,
  },
  method: 'creditCard',
  order: { id: 'PO-1', cards: [], allowedCards: [], data: {}, config: {} },
  card: { idcard: 'tok-1', numberCard: '**** 1111', expirationMonth: '12', expirationYear: '2030' },
};
const state = (value: string): OrderStatus => ({ data: { stateOrder: { value }, numberReference: { value: 'R-1' } } });

let http: HttpTestingController;
let service: CardPaymentService;

function start(countryCode: CountryCode = 'NI') {
  TestBed.configureTestingModule({
    providers: [
      CardPaymentService,
      OrderPoller,
      { provide: OrderReportsService, useValue: { reportBill: vi.fn(), updateMedalliaValues: vi.fn() } },
    ],
  });
  // The service reads the country once, when it is constructed, so the country has to be set
  // before the service is injected. The parentheses keep the braces from being read as a block.
  ({ http } = testApi({ countryCode }));
  service = TestBed.inject(CardPaymentService);
  deviceID.set('device-1');
}

describe('paying an order', () => {
  // Undefined is a real outcome here (the page was left), so a separate text marks a payment that
  // hasn't ended yet.
  let end: PaymentEnd | undefined | 'none yet';

  /** Sends the payment, and returns its request. */
  async function pay() {
    end = 'none yet';
    // The promise isn't awaited, because it settles only after the test has answered the PUT and
    // the questions.
    void service.pay(topUp, await service.encryptCard(topUp.card), undefined).then((value) => (end = value));
    return http.expectOne(({ method }) => method === 'PUT');
  }
  // `match` also removes the requests it returns, so each call gives only the questions sent since
  // the last one.
  const questions = () => http.match(({ method }) => method === 'GET');

  // The fake clock has to be in place before the service sets its first timer.
  beforeEach(() => {
    vi.useFakeTimers();
    start();
  });
  afterEach(() => vi.useRealTimers());

  test('asks for the state of an accepted payment until it is decided', async () => {
    (await pay()).flush({ data: {} });
    await vi.advanceTimersByTimeAsync(4000);
    questions()[0].flush(state('PAYMENT_PENDING'));
    await vi.advanceTimersByTimeAsync(4000);
    questions()[0].flush(state('FULFILLMENT_COMPLETE'));
    // A minute is many times the 4 seconds in which each earlier question came, so a poll that
    // hadn't stopped would show up here.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(questions()).toEqual([]);
    expect(end).toMatchObject({ orderStatus: 'success', response: { transaction: { numberReference: 'R-1' } } });
  });

  test('asks only once for the state of a refused payment', async () => {
    (await pay()).flush({ message: 'no' }, { status: 402, statusText: 'Refused' });
    // Moving the clock by 0 only lets promises and due timers run. The question after a refusal
    // therefore comes at once, without the usual interval.
    await vi.advanceTimersByTimeAsync(0);
    const [question] = questions();
    expect(question.request.url).toContain('attempt=1&force=true');
    question.flush({ ...state('PAYMENT_NON_COMPLETE'), config: { message: { title: 'No' } } });
    await vi.advanceTimersByTimeAsync(60_000);
    expect(questions()).toEqual([]);
    expect(end).toMatchObject({ orderStatus: 'failed', response: { config: { message: { title: 'No' } } } });
  });

  test('treats a payment as still being processed after a lost connection, and sends it only once', async () => {
    (await pay()).error(new ProgressEvent('error'));
    // Exactly five questions are expected: `questions()[0]` would be undefined if one were
    // missing, and the check after the loop fails on a sixth.
    for (let asked = 0; asked < 5; asked++) {
      await vi.advanceTimersByTimeAsync(4000);
      questions()[0].error(new ProgressEvent('error'));
    }
    await vi.advanceTimersByTimeAsync(60_000);
    // This matches requests of every kind, so it also proves that the PUT isn't sent again, which
    // might charge the card twice.
    http.expectNone(() => true);
    expect(end).toEqual({ orderStatus: 'warning', response: undefined });
  });

  test('returns no outcome once the page is left', async () => {
    (await pay()).flush({ data: {} });
    await vi.advanceTimersByTimeAsync(4000);
    TestBed.inject(OrderPoller).stop();
    // Leaving the page cancels the question under way as well as the later ones.
    expect(questions()[0].cancelled).toBe(true);
    await vi.advanceTimersByTimeAsync(60_000);
    expect([questions(), end]).toEqual([[], undefined]);
  });
});

// False must reach the back end as false, while undefined leaves the field out of the body.
test.each([true, false, undefined])(
  'enrols the card that pays a bill for later bills only if the customer wants that: %s',
  async (enrollMe) => {
    start();
    const payment = {
      paymentFlowName: 'factura',
      selectedAccountNumber: '900100',
      enteredAmount: 10,
      isPartialPayment: false,
      segmentInvoiceAmount: '10',
      purchaseOrderDetail: {},
      config: {},
    } as const;
    void service.pay({ ...topUp, payment, enrollMe }, await service.encryptCard(topUp.card), undefined);
    expect(http.expectOne(({ method }) => method === 'PUT').request.body.enrollMe).toBe(enrollMe);
  },
);

// Only a clear refusal or a warning stops an enrolment from counting as a success, so an empty
// configuration and an empty body both succeed.
test.each([
  ['success', { config: {} }],
  ['success', null],
  ['failed', { config: { status: 'failed' } }],
  ['failed', { data: { result: { value: false } } }],
  ['warning', { config: { status: 'warning' } }],
])('an enrolment ends with "%s" after the answer %o', async (orderStatus, answer) => {
  start();
  const end = enroll();
  http.expectOne(({ method }) => method === 'POST').flush(answer);
  expect(await end).toMatchObject({ orderStatus });
});

// Status 0 leaves open whether the back end enrolled the card, hence the warning. Status 422 is a
// definite refusal, even with an empty body.
test.each([
  ['without an answer may still succeed', 0, 'warning'],
  ['that is refused without a text has failed', 422, 'failed'],
])('an enrolment %s', async (_, status, orderStatus) => {
  start();
  const end = enroll();
  http.expectOne(({ method }) => method === 'POST').flush(null, { status, statusText: 'Error' });
  expect(await end).toMatchObject({ orderStatus });
});

function enroll() {
  // `enroll` of the service asks for these properties before it sends anything, so the replacement
  // has to be in place first.
  Object.assign(TestBed.inject(TrackingService), { autoPaySegmentPropertiesForUnara: () => ({}) });
  const payment = {
    paymentFlowName: 'autopayment',
    selectedAccountNumber: '900100',
    enteredAmount: 0,
    enrollmentDetail: {},
  } as const;
  return service.enroll(payment, { tokenizedCardId: 'tok-1' });
}

describe('encrypting a card for a request', () => {
  // Without `idcard` the card counts as new, so its number is encrypted and sent. The short year
  // `30` must arrive as `2030`.
  const newCard = { ...topUp.card, idcard: undefined, numberCard: '4111111111111111', expirationYear: '30' };

  beforeEach(() => start());

  test('sends only the token of a stored card that needs no code', async () => {
    expect(await service.encryptCard(topUp.card)).toEqual({ tokenizedCardId: 'tok-1', deviceId: 'device-1' });
    // Fails if a request is open, such as one for the key.
    http.verify();
  });

  test('sends neither number nor code unencrypted', async () => {
    const keys = forge.pki.rsa.generateKeyPair(1024);
    const key = forge.util.encode64(forge.asn1.toDer(forge.pki.publicKeyToAsn1(keys.publicKey)).getBytes());
    // With a key already in the state, `encryptCard` doesn't ask the back end for one. The key is
    // the base64 text of its DER form, without PEM header lines.
    TestBed.inject(PurchaseStateService).publicKey.set(key);
    const stored = await service.encryptCard({ ...topUp.card, cvv: '987' });
    const fresh = await service.encryptCard({ ...newCard, cvv: '987', createPaymentToken: true });
    expect(Object.keys(stored).sort()).toEqual(['cvv', 'deviceId', 'tokenizedCardId']);
    expect(fresh).toMatchObject({ expirationMonth: '12', expirationYear: '2030', createPaymentToken: true });
    // The code is searched for with its quotes, because the bare digits 987 could turn up by
    // chance in encrypted text.
    expect(JSON.stringify([stored, fresh])).not.toMatch(/4111111111111111|"987"/);
  });

  test('throws if the key can’t be loaded', async () => {
    // Awaiting this here would hang, since the promise settles only once the key request below is
    // answered.
    const sealed = service.encryptCard({ ...newCard, createPaymentToken: false });
    http.expectOne(({ url }) => url.includes('/code?')).flush(null, { status: 500, statusText: 'Error' });
    await expect(sealed).rejects.toMatchObject({ status: 500 });
  });
});
