/*
 * Checks how the account confirmation page moves from opening the bank's app to confirming, and
 * that a button press and the countdown together confirm only once. `open` creates the component
 * with faked services around a real `PayOnceService`, and `pass` moves the fake clock so that the
 * delay and the countdown run without waiting. The tests then press the page's buttons and read
 * the calls recorded by the mocks at the top, which all tests share and `beforeEach` resets.
 */
import { inject } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import type { PaymentConfirmation, SubscriptionConfirmation } from '@core/payment-flow/hand-overs';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { SETTINGS } from '@core/settings';
import { pendingPayments } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { AccountPaymentService } from '../order/account-payment.service';
import { CheckoutService } from '../order/checkout.service';
import { PayOnceService } from '../order/pay-once.service';
import { OrderProgressService } from './order-progress.service';
import { ReturnLinkService } from './return-link.service';
import { AccountConfirmationComponent } from './account-confirmation.component';
import { AccountStepReportsService } from '../account-step/account-step-reports.service';
import { AccountSubscriptionService } from '../account-step/account-subscription.service';

/**
 * The two durations have different units. `redirect.timerDuration` is in seconds: the button stops
 * opening the app after 10. `timerDuration.value` is text in minutes: '3' gives a countdown of 180
 * seconds.
 */
const actions = {
  home: { show: true, label: '¿Salir?' },
  submit: { show: true, label: 'Ya acepté' },
  redirect: { show: true, label: 'Abrir Nequi', url: 'nequi://', timerDuration: 10 },
  timerDuration: { show: true, value: '3' },
};
const payment = { paymentFlowName: 'recargas', selectedAccountNumber: '573000000101', enteredAmount: 5000 } as const;
const order: PaymentConfirmation = { method: 'Async_Nequi', payment, purchaseOrderId: 'PO-1', actions };

const confirmPayment = vi.fn();
const confirmSubscription = vi.fn();
const openPaymentPage = vi.fn();
const dismiss = vi.fn();
const create = vi.fn();
const remove = vi.fn();
const canBeCharged = vi.fn();
const checkQuietly = vi.fn();
/**
 * Runs the work at once and returns its result, because `learnOutcome` reads the outcome from what
 * `during` returns.
 */
const during = (_: string, work: () => unknown) => work();
const backTo = vi.fn();
const showTexts = vi.fn();
/**
 * Never settles, so the question stays unanswered and `terminatePaymentSubscription` never gets as
 * far as leaving the page.
 */
const onDidDismiss = () => new Promise(() => undefined);
let fixture: ComponentFixture<AccountConfirmationComponent>;

beforeEach(() => {
  vi.resetAllMocks();
  vi.useFakeTimers();
  // The reset leaves the mock returning undefined, which the component takes as a page that failed
  // to open: the button would then change to confirming at once, not after 10 seconds.
  openPaymentPage.mockReturnValue(true);
});
afterEach(() => vi.useRealTimers());

/** Creates a stand-in for `CheckoutService` that sends each payment only once. */
function checkout() {
  // The component reads `isPaying` from this same service, so the payment has to run through it
  // for the button to turn off meanwhile.
  const once = inject(PayOnceService);
  const pay = async ({ payment }: { payment: object }, work: () => Promise<unknown>) => {
    await once.run(payment, work);
    // With no next page and no `refusal`, `confirm` stays on the page and shows no toast.
    return { isNextPageOpen: false };
  };
  return { pay };
}

function open(confirmation: PaymentConfirmation | SubscriptionConfirmation) {
  // The component provides these services itself, which hides any given to the testing module.
  // `set` replaces its whole list of providers.
  TestBed.overrideComponent(AccountConfirmationComponent, {
    set: {
      providers: [
        { provide: AccountPaymentService, useValue: { confirm: confirmPayment } },
        { provide: CheckoutService, useFactory: checkout },
        { provide: OrderProgressService, useValue: { checkQuietly } },
        { provide: ReturnLinkService, useValue: { create, remove, canBeCharged } },
      ],
    },
  });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      {
        provide: AccountStepReportsService,
        useValue: { track: vi.fn(), linkOpened: vi.fn(), payment: vi.fn() },
      },
      { provide: AccountSubscriptionService, useValue: { confirm: confirmSubscription } },
      {
        provide: AlertsService,
        useValue: { presentCustomAlert: () => Promise.resolve({ dismiss, onDidDismiss }) },
      },
      { provide: BrowserService, useValue: { openPaymentPage } },
      { provide: LoadingService, useValue: { isLoading: () => false, during } },
      { provide: NavigatorService, useValue: { backTo } },
      { provide: PaymentOutcomeService, useValue: { warningsFor: () => [], showTexts } },
      { provide: PaymentRoutesService, useValue: { getStartRoute: () => '/start' } },
      { provide: SETTINGS, useValue: { countryCode: 'CO' } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
    ],
  });
  fixture = TestBed.createComponent(AccountConfirmationComponent);
  // The input is required and `ngOnInit` reads it, so it must be set before the first
  // `detectChanges`, which also starts the countdown.
  fixture.componentRef.setInput('confirmation', confirmation);
  fixture.detectChanges();
}

/**
 * The async variant also lets pending promises continue between timers, so `pass(0)` is enough to
 * settle work that is already due.
 */
async function pass(seconds: number) {
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  fixture.detectChanges();
}
const button = () => fixture.nativeElement.querySelector('#confirmAccount');

test('the first press opens Nequi’s app, the second confirms, and the countdown does not confirm again', async () => {
  open(order);
  button().click();
  expect([openPaymentPage.mock.calls, confirmPayment.mock.calls]).toEqual([[['nequi://', { inNewWindow: true }]], []]);
  await pass(10);
  expect(button().textContent).toContain('Ya acepté');
  button().click();
  button().click();
  // Goes far beyond the 180 seconds of the countdown, which `confirm` should have unsubscribed.
  await pass(600);
  expect(confirmPayment.mock.calls).toEqual([[{ payment, method: 'Async_Nequi', orderId: 'PO-1', use: 'accepted' }]]);
});

test('the countdown confirms the payment at its end, like the button, and closes an open question', async () => {
  open(order);
  await pass(0);
  expect(fixture.nativeElement.textContent).toContain('3 min');
  // Simulate a phone that sleeps for two minutes: its clock goes on, but no timer fires.
  vi.setSystemTime(Date.now() + 125_000);
  // 125 + 1 seconds have passed, so 54 of 180 are left, which rounds up to 1 minute. Counting
  // timer ticks instead of reading the clock would still show 3.
  await pass(1);
  expect(fixture.nativeElement.textContent).toContain('1 min');
  fixture.nativeElement.querySelector('#closeConfirmation').click();
  await pass(60);
  expect(dismiss).toHaveBeenCalledOnce();
  expect(confirmPayment).toHaveBeenCalledOnce();
  // `isConfirmed` is set only for subscriptions, so here it is `PayOnceService` that keeps the
  // same payment from being sent again.
  button().click();
  await pass(600);
  expect(confirmPayment).toHaveBeenCalledOnce();
});

test('shows the outcome if the payment was confirmed before a reload', async () => {
  // Must be set before `open`, because `ngOnInit` asks for it once to decide whether to look up
  // the outcome.
  canBeCharged.mockReturnValue(true);
  checkQuietly.mockResolvedValue('success');
  open(order);
  await pass(0);
  expect(checkQuietly).toHaveBeenCalledExactlyOnceWith(order);
  expect(remove).toHaveBeenCalledExactlyOnceWith('success');
});

test('the countdown confirms nothing if the customer pays for the same thing in another tab meanwhile', async () => {
  onTestFinished(() => localStorage.clear());
  open(order);
  // Set after `open`, since the component looks for another payment only when the countdown
  // reaches zero. The id must equal the order's `purchaseOrderId`.
  pendingPayments.set([{ id: 'PO-1', user: 'ana', state: 'opened', isPaidOtherwise: true }]);
  await pass(180);
  expect(confirmPayment).not.toHaveBeenCalled();
  expect(backTo).toHaveBeenCalledExactlyOnceWith('/start');
  expect(showTexts).toHaveBeenCalledExactlyOnceWith([expect.stringContaining('sin confirmar')]);
});

test('confirms a new account only once, even if the user presses the button twice', async () => {
  const given: SubscriptionConfirmation = { method: 'Async_Nequi', actions, numberSubscription: '3001', tokenId: 't' };
  open(given);
  await pass(10);
  // Without a `payment`, `confirm` bypasses the checkout. It sets `isConfirmed` before calling the
  // service, so the second press finds the button off.
  button().click();
  button().click();
  await pass(600);
  expect(confirmSubscription.mock.calls).toEqual([[given]]);
});
