/*
 * Renders the bill widget against a fake back end and checks when it starts a payment, and with
 * which amount. Payments begin with the widget's button or with a deep link sent through
 * DataEventsService. In both cases the widget first requests the order details, and only their
 * answer leads to `start`. Time is simulated, so the tests must advance it before delayed work
 * happens.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NEVER } from 'rxjs';
import { provideTranslateService } from '@ngx-translate/core';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TrackingService } from '@core/analytics/tracking.service';
import { type CardLink, DataEventsService } from '@core/events/data-events.service';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { SETTINGS } from '@core/settings';
import { LoadingService } from '@core/ui/loading.service';
import { BillFilesService } from '../bill-files.service';
import { BillingCardComponent } from './billing-card.component';

/**
 * Stands for the start of the payment flow, the last step that these tests observe. It is shared,
 * so its calls are cleared before each test.
 */
const start = vi.fn(async () => undefined);
/**
 * A test changes `url` to act as if the user had left the page. `events` never emits, so the
 * widget can learn of this only from `url`.
 */
const router = { url: '/movil/facturacion', events: NEVER };

/**
 * The limits of a partial payment are 2 and 30, so 12 and 12.50 are accepted and 31 is not. The
 * upper limit equals the amount due.
 */
const bill = {
  data: { dueAmount: { value: 30, formattedValue: 'B/. 30.00', show: true }, dueDate: { show: true, label: 'Vence' } },
  config: {
    actions: { payment: { show: true, label: 'Pagar' } },
    options: {
      payment: [
        { value: 'partial', show: true, label: 'Una parte', isEditable: true, minPayment: 2, maxPayment: 30 },
        { value: 'total', show: true, label: 'Todo' },
      ],
    },
  },
};
/**
 * The account selected in each test. Its `msisdn` is the account number expected in the payment.
 */
const line: UserAccount = { businessUnit: 'mobile', msisdn: '507655' };
/**
 * Builds a deep link that pays part of the bill by credit card. By default it is meant for the
 * selected line.
 */
const linkFor = (enteredAmount: string, account = line): CardLink => ({
  account,
  state: { amount: 'partial', enteredAmount, selectedPaymentMethodName: 'creditCard' },
});

/**
 * Creates the widget and lets it send its first request. The returned helpers settle the page
 * after each step, so a test can check the result at once.
 */
async function show() {
  const fixture = TestBed.createComponent(BillingCardComponent);
  const http = TestBed.inject(HttpTestingController);
  const card: HTMLElement = fixture.nativeElement;
  // Timers are fake, so waiting alone would never fire them. One millisecond runs the work that is
  // due, and `whenStable` then waits until Angular has finished updating the page.
  const settle = async () => {
    await vi.advanceTimersByTimeAsync(1);
    await fixture.whenStable();
  };
  // Finds a request by a piece of its address. It throws if none or more than one is open, so
  // answering also proves that there was exactly one.
  const request = (part: string) => http.expectOne(({ url }) => url.includes(part));
  await settle();
  return {
    card,
    http,
    settle,
    async answer(part: string, body: object, status = 200) {
      request(part).flush(body, { status, statusText: 'status' });
      await settle();
    },
    // An element that doesn't exist is skipped silently, so the test has to notice the missing
    // click by a later check.
    async choose(id: string) {
      card.querySelector<HTMLInputElement>(id)?.click();
      await settle();
    },
    async type(amount: string) {
      const field = card.querySelector<HTMLInputElement>('#partialAmount');
      if (!field) throw new Error('No field for the amount');
      field.value = amount;
      // Setting `value` from code fires no event, so the widget would not learn of the new amount
      // without this one.
      field.dispatchEvent(new Event('input'));
      await settle();
    },
  };
}

beforeEach(() => {
  // Must come before the widget is created, so that its timers use the simulated clock.
  vi.useFakeTimers();
  start.mockClear();
  router.url = '/movil/facturacion';
  // Keeps values that one test stores in the browser from influencing the next.
  localStorage.clear();
  const settings = { countryCode: 'PA', appVersion: '4.0.0', isBrowserBuild: 'true', unaraServerUrl: '' };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideTranslateService(),
      { provide: Router, useValue: router },
      { provide: SETTINGS, useValue: settings },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: BillFilesService, useValue: {} },
      { provide: PaymentStartService, useValue: { start } },
      {
        provide: TrackingService,
        useValue: { segmentTrack: vi.fn() },
      },
    ],
  });
  TestBed.inject(DataService).selectedAccount.set(line);
});
// Gives the real clock back even if a test fails.
afterEach(() => vi.useRealTimers());

test("the bill's button pays the part that is shown, and starts one payment for two presses", async () => {
  const { answer, card, choose, http, type } = await show();
  await answer('/balance', bill);
  await choose('#payPartial');
  // The comma is a decimal separator: "12,50" must reach the order details and the payment as
  // "12.50".
  await type('12,50');
  await choose('#payBill');
  await choose('#payBill');
  // Pressing the button must not load the bill again. The next step then fails if the second press
  // has sent another request for the order details.
  expect(http.match(({ url }) => url.includes('/balance'))).toHaveLength(0);
  await answer('orderdetails?dueamount=12.50&isPartialPayment=true', { data: { invoiceId: { value: 'F1' } } });
  // `segmentInvoiceAmount` is the whole bill of 30, not the part being paid. The second argument
  // is undefined, because no payment method was chosen in advance.
  expect(start).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      selectedAccountNumber: '507655',
      enteredAmount: '12.50',
      isPartialPayment: true,
      segmentInvoiceAmount: 30,
      purchaseOrderDetail: { invoiceId: { value: 'F1' } },
    }),
    undefined,
  );
  expect(card.querySelector<HTMLInputElement>('#partialAmount')?.value).toBe('');
});

test("the bill's button starts no payment if the user leaves the page before the order details arrive", async () => {
  const { answer, choose } = await show();
  await answer('/balance', bill);
  await choose('#payBill');
  // The user leaves while the request for the order details is still open. Its answer arrives as
  // usual but must have no effect.
  router.url = '/movil/consumos';
  await answer('orderdetails', {});
  expect(start).not.toHaveBeenCalled();
});

test('hides the pay button if the bill can not be loaded again', async () => {
  const { answer, card, settle } = await show();
  await answer('/balance', bill);
  // The deep link makes the widget load the bill again. When that fails, the bill from the first
  // answer must not remain payable.
  TestBed.inject(DataEventsService).setDataEvent('DEEPLINK_BILL_PAYMENT', linkFor('12'));
  await settle();
  await answer('/balance', {}, 500);
  expect(card.querySelector('#payBill')).toBeNull();
});

// The last row has the settings of a bill but no data, which is a failure too. The status is 200
// in each case, so the widget must judge by the content.
test.each([{}, { data: null, config: null }, { ...bill, data: null }])(
  'an answer without a bill (%j) counts as a failure, and the widget offers another try',
  async (empty) => {
    const { answer, card, choose } = await show();
    await answer('/balance', empty);
    // Presses the first button of the widget, which is the one for another try. It must send a new
    // request for the bill.
    await choose('button');
    await answer('/balance', bill);
    expect(card.querySelector('#billAmount')?.textContent).toBe('B/. 30.00');
  },
);

test('a deep link with an amount within the limits starts a payment, even if the widget is already open', async () => {
  const { answer, settle } = await show();
  await answer('/balance', bill);
  // Sent after the first bill has arrived, so the widget must react to links while it is open and
  // not only when it is created.
  TestBed.inject(DataEventsService).setDataEvent('DEEPLINK_BILL_PAYMENT', linkFor('12'));
  await settle();
  await answer('/balance', bill);
  // The order details are requested only some time after the bill is back. Two seconds of
  // simulated time cover that delay.
  await vi.advanceTimersByTimeAsync(2000);
  await answer('dueamount=12&isPartialPayment=true', {});
  // The link names a payment method, so `start` receives "creditCard" as its second argument.
  expect(start).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ enteredAmount: '12' }), 'creditCard');
});

test('a deep link with an amount beyond the limits shows them, and starts no payment', async () => {
  // Sent before the widget exists, so this also checks that a waiting link is picked up at the
  // start. The amount 31 is just above the limit of 30.
  TestBed.inject(DataEventsService).setDataEvent('DEEPLINK_BILL_PAYMENT', linkFor('31'));
  const { answer, card, http, settle } = await show();
  await answer('/balance', bill);
  await vi.advanceTimersByTimeAsync(2000);
  await settle();
  // Matches any request, so not even the order details may have been asked for.
  http.expectNone(() => true);
  expect(card.querySelector('#partialAmountError')?.textContent).toContain('30');
});

// In the second row the number equals that of the selected line, so comparing numbers isn't
// enough: the kind of account must match as well.
test.each<[string, UserAccount]>([
  ['another line', { businessUnit: 'mobile', msisdn: '507999' }],
  ['the home account of the same number', { businessUnit: 'home', billingAccountId: '507655' }],
])('the bill widget ignores a deep link for %s', async (_, account) => {
  const { answer, http } = await show();
  await answer('/balance', bill);
  TestBed.inject(DataEventsService).setDataEvent('DEEPLINK_BILL_PAYMENT', linkFor('12', account));
  await vi.advanceTimersByTimeAsync(3000);
  http.expectNone(() => true);
  // Selecting the link's account afterwards must not make this widget send a request either.
  TestBed.inject(DataService).selectedAccount.set(account);
  await vi.advanceTimersByTimeAsync(3000);
  http.expectNone(() => true);
});

// The amount due arrives as a list without formatted text, or as a single object with it. Both
// must be read as 30.
test.each([
  { value: [{ amount: 30, currencyId: 'PAB' }], show: true },
  { value: { amount: 30, currencyId: 'PAB' }, formattedValue: 'B/. 30.00', show: true },
])(
  'the bill widget shows, pays and reports the amount %j, even if the bill’s error field contains a success code',
  async (dueAmount) => {
    const { answer, choose } = await show();
    // The error field is filled although the bill is complete. The widget must go by the data, or
    // it would show a failure here.
    await answer('/balance', {
      ...bill,
      data: { ...bill.data, dueAmount },
      error: { code: '00', message: 'Aprobado' },
    });
    await choose('#payTotal');
    await choose('#payBill');
    await answer('orderdetails', { data: {} });
    expect(start).toHaveBeenCalledWith(expect.objectContaining({ segmentInvoiceAmount: 30 }), undefined);
    // The total is paid, so the amount of the bill and the amount of the payment are both 30, as
    // numbers and not as text.
    expect(TestBed.inject(TrackingService).segmentTrack).toHaveBeenCalledWith(
      'Invoice Payment Clicked',
      expect.objectContaining({ invoice_amount: 30, payment_amount: 30 }),
    );
  },
);
