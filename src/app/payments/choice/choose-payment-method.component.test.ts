/*
 * Tests the page for choosing a payment method as a rendered component, with fakes for the back
 * end, the navigation and the card processor. `open` sets up the providers, starts a payment and
 * lets the page enter; `press` taps a button and waits; `opened` lists the pages that the
 * navigation was asked for. The start service is real, so `start` can also replace the payment
 * while the page is open. The mocks are shared and reset before each test, so an answer that the
 * page needs on entry must be set before `open`.
 */
import { CUSTOM_ELEMENTS_SCHEMA, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe, provideTranslateService } from '@ngx-translate/core';
import { EngagementService } from '@core/analytics/engagement.service';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { CardsApiService } from '@core/api/cards-api.service';
import { OffersApiService } from '@core/api/offers-api.service';
import { PaymentsApiService } from '@core/api/payments-api.service';
import { CardProcessorService } from '@core/browser/card-processor.service';
import { moneyOf } from '@core/format/money';
import type { PaymentMethodCode } from '@core/names/payments';
import {
  cardStepHandOver,
  otherNumberHandOver,
  progressHandOver,
  verificationHandOver,
} from '@core/payment-flow/hand-overs';
import { type OpenOrder, openOrderOf } from '@core/payment-flow/open-order';
import type { OrderedPayment, PackagePurchase, PaymentOf } from '@core/payment/payment';
import { combineWithOrder } from '@core/payment-flow/newest-payment';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { type ChoiceFlow, PaymentStartService } from '@core/payment-flow/payment-start.service';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { PurchaseOrdersService } from '@core/payment-flow/purchase-orders.service';
import type { OrderDetails } from '@core/records/orders';
import { DataService } from '@core/state/data.service';
import { MemoryStore } from '@core/session/testing/test-session';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { BackButtonService } from '@core/ui/back-button.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { NetworkInfo } from '@platform/device-info';
import { KeyValueStore } from '@platform/key-value-store';
import { AlertComponent } from '@shared/alert/alert.component';
import { CommonLabelValueComponent } from '@shared/label-value/common-label-value.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { EMPTY } from 'rxjs';
import { beforeEach, expect, test, vi } from 'vitest';
import { AppReviewService } from '../order/app-review.service';
import { BeforePayingService } from './before-paying.service';
import { ChoosePaymentMethodComponent } from './choose-payment-method.component';

/**
 * The customer's own line with the country code: 507 followed by the eight digits 60000101.
 */
const OWN = '50760000101';
/**
 * The id returns in the name that the default answer gives the package: offer A is shown as
 * "Paquete A". Tests use this to see which payment is on the page.
 */
const offer = (id: string): PackagePurchase => ({
  paymentFlowName: 'compras',
  selectedAccountNumber: OWN,
  packageInfo: { offerId: { value: id } },
});

/**
 * Details with a price of 9 and four methods. Only the card is marked as recurrent, so it alone
 * remains when the customer chooses automatic renewal. If `balanceIsEnough` is false, the balance
 * can't pay for the purchase and a tap on it shows "No te alcanza".
 */
const detailsOf = (name: string, balanceIsEnough = true): OrderDetails => ({
  data: {
    detail: { show: true, label: 'Detalle', formattedValue: name },
    msisdn: { show: true, label: 'Línea', formattedValue: '60000101' },
    amount: { show: true, label: 'Total', formattedValue: 'B/. 9.00', value: [{ amount: 9 }] },
  },
  config: {
    actions: {
      changeMsisdn: { show: true, label: 'Cambiar número' },
      purchaseFrecuency: {
        show: true,
        options: { once: { show: true, value: true, label: 'Una vez' }, recurrent: { show: true, label: 'Siempre' } },
      },
      paymentMethods: [
        {
          coreBalance: {
            paymentMethodName: 'coreBalance',
            label: 'Saldo',
            show: true,
            description: { validForPurchase: balanceIsEnough },
            confirmation: { message: { label: 'No te alcanza' } },
          },
          creditCard: { paymentMethodName: 'creditCard', label: 'Tarjeta', show: true, isRecurrent: true },
          bancard: { paymentMethodName: 'bancard', label: 'Procesadora', show: true },
          bancardAsync: { paymentMethodName: 'bancardAsync', label: 'Ventana', show: true },
        },
      ],
    },
  },
});

/** Creates a request that the test answers later. */
function asked<T>() {
  // The placeholders satisfy the compiler. The function passed to the promise runs at once, so
  // both are replaced before `asked` returns.
  let answer: (value: T) => void = () => undefined;
  let fail: (failure: unknown) => void = () => undefined;
  const promise = new Promise<T>((resolve, reject) => ([answer, fail] = [resolve, reject]));
  return { promise, answer, fail };
}

/**
 * Uses the real `openOrderOf`, so tests describe an order by its configuration, as the back end
 * sends it.
 */
const order = (config = {}): OpenOrder => openOrderOf({ config }, 'PA');
const getOrderDetails = vi.fn();
const handlePurchaseOrder = vi.fn();
/**
 * Used for both ways of creating an order, so the calls of `handlePurchaseOrder` count the orders
 * of all methods together. The real `combineWithOrder` merges the answer into the payment, and a
 * rejection reaches the page unchanged.
 */
const createOrder = async (payment: OrderedPayment, ...more: unknown[]) =>
  combineWithOrder(payment, await handlePurchaseOrder(payment, ...more), moneyOf.PA);
const forward = vi.fn();
const track = vi.fn();
const topUp = vi.fn();
const payAtProcessor = vi.fn();
const isHEOTPUserLoggedIn = vi.fn();
/**
 * Both are assigned in `open`; `press` and `message` can't be used before it.
 */
let fixture: ComponentFixture<ChoosePaymentMethodComponent>;
let page: HTMLElement;

beforeEach(() => {
  localStorage.clear();
  // Also removes answers that a test has set, so the default for the details has to be set again
  // after this line.
  vi.resetAllMocks();
  getOrderDetails.mockImplementation((payment: PackagePurchase) =>
    Promise.resolve(detailsOf(`Paquete ${payment.packageInfo.offerId?.value}`)),
  );
});

async function open(...[payment, flow = 'compras']: [payment?: PaymentOf<ChoiceFlow>, flow?: ChoiceFlow]) {
  // Only the child components whose content the tests read are real. The schema makes Angular
  // accept other tags with a hyphen as plain elements, so a test can still find
  // `kelda-one-click-card` without its component.
  TestBed.overrideComponent(ChoosePaymentMethodComponent, {
    set: {
      imports: [AlertComponent, CommonLabelValueComponent, PaymentStepComponent, TranslatePipe],
      schemas: [CUSTOM_ELEMENTS_SCHEMA],
    },
  });
  // The data service isn't replaced and holds real state. The fake loading service runs the work
  // directly, without an indicator.
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode: 'PA', isBrowserBuild: 'true' } },
      { provide: KeyValueStore, useValue: new MemoryStore() },
      { provide: NetworkInfo, useValue: { changes: EMPTY, isOnline: () => true } },
      { provide: ActivatedRoute, useValue: { snapshot: { data: { flow }, pathFromRoot: [] } } },
      { provide: LayoutService, useValue: { isDesktop: signal(false), isPlatformBrowser: () => true } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn(), callSegmentWithCommonProp: track } },
      { provide: SurveyService, useValue: {} },
      { provide: AppReviewService, useValue: {} },
      { provide: TokensService, useValue: { isHEOTPUserLoggedIn } },
      { provide: EngagementService, useValue: { callAppboyEvent: vi.fn() } },
      { provide: OffersApiService, useValue: { getRecommendedOffer: async () => undefined } },
      { provide: PaymentsApiService, useValue: { getOrderDetails } },
      { provide: PurchaseOrdersService, useValue: { handlePurchaseOrder: createOrder, createCardOrder: createOrder } },
      {
        provide: BackButtonService,
        useValue: { preventBackNavigationAndroid: vi.fn(), unsubscribeAndroidBackPrevent: vi.fn() },
      },
      { provide: CardProcessorService, useValue: { pay: payAtProcessor } },
      { provide: CardsApiService, useValue: { getPublicKey: () => Promise.reject(new Error('offline')) } },
      {
        provide: LoadingService,
        useValue: { during: (_: string, work: () => unknown) => work(), isLoading: () => false },
      },
      { provide: PaymentOutcomeService, useValue: { warningsFor: () => [] } },
      { provide: BeforePayingService, useValue: { topUp } },
      { provide: NavigatorService, useValue: { forward } },
      {
        provide: PaymentRoutesService,
        useValue: {
          // Returns the bare name of the step, so tests can compare with "verification" or
          // "cardStep" instead of a full path.
          getPaymentRoute: (_: string, step: string) => step,
          getRoutesPathFromCompras: (word: string) => word,
          getStartRoute: () => 'start',
          isPaymentFromComprasTab: () => true,
        },
      },
    ],
  });
  // The selected account has the same number as the offers, so each test begins with a purchase
  // for the customer's own line.
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn: OWN, billingType: 'prepaid' });
  // The payment starts before the component is created, as it does when an earlier page leads
  // here.
  if (payment) await start(payment);
  fixture = TestBed.createComponent(ChoosePaymentMethodComponent);
  page = fixture.nativeElement;
  await settled();
  // No router outlet runs in the test, so the Ionic life cycle is imitated by hand: as an event on
  // the element and as a call of the page's method.
  fixture.nativeElement.dispatchEvent(new Event('ionViewWillEnter'));
  fixture.componentInstance.ionViewWillEnter();
  await settled();
}

/** Waits until all answers that have arrived are shown. */
async function settled() {
  // The timer fires after the promise callbacks that are already waiting, so answers given before
  // this call have reached the page. Only then is it useful to wait for Angular to finish
  // rendering.
  await new Promise((resolve) => setTimeout(resolve));
  await fixture.whenStable();
}

async function start(payment: PaymentOf<ChoiceFlow>, method?: PaymentMethodCode) {
  await TestBed.inject(PaymentStartService).start(payment, method);
  // Forgets the navigation that opened the page itself, so that `opened` lists only what the page
  // opened afterwards.
  forward.mockClear();
}

async function press(label: string) {
  // Takes the first button whose text contains the label. If there is none, nothing happens and no
  // error is thrown, so a test has to check the effect of the tap.
  [...page.querySelectorAll('button')].find((button) => button.textContent?.includes(label))?.click();
  await settled();
}

/**
 * Undefined if no alert is shown, which differs from an alert with an empty text.
 */
const message = () => page.querySelector('[role=alert]')?.textContent;
/** Returns the pages that were opened, with the data they received. */
const opened = () => forward.mock.calls.map(([path, handOver]) => [path, handOver.kind, handOver.value]);

test('another payment replaces everything on the open page, and a late answer for the first is ignored', async () => {
  const first = asked<OrderDetails>();
  getOrderDetails.mockReturnValueOnce(first.promise);
  await open(offer('A'));
  await start(offer('B'));
  await settled();
  // The details of A arrive when B is already shown, and must not replace it.
  first.answer(detailsOf('Paquete A'));
  await settled();
  expect(page.textContent).toContain('Paquete B');
  expect(page.textContent).not.toContain('Paquete A');

  // The tap shows that the payment handed on is B too, not just the text on the page.
  await press('Saldo');
  expect(opened()).toEqual([
    [
      'verification',
      verificationHandOver,
      expect.objectContaining({ payment: expect.objectContaining(offer('B')), method: 'coreBalance' }),
    ],
  ]);
});

test('creates one order for two taps on the card method, with the automatic renewal that was chosen', async () => {
  // The request stays open during both taps, so the second one comes while the first order is
  // still being created.
  const request = asked<OpenOrder>();
  handlePurchaseOrder.mockReturnValue(request.promise);
  await open(offer('A'));
  page.querySelector<HTMLInputElement>('input[value=recurrent]')?.click();
  await settled();
  // Of the four methods, only the recurrent one is left in the list.
  expect(page.querySelector('ul')?.textContent?.trim()).toBe('Tarjeta');

  await press('Tarjeta');
  await press('Tarjeta');
  request.answer(order({ params: { purchaseorderId: 'O-1' } }));
  await settled();
  expect(handlePurchaseOrder).toHaveBeenCalledTimes(1);
  expect(opened()).toEqual([
    [
      'cardStep',
      cardStepHandOver,
      expect.objectContaining({
        payment: expect.objectContaining({ ...offer('A'), renews: true }),
        methodLabel: 'Tarjeta',
      }),
    ],
  ]);
});

test('chooses the method of a deep link once, but not if a stored card can pay at one tap', async () => {
  handlePurchaseOrder.mockResolvedValue(order());
  await open(offer('A'));
  // The second argument is the method from the link. The order is created without a tap.
  await start(offer('B'), 'creditCard');
  await settled();
  expect(handlePurchaseOrder).toHaveBeenCalledTimes(1);
  // Leaving and entering again must not choose the method a second time, so the count stays at 1.
  fixture.nativeElement.dispatchEvent(new Event('ionViewWillLeave'));
  fixture.nativeElement.dispatchEvent(new Event('ionViewWillEnter'));
  fixture.componentInstance.ionViewWillEnter();
  await settled();
  expect(handlePurchaseOrder).toHaveBeenCalledTimes(1);

  const details = detailsOf('C');
  // With this configuration the page offers to pay with a stored card at one tap. The method of
  // the link is then not chosen, and the count is still 1 from the payment before.
  const oneClickPayment = { show: true, params: { purchaseorderId: 'O' }, paymentMethod: { creditCard: {} } };
  getOrderDetails.mockResolvedValue({ ...details, config: { ...details.config, oneClickPayment } });
  await start(offer('C'), 'creditCard');
  await settled();
  expect(page.querySelector('kelda-one-click-card')).not.toBeNull();
  expect(handlePurchaseOrder).toHaveBeenCalledTimes(1);
});

test('opens nothing for an order that arrives after the user has left', async () => {
  const request = asked<OpenOrder>();
  handlePurchaseOrder.mockReturnValue(request.promise);
  await open(offer('A'));
  await press('Tarjeta');
  // The page is left while the order is on its way, so the answer finds a page that the user no
  // longer sees.
  fixture.nativeElement.dispatchEvent(new Event('ionViewWillLeave'));
  request.answer(order());
  await settled();
  expect(forward).not.toHaveBeenCalled();
});

test('shows why an order was refused, and lets the user choose again', async () => {
  // The first order fails with a text from the back end, the second one succeeds.
  handlePurchaseOrder.mockRejectedValueOnce({ error: { message: 'Este paquete se agotó' } }).mockResolvedValue(order());
  await open(offer('A'));
  await press('Tarjeta');
  expect(message()).toBe('Este paquete se agotó');
  await press('Tarjeta');
  // The new attempt removes the old message.
  expect(message()).toBeUndefined();
  expect(forward).toHaveBeenCalledTimes(1);
});

test('opens a window for the same order with the next tap if the browser has blocked it', async () => {
  const forms = { newBancardForm: { processId: 'p', library: 'l' } };
  handlePurchaseOrder.mockResolvedValue(order({ forms, params: { purchaseorderId: '7' } }));
  forward.mockResolvedValue(true);
  await open(offer('A'));
  forward.mockResolvedValue(true);
  // `payAtProcessor` has no answer yet and returns undefined, which the page takes for a blocked
  // window. It stays open and offers a button for another try.
  await press('Ventana');
  expect(opened()).toEqual([]);

  // Now the call returns a promise, as for a window that did open. The progress page may follow
  // only after this promise has resolved.
  const left = asked<void>();
  payAtProcessor.mockReturnValue(left.promise);
  await press('CONTINUAR');
  expect(opened()).toEqual([]);
  left.answer();
  await settled();
  expect(opened()).toEqual([['progress', progressHandOver, expect.objectContaining({ purchaseOrderId: '7' })]]);
  // The second tap uses order 7 again; creating another one would leave the customer with two
  // orders for one purchase.
  expect(handlePurchaseOrder).toHaveBeenCalledOnce();
});

test('shows the amount of an order only for its own method, and drops it when another method is chosen', async () => {
  const forms = { newBancardForm: { processId: 'p', library: 'l' } };
  // The order costs 12, but the details said 9. The page has to announce the difference and show
  // the new sum.
  const dearer = openOrderOf({ data: { amount: { value: 12 } }, config: { forms } }, 'PA');
  handlePurchaseOrder.mockResolvedValueOnce({ ...dearer, id: '7' }).mockResolvedValue(order());
  await open(offer('A'));
  await press('Ventana');
  expect(message()).toContain('El monto cambió');
  expect(page.querySelector('.sum')?.textContent).toContain('12.00');
  await press('Tarjeta');
  // The 12 belonged to the order for the other method, so the next order starts again from the 9
  // of the details.
  expect(handlePurchaseOrder.mock.lastCall?.[0]).toMatchObject({ cost: { value: 9 } });
  expect(page.querySelector('.sum')?.textContent).toContain('9.00');
  // The changed amount stopped the payment before the processor's window was opened.
  expect(payAtProcessor).not.toHaveBeenCalled();
});

test('offers a top-up if the balance is too small, and asks for the balance again afterwards', async () => {
  // Only the first answer says that the balance is too small; the default answer says that it is
  // enough. The last tap can therefore succeed only if the page has asked again.
  getOrderDetails.mockResolvedValueOnce(detailsOf('Paquete A', false));
  await open(offer('A'));
  await press('Saldo');
  expect(message()).toBe('No te alcanza');
  expect(forward).not.toHaveBeenCalled();

  await press('RECARGAR');
  expect(topUp).toHaveBeenCalledTimes(1);
  // Leaving and entering stands for the way to the top-up page and back.
  fixture.nativeElement.dispatchEvent(new Event('ionViewWillLeave'));
  fixture.nativeElement.dispatchEvent(new Event('ionViewWillEnter'));
  fixture.componentInstance.ionViewWillEnter();
  await settled();
  await press('Saldo');
  expect(opened().map(([path]) => path)).toEqual(['verification']);
});

// `hasNone` is what the token service answers: true for a session without a password. In that case
// the message of the order is shown and no page opens.
test.each([
  ['asks the user to sign in first if the session has no password', true, 'Ingresa primero', []],
  ['opens the step for choosing a card if the session has a password', false, undefined, ['cardStep']],
])('a tap on the method of the card processor %s', async (_, hasNone, text, steps) => {
  isHEOTPUserLoggedIn.mockReturnValue(hasNone);
  const forms = { newBancardForm: { processId: 'P', library: 'L' } };
  handlePurchaseOrder.mockResolvedValue(order({ message: 'Ingresa primero', forms }));
  await open(offer('A'));
  await press('Procesadora');
  expect(message()).toBe(text);
  expect(opened().map(([path]) => path)).toEqual(steps);
  // The answer contained a form, but the order handed to the card step must not have it any more.
  // If no page was opened, the loop has nothing to check.
  for (const [, , handed] of opened()) expect(handed.order.newBancardForm).toBeUndefined();
});

test('buys for the line whose number the user has entered, whether another one or their own', async () => {
  await open(offer('A'));
  // Plays the part of the page for entering a number: it takes the latest hand-over and calls its
  // callback with the number and, if given, a notice.
  const change = async (...taken: [phoneNo: string, notice?: string]) => {
    await press('Cambiar número');
    const [, kind, request] = opened().at(-1) ?? [];
    expect(kind).toBe(otherNumberHandOver);
    request.onAccepted(...taken);
    await settled();
  };
  await change('60000301');
  expect(message()).toBeUndefined();
  expect(page.textContent).toContain('60000301');
  // The eight digits that were entered get the country code: 60000301 becomes 50760000301.
  expect(getOrderDetails.mock.lastCall?.[0]).toEqual({ ...offer('A'), thirdPartyNumber: '50760000301' });
  await press('Saldo');
  expect(opened().at(-1)?.[2].payment.thirdPartyNumber).toBe('50760000301');

  // Entering the customer's own number removes the other line from the payment instead of storing
  // it there. The notice appears as a message.
  await change('60000101', 'Listo');
  expect(message()).toBe('Listo');
  expect(getOrderDetails.mock.lastCall?.[0].thirdPartyNumber).toBeUndefined();
});

test.each<[string, () => unknown]>([
  ['a failure', () => Promise.reject(new Error('offline'))],
  ['an empty answer', () => Promise.resolve([])],
  [
    'an answer without methods',
    () => Promise.resolve({ ...detailsOf(''), config: { actions: { paymentMethods: '' } } }),
  ],
  ['an answer without a price', () => Promise.resolve({ ...detailsOf(''), data: null })],
])('lets the user request the details again after %s', async (_, answer) => {
  // Only the first request gets the bad answer, so the retry receives the default details with a
  // price of 9.
  getOrderDetails.mockImplementationOnce(answer);
  await open(offer('A'));
  // No translations are loaded, so the page shows the key itself.
  expect(message()).toBe('ERROR_MESSAGES.DEFAULT_ERROR_MSG');
  await press('OFFLINE_SCREEN.BUTTON');
  expect(message()).toBeUndefined();
  expect(page.textContent).toContain('B/. 9.00');
});

test('shows the part of a bill that the customer pays now, and rejects a bill without details', async () => {
  // The customer pays 5 of a bill of 20, so the sum on the page must be 5.
  const bill: PaymentOf<'factura'> = {
    paymentFlowName: 'factura',
    selectedAccountNumber: '1',
    enteredAmount: 5,
    isPartialPayment: true,
    segmentInvoiceAmount: 20,
    purchaseOrderDetail: {
      productType: { show: true, label: 'Tipo', formattedValue: 'Factura' },
      dueAmount: { show: true, label: 'A pagar', formattedValue: 'B/. 5.00' },
    },
    config: detailsOf('').config,
  };
  await open(bill, 'factura');
  // The sum has a no-break space after the currency, while the text of the row above has a plain
  // one. The row alone would therefore not pass this check.
  expect(page.textContent).toContain('B/.\u00a05.00');
  // A bill has to bring its details and its configuration along. Without either, the start itself
  // fails, before a page is opened.
  await expect(start({ ...bill, purchaseOrderDetail: undefined })).rejects.toThrow();
  await expect(start({ ...bill, config: {} })).rejects.toThrow();
  expect(forward).not.toHaveBeenCalled();
});

test('shows a message if an enrolment offers no card', async () => {
  // The configuration names no methods. The page still opens, but shows a message where the cards
  // would be.
  const enrollmentDetail = { config: {} };
  const enrollment = { paymentFlowName: 'autopayment', selectedAccountNumber: OWN, enteredAmount: 0 } as const;
  await open({ ...enrollment, enrollmentDetail }, 'autopayment');
  expect(message()).toContain('ERROR_MESSAGES.DEFAULT_ERROR_MSG');
});

// The first case has an empty offer, so the name and the price of 9 come from the details. In the
// second, the offer's own name and its price of 7 win over them.
test.each([
  [{}, ['Plan 10', 9]],
  [{ name: 'Mi plan', price: { value: 7 } }, ['Mi plan', 7]],
])('reports the name and price of a new plan from the order if the offer %o has none', async (known, reported) => {
  const details = detailsOf('Plan');
  getOrderDetails.mockResolvedValue({ ...details, data: { ...details.data, offerName: { value: 'Plan 10' } } });
  await open({ ...offer('P'), packageInfo: known, journey: 'Pre2Post' });
  // The product is the second argument of the tracking call, after the name of the event.
  const product = track.mock.calls.find(([event]) => event === 'Payment Info Loaded')?.[1];
  expect([product.product_name, product.product_price]).toEqual(reported);
});
