/*
 * Tests the page of the check with payments by line, from the press of the button to the summary,
 * the refusal or the way back. The component runs with its real checkout, while purchases, code
 * question, summary, outcome and navigation are mocks. `open` creates the page with a top-up,
 * `press` clicks the pay button, and `typeCode` publishes a code as an event. The mocks are shared
 * by all tests, so `beforeEach` has to reset them before it sets the defaults: a purchase that
 * succeeds and a summary that opens.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { Unpaid } from '@core/api/paying-request';
import { EventsService } from '@core/events/events.service';
import type { DirectVerification } from '@core/payment-flow/hand-overs';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { SETTINGS } from '@core/settings';
import { LoadingService } from '@core/ui/loading.service';
import { webPlatform } from '@platform/web';
import { type CodeQuestion, CodeQuestionService } from '@shared/verify-code/code-question.service';
import { beforeEach, expect, test, vi } from 'vitest';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { SummaryService } from '../order/summary.service';
import { OneTimeCodeService } from './one-time-code.service';
import { VerificationReportsService } from './verification-reports.service';
import { VerifyDetailComponent } from './verify-detail.component';

const buy = vi.fn();
/**
 * Pays with a code typed into the question. `buy` pays without a code or with one that arrived as
 * an event.
 */
const buyWithCode = vi.fn();
const ask = vi.fn();
const openCodePage = vi.fn();
const show = vi.fn();
const showOutcome = vi.fn();
const backTo = vi.fn();
const refusal = { status: 422, error: { message: 'El precio cambió.' } };
/**
 * Wraps the answer of the back end in the error that marks a payment as not made, so the page
 * treats it as a refusal and not as an unknown outcome.
 */
const refused = new Unpaid(refusal);

let fixture: ComponentFixture<VerifyDetailComponent>;
let page: HTMLElement;

/** Opens the check of a top-up, which is paid from the balance unless `method` names another payment method. */
async function open(
  otpRequired = false,
  method: DirectVerification['method'] = 'coreBalance',
  isEntered = true,
): Promise<void> {
  // The arguments choose the way of paying: 'coreBalance' pays at once, with `otpRequired` it goes
  // through the page for the code, and 'invoiceChargeSecurity' asks for the code in a question.
  const given: DirectVerification = {
    by: 'line',
    method,
    payment: { paymentFlowName: 'recargas', selectedAccountNumber: '50588001122', enteredAmount: 5 },
    option: {
      paymentMethodName: method,
      otpRequired,
      confirmation: { actions: { purchase: { show: true, label: 'Comprar' } } },
    },
    details: { data: {} },
  };
  // The component reads its payment while it is constructed, so the override must come before
  // `createComponent`.
  TestBed.overrideProvider(NavigatorService, { useValue: { received: () => given, backTo } });
  fixture = TestBed.createComponent(VerifyDetailComponent);
  page = fixture.nativeElement;
  await fixture.whenStable();
  // No Ionic router runs here, so the test calls the hook itself. Without this call the page is in
  // the state just before it is entered.
  if (isEntered) fixture.componentInstance.ionViewWillEnter();
}
async function press(): Promise<void> {
  page.querySelector<HTMLElement>('#showPaymentSummary')?.click();
  await fixture.whenStable();
}
/**
 * The component ignores events without status or token, so both are filled.
 */
async function typeCode(token: string): Promise<void> {
  TestBed.inject(EventsService).publish('OTP_FINISHED', { status: 'ok', token });
  await fixture.whenStable();
}

beforeEach(() => {
  // Also drops implementations and queued `Once` values of the previous test, so the defaults
  // below must come after it.
  vi.resetAllMocks();
  buy.mockResolvedValue({ orderStatus: 'success' });
  show.mockResolvedValue(true);
  TestBed.configureTestingModule({
    providers: [
      webPlatform,
      provideTranslateService(),
      { provide: CodeQuestionService, useValue: { ask } },
      { provide: DirectPurchaseService, useValue: { buy, buyWithCode } },
      { provide: PaymentOutcomeService, useValue: { showOutcome, warningsFor: () => [] } },
      {
        provide: LoadingService,
        useValue: { during: (_: string, work: () => unknown) => work(), isLoading: () => false },
      },
      { provide: OneTimeCodeService, useValue: { openCodePage, sendCode: async () => ({}) } },
      { provide: PaymentRoutesService, useValue: { getStartRoute: () => '/', getPaymentRoute: () => '/verificar' } },
      { provide: SETTINGS, useValue: { countryCode: 'NI', isBrowserBuild: 'true' } },
      { provide: SummaryService, useValue: { show } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
      { provide: VerificationReportsService, useValue: { loaded: vi.fn(), attempted: vi.fn() } },
    ],
  });
});

test('a double press pays once and opens the summary', async () => {
  await open();
  // Not awaited, so that the second press comes while the first payment is still running.
  void press();
  await press();
  expect(buy).toHaveBeenCalledOnce();
  // The summary gets the order data and the chosen option along with the end of the payment.
  const reported = { data: {}, option: expect.objectContaining({ paymentMethodName: 'coreBalance' }) };
  expect(show).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ orderStatus: 'success', ...reported }));
});

test('a press after a dropped request, which may have paid, leads back to where the payment began', async () => {
  await open();
  // An end of undefined stands for a request without an answer: the payment may or may not have
  // been made.
  buy.mockResolvedValueOnce(undefined);
  await press();
  expect(showOutcome).toHaveBeenCalledWith(expect.anything(), 'warning');
  await press();
  // One purchase and one way back: the second press found the payment already sent and didn't pay
  // again.
  expect([buy.mock.calls.length, backTo.mock.calls.length]).toEqual([1, 1]);
});

test('shows why a payment was refused, and lets the button pay again', async () => {
  await open();
  buy.mockRejectedValueOnce(refused);
  await press();
  expect(page.querySelector('kelda-alert')?.textContent).toContain('El precio cambió.');
  await press();
  // The second press hides the old alert before it pays.
  expect(page.querySelector('kelda-alert')?.textContent).not.toContain('El precio cambió.');
  expect(show).toHaveBeenCalledOnce();
});

test('shows no error if the session had expired before the payment was sent, and can pay later', async () => {
  await open();
  // Without a reason there is nothing to tell the customer: no outcome, no summary and an empty
  // alert.
  buy.mockRejectedValueOnce(new Unpaid());
  await press();
  expect([showOutcome.mock.calls, show.mock.calls, page.querySelector('kelda-alert')?.textContent]).toEqual([
    [],
    [],
    '',
  ]);
  // Nothing was sent, so the button still works and this press pays.
  await press();
  expect(show).toHaveBeenCalledOnce();
});

test('treats the payment as still being processed after a fault of the app', async () => {
  // Keeps the expected error out of the test output.
  vi.spyOn(console, 'error').mockReturnValue();
  await open();
  // An error other than `Unpaid` doesn't prove that nothing was paid. It must end as a warning,
  // not as a refusal that invites another try.
  buy.mockRejectedValueOnce(new TypeError('x is null'));
  await press();
  expect(show).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ orderStatus: 'warning' }));
});

test('keeps the button disabled after the payment, while the summary opens', async () => {
  await open();
  await press();
  await press();
  // Unlike after a dropped request, the second press doesn't even lead back, because the opened
  // summary has switched the button off.
  expect([show.mock.calls.length, backTo.mock.calls.length]).toEqual([1, 0]);
});

test('shows the refusal of a code in the question, where the next code pays', async () => {
  await open(false, 'invoiceChargeSecurity');
  buyWithCode.mockRejectedValueOnce(refused).mockResolvedValueOnce({ orderStatus: 'success' });
  const ends: unknown[] = [];
  // Plays a customer who types two codes into the same question. The `catch` turns a rejection
  // into a value, so that the loop goes on and both results can be compared.
  ask.mockImplementation(async ({ submit }: CodeQuestion<void>) => {
    for (const code of ['1', '2']) ends.push(await submit(code).catch((reason) => reason));
  });
  // The second press comes while the question is being prepared and must not open another one.
  void press();
  await press();
  expect(ask).toHaveBeenCalledOnce();
  // The question receives the answer of the back end itself, not the `Unpaid` around it. The
  // accepted code resolves without a value.
  expect(ends).toEqual([refusal, undefined]);
  expect(show).toHaveBeenCalledOnce();
});

test('asks for the code even if the button is pressed as soon as the page is drawn', async () => {
  // The last argument leaves out `ionViewWillEnter`, so the button is used before that hook has
  // run.
  await open(false, 'invoiceChargeSecurity', false);
  await press();
  expect(ask).toHaveBeenCalledOnce();
});

test('pays with the required code instead of the button, and with another code after a refusal', async () => {
  await open(true);
  await press();
  // The press only opens the page for the code. The purchase waits for the event with the code.
  expect([openCodePage.mock.calls.length, buy.mock.calls.length]).toEqual([1, 0]);
  buy.mockRejectedValueOnce(refused);
  await typeCode('first');
  await typeCode('second');
  // Both codes reach `buy`, because the component keeps listening after the refusal of the first.
  expect(buy.mock.calls.map(([, code]) => code.token)).toEqual(['first', 'second']);
  expect(show).toHaveBeenCalledOnce();
});

test('does not pay with a code that arrives after the page was left', async () => {
  await open(true);
  // Destroying the component also ends its subscription to the codes.
  fixture.destroy();
  await typeCode('late');
  expect(buy).not.toHaveBeenCalled();
});

test('tells the outcome without opening the summary if the page was left', async () => {
  await open();
  // Keeps the resolver of the promise, so that the test can let the answer arrive after the page
  // is gone.
  let answer: (end: object) => void = () => undefined;
  buy.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  void press();
  fixture.destroy();
  answer({ orderStatus: 'success' });
  // The page is destroyed by now, so the test polls the mock instead of waiting for the fixture.
  await vi.waitFor(() => expect(showOutcome).toHaveBeenCalledWith(expect.anything(), 'success'));
  expect(show).not.toHaveBeenCalled();
});
