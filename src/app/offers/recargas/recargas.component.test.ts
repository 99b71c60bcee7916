/*
 * Mounts the real widget on a simulated platform, with HTTP, navigation, payment and analytics
 * replaced by stubs, and drives it through its DOM. `open` prepares the state, creates the card
 * and returns helpers that click, type and answer requests. The tests then compare the number in
 * each request, the number on the card and the argument that reaches the payment stub. After
 * `open` and after each change of line, a request is pending, and `answer` must settle it before
 * amounts can be chosen.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { EngagementService } from '@core/analytics/engagement.service';
import { SegmentService } from '@core/analytics/segment.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { EventsService } from '@core/events/events.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import { DataService } from '@core/state/data.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { MemoryStore } from '@core/session/testing/test-session';
import { SETTINGS } from '@core/settings';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { KeyValueStore } from '@platform/key-value-store';
import { simulatedPlatform } from '@platform/simulated/simulated-platform';
import { RecargasComponent } from './recargas.component';

/**
 * Both fields hold the same number: requests and payments carry `msisdn` with the prefix 507,
 * while the card shows `displayId` without it.
 */
const own = { businessUnit: 'mobile', msisdn: '50761110001', displayId: '61110001', billingType: 'PRE' } as const;
/**
 * The only option costs 5, so its radio button is `#radioItemValue0`. Typed amounts may run from 1
 * to 50 with two decimals.
 */
const amounts = {
  config: {
    title: { show: true, value: 'Recargas' },
    form: {
      rechargeDetail: {
        msisdn: { show: true, label: 'Número' },
        rechargeAmounts: { show: true, label: 'Monto', options: [{ show: true, value: 5, formattedValue: '$5.00' }] },
        otherAmount: { label: 'Otro', validations: { required: true, min: '1', max: '50', decimals: '2' } },
      },
    },
    actions: { changeMsisdn: { show: true }, otherValue: { show: true }, continue: { show: true } },
  },
};

let store: MemoryStore;
// A new store for each test keeps a line that one test chose from being restored in the next.
beforeEach(() => (store = new MemoryStore()));

/**
 * `prepare` runs before the component is created, because `ReceivingLine` checks for a requested
 * own-line top-up in its constructor.
 */
async function open(prepare?: (purchase: PurchaseStateService) => void) {
  const start = vi.fn();
  const forward = vi.fn();
  const tracking = { callSegmentWithCommonProp: vi.fn(), getB2BSegmentProperties: vi.fn(), segmentTrack: vi.fn() };
  const routes = {
    getStartRoute: () => '/movil/Compras',
    getRoutesPathFromCompras: (word: string) => word,
    getPaymentRoute: (flow: string, step: string) => flow + step,
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      provideHttpClient(),
      provideHttpClientTesting(),
      ...simulatedPlatform(),
      {
        provide: SETTINGS,
        useValue: {
          countryCode: 'PA',
          enablePrepaidSetting: 'true',
          isBrowserBuild: 'true',
          unaraServerUrl: 'https://u',
        },
      },
      { provide: TrackingService, useValue: tracking },
      { provide: SegmentService, useValue: { setTracking: vi.fn() } },
      { provide: EngagementService, useValue: { callAppboyEvent: vi.fn() } },
      { provide: KeyValueStore, useValue: store },
      { provide: NavigatorService, useValue: { forward } },
      { provide: PaymentRoutesService, useValue: routes },
      { provide: PaymentStartService, useValue: { start } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
    ],
  });
  // Select the account before creating the component: `ReceivingLine` reads the payer once and
  // ignores later changes.
  TestBed.inject(DataService).selectedAccount.set(own);
  prepare?.(TestBed.inject(PurchaseStateService));
  const http = TestBed.inject(HttpTestingController);

  const fixture = TestBed.createComponent(RecargasComponent);
  const card: HTMLElement = fixture.nativeElement;
  const settle = async () => {
    // The timer lets promise callbacks that are already queued run first, such as those after the
    // stored line is read. Only then can the request for the amounts go out.
    await new Promise((done) => setTimeout(done));
    await fixture.whenStable();
  };
  const find = (selector: string) => {
    const element = card.querySelector<HTMLInputElement>(selector);
    if (!element) throw new Error(`No ${selector} in: ${card.textContent}`);
    return element;
  };
  await settle();
  return {
    forward,
    find,
    settle,
    shown: () => find('#labelPhoneNumber').textContent,
    /** Answers the request for the top-up amounts, and returns the line that the request was for. */
    async answer(status = 200) {
      // `expectOne` throws unless exactly one matching request is open, so each answer also proves
      // that the amounts weren't requested twice.
      const call = http.expectOne((asked) => asked.url.includes('/rechargeamounts?'));
      call.flush(amounts, { status, statusText: 'any' });
      await settle();
      return new URL(call.request.url).searchParams.get('targetMsisdn');
    },
    async pay() {
      // Clear earlier calls, so that an undefined result means that this submission started no
      // payment.
      start.mockClear();
      find('form').dispatchEvent(new Event('submit'));
      await settle();
      return start.mock.lastCall?.[0];
    },
    async change(phoneNo: string, formattedValue?: string) {
      find('#thirdPartyRecharge').click();
      await settle();
      // The navigator stub opens no page, so call the hand-over's callback here, as the page does
      // once it accepts a number.
      forward.mock.lastCall?.[1].value.onAccepted(phoneNo, formattedValue);
      await settle();
    },
  };
}

test("tops up the customer's own line with the chosen amount", async () => {
  const card = await open();
  expect(await card.answer()).toBe('50761110001');
  expect(card.shown()).toBe('61110001');
  // Nothing is chosen yet, so the amount is empty, which counts as 0 and blocks the payment.
  expect(await card.pay()).toBeUndefined();
  card.find('#radioItemValue0').click();
  expect(await card.pay()).toMatchObject({
    selectedAccountNumber: '50761110001',
    thirdPartyNumber: undefined,
    enteredAmount: '5',
  });
});

test('sends a typed amount as the field shows it, cut to two decimals', async () => {
  const card = await open();
  await card.answer();
  // The value 0 belongs to the radio button for a typed amount. The field is looked up only after
  // the card has rendered again.
  card.find('[value="0"]').click();
  await card.settle();
  const field = card.find('#amount');
  const type = (text: string) => {
    field.value = text;
    field.dispatchEvent(new Event('input'));
  };
  type('50.01');
  expect(await card.pay()).toBeUndefined();
  // The currency sign and the blank are dropped, and the third decimal is cut rather than rounded:
  // 10.505 gives 10.50, not 10.51.
  type('B/. 10.505');
  expect(field.value).toBe('10.50');
  expect((await card.pay()).enteredAmount).toBe('10.50');
});

test('shows another number, loads its amounts and tops it up', async () => {
  const card = await open();
  await card.answer();
  card.find('#radioItemValue0').click();
  await card.settle();
  const told: unknown[] = [];
  TestBed.inject(EventsService).subscribe('show_alert_component', (alert) => told.push(alert));

  // `choose` removes the blank and adds the country's prefix, so 6222 0002 is requested as
  // 50762220002.
  await card.change('6222 0002');
  expect(await card.answer()).toBe('50762220002');
  expect(card.shown()).toBe('62220002');
  // The new line cleared the amount that was chosen for the previous one, so submitting does
  // nothing until an amount is chosen again.
  expect(await card.pay()).toBeUndefined();
  expect(told).toEqual([]);

  card.find('#radioItemValue0').click();
  expect((await card.pay()).thirdPartyNumber).toBe('50762220002');

  // Entering the account's own number counts as choosing the own line, so the payment carries no
  // third-party number. The second argument is the message for the banner.
  await card.change('61110001', 'Listo');
  expect(await card.answer()).toBe('50761110001');
  card.find('#radioItemValue0').click();
  expect((await card.pay()).thirdPartyNumber).toBeUndefined();
  expect(told).toEqual([{ type: 'success', message: 'Listo' }]);
});

// In the first case the stored line belongs to the paying account and is restored. In the second
// it belongs to another account and is ignored.
test.each([
  ['50761110001', '50762220002'],
  ['50763330003', '50761110001'],
])('after another line was chosen for the account %s, the account 50761110001 tops up %s', async (account, line) => {
  // Fill the store before opening the card, because the stored line is read only once, when the
  // widget is created.
  store.records.set('phoneNoForRecharge', { account, number: '50762220002' });
  const card = await open();
  expect(await card.answer()).toBe(line);
  expect(card.shown()).toBe(line.slice(3));
});

test("returns to the customer's own line, and forgets the other line, after they cancel a payment", async () => {
  const card = await open();
  await card.answer();
  await card.change('62220002');
  await card.answer();
  // The reset changes the number back, which triggers a new request, and also removes the stored
  // line.
  TestBed.inject(EventsService).publish('reset_form');
  await card.settle();
  expect(await card.answer()).toBe('50761110001');
  expect(store.records.size).toBe(0);
});

test("offers no payment, but a change of number, if the amounts can't be loaded", async () => {
  const card = await open();
  await card.answer();
  await card.change('62220002');
  await card.answer(500);
  expect(card.find('#thirdPartyRecharge').textContent).toBeDefined();
  // `find` throws for a missing element, so this proves that the payment button is gone.
  expect(() => card.find('#moveTopayment')).toThrow();
});

test('tops up the other line while the purchases page buys for it', async () => {
  const card = await open();
  await card.answer();
  // Nothing has been chosen in the widget itself, so the page's line applies at once and its
  // amounts are requested.
  TestBed.inject(PurchaseStateService).setOtherLine('50762220002');
  await card.settle();
  expect(await card.answer()).toBe('50762220002');
  expect(card.shown()).toBe('62220002');
});

test("tops up the customer's own line if that was requested, even while the page buys for another", async () => {
  const card = await open((purchase) => {
    purchase.setOtherLine('50762220002');
    // The request for the own line is consumed when the widget is created and counts as a choice
    // in the widget, which outranks the page's line.
    purchase.requestOwnLineTopUp();
  });
  expect(await card.answer()).toBe('50761110001');
  expect(card.shown()).toBe('61110001');
});

test('passes the code of a printed card to the next step with its leading zeros', async () => {
  const card = await open();
  await card.answer();
  const code = card.find('#barcodeInput');
  code.value = '0012-3';
  code.dispatchEvent(new Event('input'));
  await card.settle();
  // The card has more than one form, so the selector names the one for printed cards.
  card.find('kelda-easy-recharge form').dispatchEvent(new Event('submit'));
  await card.settle();
  const [page, handOver] = card.forward.mock.lastCall ?? [];
  expect(page).toBe('recargasverification');
  // The code stays text: the hyphen is dropped, but 0012-3 must arrive as 00123, because a number
  // would lose the zeros.
  expect(handOver.value).toMatchObject({ by: 'scratchCard', barCodeInput: '00123' });
  expect(code.value).toBe('');
});
