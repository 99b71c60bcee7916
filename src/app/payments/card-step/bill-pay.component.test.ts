/*
 * Runs the card step in Angular's TestBed with its card list, card form, password form and alert,
 * while most of the services around it are replaced by plain objects and mocks. `open` builds an
 * order, creates the page and enters it; the tests then act through the DOM with `press` and
 * `type`, and `handed` reads from the `forward` mock what reached the check. The mocks, `fixture`
 * and `page` are shared by the whole module, so `open` has to run before any helper that touches
 * the page. Each helper that acts on the page waits for `settled`, because ordering, registering
 * and opening the check are asynchronous.
 */
import { CUSTOM_ELEMENTS_SCHEMA, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { TranslatePipe, provideTranslateService } from '@ngx-translate/core';
import { Subject, of } from 'rxjs';
import { TrackingService } from '@core/analytics/tracking.service';
import type { CountryCode } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import { cardStepHandOver, verificationHandOver } from '@core/payment-flow/hand-overs';
import { openOrderOf } from '@core/payment-flow/open-order';
import type { BillPayment, Payment } from '@core/payment/payment';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PurchaseOrdersService } from '@core/payment-flow/purchase-orders.service';
import type { StoredCard } from '@core/records/cards';
import type { PurchaseOrderConfig } from '@core/records/orders';
import { MemoryStore } from '@core/session/testing/test-session';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { currentUser } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { KeyValueStore } from '@platform/key-value-store';
import { AlertComponent } from '@shared/alert/alert.component';
import { beforeEach, expect, test, vi } from 'vitest';
import { AutoPaymentQuestionService } from '../auto-payment-question/auto-payment-question.service';
import { AddTokenizeBodyComponent } from '../new-card/add-tokenize-body.component';
import { CardTermsService } from '../new-card/card-terms.service';
import { BillPayComponent } from './bill-pay.component';
import { CardRegistrationService } from '../stored-methods/card-registration.service';
import { PendingOrdersService } from '../order/pending-orders.service';
import { StoredMethodsService } from '../password/stored-methods.service';
import { PasswordRegistrationHeComponent } from '../password/password-registration-he.component';
import { StoredCardsComponent } from './stored-cards.component';

/**
 * The flow name `factura` matters: together with a session that has a password it makes
 * `canEnroll` true, so this payment can lead to the question about automatic payment.
 */
const bill: BillPayment = {
  paymentFlowName: 'factura',
  selectedAccountNumber: '50760000101',
  enteredAmount: 20,
  isPartialPayment: false,
  segmentInvoiceAmount: 20,
  purchaseOrderDetail: {},
  config: {},
};
/**
 * Not a `factura`, so `canEnroll` is false and a press on the button goes to the check without a
 * question in between.
 */
const topUp: Payment = { paymentFlowName: 'recargas', selectedAccountNumber: '50760000101', enteredAmount: 5 };

/**
 * The id serves both as the token by which the component finds a card again after a reload and as
 * text in the list. With `wantsCode`, the card can't pay until a security code has been typed.
 */
const card = (id: string, wantsCode = false): StoredCard => ({
  tokenizedCardId: { value: id },
  maskedCreditCardNumber: { value: '411111******1111', formattedValue: `**** ${id}` },
  extraValidationRequired: { value: wantsCode },
});
const shown = { show: true, label: 'Pagar' };
const popupEnrollment = { show: true, title: '¿Siempre?', actions: { enableEnrollment: shown, cancel: shown } };
/**
 * The expiration date is hidden, so a test can submit this form after typing no more than the card
 * number.
 */
const newCardForm = { numberCard: shown, expirationDate: { show: false }, enrollMe: { show: true, label: 'Siempre' } };
const forms = { newCardForm };

/**
 * These mocks live outside `open` so that a test can set their results before the page opens or
 * change them while it is open.
 */
const forward = vi.fn();
const ask = vi.fn();
const isHEOTPUserLoggedIn = vi.fn();
const setFirstPassword = vi.fn();
const createCardOrder = vi.fn();
const register = vi.fn();
const showOutcomes = vi.fn();
const reloadCards = vi.fn();
let fixture: ComponentFixture<BillPayComponent>;
let page: HTMLElement;

// Resetting removes results as well as calls. A mock for which a test sets no result therefore
// returns undefined, which for `ask` means that the customer closed the question.
beforeEach(() => {
  localStorage.clear();
  vi.resetAllMocks();
});

interface Given {
  payment?: Payment;
  method?: PaymentMethodCode;
  config?: PurchaseOrderConfig;
  country?: CountryCode;
  hasPassword?: boolean;
}

/**
 * Creates the page and enters it as Ionic would. It returns the order, so that a test can derive a
 * later one from it, such as the same order with another list of cards.
 */
async function open({ payment = bill, method = 'creditCard', config, country = 'PA', hasPassword = true }: Given) {
  // Has to be set before the component is created, because `isPasswordlessSession` takes its first
  // value from this call while the fields are initialised.
  isHEOTPUserLoggedIn.mockReturnValue(!hasPassword);
  // The test's config is spread last and replaces whole entries: `forms: {}` takes the card form
  // away instead of being merged with the default one.
  const order = openOrderOf({ config: { actions: { submit: shown, cancel: shown }, forms, ...config } }, country);
  const given = { originalPayment: payment, payment, method, methodLabel: 'Tarjeta', order };
  // Answers only for the hand-over of this step; a request for any other kind gets undefined.
  const received = (kind: unknown) => (kind === cardStepHandOver ? given : undefined);
  // Replaces the complete list of imports. The schema lets Angular accept the elements of the
  // components left out, so `kelda-navigate-back` remains in the document as a plain element that
  // a test can look for.
  TestBed.overrideComponent(BillPayComponent, {
    set: {
      imports: [
        AddTokenizeBodyComponent,
        AlertComponent,
        PasswordRegistrationHeComponent,
        StoredCardsComponent,
        TranslatePipe,
      ],
      schemas: [CUSTOM_ELEMENTS_SCHEMA],
    },
  });
  // `during` runs the work at once and returns its promise, so failures still reach the component.
  // `PaymentStepsService` is not replaced: its own code runs between the component and `forward`.
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode: country } },
      { provide: KeyValueStore, useValue: new MemoryStore() },
      { provide: LayoutService, useValue: { isDesktop: signal(false) } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
      { provide: TokensService, useValue: { isHEOTPUserLoggedIn } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: NavigatorService, useValue: { received, forward } },
      { provide: PaymentRoutesService, useValue: { getPaymentRoute: (...words: string[]) => words.join('-') } },
      { provide: AutoPaymentQuestionService, useValue: { ask } },
      { provide: CardTermsService, useValue: {} },
      { provide: PendingOrdersService, useValue: { showOutcomes } },
      { provide: StoredMethodsService, useValue: { ownNumber: () => '60000101', setFirstPassword } },
      { provide: PurchaseOrdersService, useValue: { createCardOrder, reloadCards } },
      { provide: CardRegistrationService, useValue: { register } },
    ],
  });
  fixture = TestBed.createComponent(BillPayComponent);
  page = fixture.nativeElement;
  // No Ionic outlet calls the lifecycle hooks here, so the tests do. Without this call no card
  // would be chosen, because `chooseFirst` runs on entering.
  fixture.componentInstance.ionViewWillEnter();
  await settled();
  return order;
}

/**
 * The timer fires after the promise callbacks that are already queued, and after the short timer
 * with which `choose` moves the focus. Then `whenStable` waits for Angular to finish its own
 * pending work.
 */
async function settled() {
  await new Promise((resolve) => setTimeout(resolve));
  await fixture.whenStable();
}

const find = <T extends HTMLElement = HTMLButtonElement>(id: string) => page.querySelector<T>(`#${id}`);

/**
 * Clicks all ids in one go and waits only at the end, so a second click arrives before any promise
 * from the first has settled. An id that isn't on the page is skipped without an error.
 */
async function press(...ids: string[]) {
  for (const id of ids) find(id)?.click();
  await settled();
}

/**
 * Setting `value` from a script fires no event, so the `input` event is sent by hand to tell the
 * component. Unlike `press`, this throws if the element is missing.
 */
async function type(id: string, text: string) {
  const field = find<HTMLInputElement>(id);
  if (!field) throw new Error(`There is no ${id}`);
  field.value = text;
  field.dispatchEvent(new Event('input'));
  await settled();
}

/** Returns the data that the check received, with one entry for each time it was opened. */
const handed = () => forward.mock.calls.map(([, handOver]) => handOver.kind === verificationHandOver && handOver.value);

test('passes the security code of a card to the check, and clears it when the user leaves the page', async () => {
  // The ids count from 0, so `tokenCard1` is card b, the one that wants a code. Two digits are too
  // few for `canContinue`, which needs at least three characters.
  await open({ payment: topUp, config: { tokenizedCards: [card('a'), card('b', true)] } });
  await press('tokenCard1', 'continueToPayBill');
  await type('cvvCode', '12');
  await press('continueToPayBill');
  expect(handed()).toEqual([]);

  // The letter is dropped on the way: `123x` arrives at the check as `123`.
  await type('cvvCode', '123x');
  await press('continueToPayBill');
  expect(handed()).toEqual([
    expect.objectContaining({ by: 'card', payment: topUp, card: expect.objectContaining({ idcard: 'b', cvv: '123' }) }),
  ]);

  // The component survives leaving, so the code has to be cleared explicitly. Entering again
  // chooses card a, which is why b is pressed once more to bring the field back. If the field were
  // missing, its value would be undefined and not the empty string.
  fixture.componentInstance.ionViewDidLeave();
  await settled();
  fixture.componentInstance.ionViewWillEnter();
  await settled();
  await press('tokenCard1');
  expect(find<HTMLInputElement>('cvvCode')?.value).toBe('');
});

// The request is made in the constructor, and only for the flow `autoPacks`, so opening the page
// is enough to count it.
test.each([
  ['not for a top-up, because an earlier step has done so', topUp, 0],
  ['for a renewal, which begins here', { ...topUp, paymentFlowName: 'autoPacks', offerId: '1005' } as const, 1],
])('asks for the outcome of pending payments when the step opens: %s', async (_, payment, times) => {
  showOutcomes.mockClear();
  await open({ payment });
  expect(showOutcomes).toHaveBeenCalledTimes(times);
});

test('opens the check only once when the button is pressed twice', async () => {
  // A promise that never settles keeps the navigation under way. `openCheck` sets `isSubmitting`
  // before its first `await`, so the second click already finds it set and returns.
  forward.mockReturnValue(new Promise(() => undefined));
  await open({ payment: topUp, config: { tokenizedCards: [card('a')] } });
  await press('continueToPayBill', 'continueToPayBill');
  expect(handed()).toHaveLength(1);
});

// Both answers lead to the check: false is a refusal that is passed on as `enrollMe`, whereas
// undefined would stop the payment.
test.each([true, false])('asks about automatic payment of later bills, and passes %s to the check', async (answer) => {
  ask.mockResolvedValue(answer);
  await open({ config: { tokenizedCards: [card('a')], popupEnrollment } });
  await press('continueToPayBill');
  expect(handed()).toEqual([expect.objectContaining({ enrollMe: answer })]);
});

test('stays on the page if the customer closes the question about automatic payment', async () => {
  await open({ config: { tokenizedCards: [card('a')], popupEnrollment } });
  await press('continueToPayBill');
  expect(ask).toHaveBeenCalledOnce();
  expect(handed()).toEqual([]);
});

// Each row breaks one of the two conditions of `canEnroll`: the first is a bill in a session
// without a password, the second a top-up in a session with one.
test.each<[string, Given]>([
  ['a user without a password', { hasPassword: false }],
  ['a user who tops up', { payment: topUp }],
])('does not ask %s about automatic payment', async (_, given) => {
  await open({ ...given, config: { tokenizedCards: [card('a')], popupEnrollment } });
  await press('continueToPayBill');
  expect(ask).not.toHaveBeenCalled();
  expect(handed()).toHaveLength(1);
});

// With no stored cards, `chooseFirst` selects the new card. The ticked box arrives as `enrolls`,
// which makes `openCheck` skip the question. It does not ask for the card to be stored:
// `createPaymentToken` stays false.
test('shows a form if no card is stored, and does not ask about automatic payment if it is ticked', async () => {
  currentUser.set('own@kelda.test');
  // The country decides the email: the signed-in address is added only for a bill in a full
  // session, and only where the country's rules are not `unified`.
  await open({ country: 'CO', config: { popupEnrollment } });
  await type('cardNumber', '4111111111111111');
  await press('setForAutoPayment');
  page.querySelector('form')?.dispatchEvent(new Event('submit'));
  await settled();
  expect(ask).not.toHaveBeenCalled();
  const newCard = { numberCard: '4111111111111111', email: 'own@kelda.test', createPaymentToken: false };
  expect(handed()).toEqual([expect.objectContaining({ enrollMe: true, card: expect.objectContaining(newCard) })]);
});

test('saves the user’s new password before it stores a card, and creates a new order when they return', async () => {
  const order = await open({ payment: topUp, hasPassword: false });
  await type('cardNumber', '4111111111111111');
  await type('passwordHe', 'Nueva123!');
  const send = async () => {
    page.querySelector('form')?.dispatchEvent(new Event('submit'));
    await settled();
  };
  // A password that could not be saved ends `openCheck` before the check opens. Its `finally`
  // releases `isSubmitting`, so the same form can be sent again.
  setFirstPassword.mockResolvedValue(false);
  await send();
  expect(handed()).toEqual([]);
  setFirstPassword.mockResolvedValue(true);
  await send();
  expect(handed()).toEqual([expect.objectContaining({ card: expect.objectContaining({ createPaymentToken: true }) })]);

  // The session now has a password while the component still remembers one without, and this
  // difference makes `ionViewWillEnter` create a new order.
  isHEOTPUserLoggedIn.mockReturnValue(false);
  // The cost of 6 tells the new payment from the earlier one, and so proves that the page hands
  // over the payment that came with the new order.
  const dearer = { ...topUp, cost: { value: 6 } };
  createCardOrder.mockResolvedValue({
    originalPayment: topUp,
    payment: dearer,
    order: { ...order, cards: [card('a')] },
  });
  fixture.componentInstance.ionViewDidLeave();
  fixture.componentInstance.ionViewWillEnter();
  await settled();
  await press('continueToPayBill');
  // Index 1, because the first entry is the check that was opened with the new card before the
  // user left.
  expect(handed()[1]).toMatchObject({ card: { idcard: 'a' }, payment: { cost: { value: 6 } } });
});

test('offers to order again if the new order fails after the user has entered a password', async () => {
  const order = await open({ payment: topUp, hasPassword: false });
  isHEOTPUserLoggedIn.mockReturnValue(false);
  // Rejects once only. The page is then without an order, and shows the message from the failure
  // until the user orders again.
  createCardOrder.mockRejectedValueOnce({ error: { message: 'Falló' } });
  fixture.componentInstance.ionViewDidLeave();
  fixture.componentInstance.ionViewWillEnter();
  await settled();
  expect(page.querySelector('[role=alert]')?.textContent).toContain('Falló');

  createCardOrder.mockResolvedValueOnce({ asked: topUp, payment: topUp, order: { ...order, cards: [card('a')] } });
  await press('orderAgain');
  expect(page.querySelector('[role=alert]')?.textContent ?? '').not.toContain('Falló');
  await press('continueToPayBill');
  expect(handed()).toEqual([expect.objectContaining({ card: expect.objectContaining({ idcard: 'a' }) })]);
});

test('shows an error and a button to leave if the order has neither cards nor a form for one', async () => {
  // Without cards the new card is chosen, but there is no form for it, so `problem` is set. The
  // config has no message of its own and no translations are loaded, so the key of the default
  // text appears.
  await open({ config: { forms: {} } });
  expect(page.querySelector('[role=alert]')?.textContent).toContain('ERROR_MESSAGES.DEFAULT_ERROR_MSG');
  expect(page.querySelector('kelda-navigate-back')).not.toBeNull();
});

test('lists a card that was registered at the processor, but does not choose it', async () => {
  const config = { tokenizedCards: [card('a')], forms: [{ newBancardForm: { processId: 'p', library: 'l' } }] };
  const order = await open({ method: 'bancard', config });
  // `of` emits during the subscription, so the processor's answer arrives within the click itself.
  register.mockReturnValue(of({ isAdded: true, message: 'Lista' }));
  reloadCards.mockResolvedValue({ ...order, cards: [card('a'), card('b')] });
  await press('addNewCard');
  expect(page.querySelector('[role=alert]')?.textContent).toContain('Lista');
  // Starting a registration clears the choice, and the reloaded list restores only a card chosen
  // since. The order already had a card, so `chooseFirst` isn't called either, and the button does
  // nothing.
  await press('continueToPayBill');
  expect(handed()).toEqual([]);
  await press('tokenCard1', 'continueToPayBill');
  expect(handed()).toEqual([expect.objectContaining({ card: expect.objectContaining({ idcard: 'b' }) })]);
});

test('keeps the card that was chosen before the processor answered, as long as it is still listed', async () => {
  const config = { tokenizedCards: [card('a'), card('b', true)], forms: [{ newBancardForm: { processId: 'p' } }] };
  const order = await open({ method: 'bancard', config });
  // A `Subject` lets the test decide when the processor answers, so that it can choose a card in
  // between, and lets it answer more than once.
  const outcome = new Subject();
  register.mockReturnValue(outcome);
  await press('addNewCard', 'tokenCard1');
  await type('cvvCode', '123');
  // The new card comes first and moves b from index 1 to index 2. The choice follows the token and
  // not the position, and the typed code is kept.
  reloadCards.mockResolvedValueOnce({ ...order, cards: [card('new'), card('a'), card('b', true)] });
  outcome.next({ isAdded: true, message: 'Lista' });
  await settled();
  expect([find<HTMLInputElement>('tokenCard2')?.checked, find<HTMLInputElement>('cvvCode')?.value]).toEqual([
    true,
    '123',
  ]);

  // Now b is gone from the list. The choice becomes empty instead of falling back to card a, so
  // the button opens nothing.
  reloadCards.mockResolvedValueOnce({ ...order, cards: [card('a')] });
  outcome.next({ isAdded: true, message: 'Lista' });
  await settled();
  await press('continueToPayBill');
  expect(handed()).toEqual([]);
});

test('lists a registered card even if the page was left before the processor answered', async () => {
  const config = { tokenizedCards: [card('a')], forms: [{ newBancardForm: { processId: 'p' } }] };
  const order = await open({ method: 'bancard', config });
  const outcome = new Subject();
  register.mockReturnValue(outcome);
  await press('addNewCard');
  // The subscription ends when the component is destroyed, not when the user leaves, so the answer
  // below is still handled.
  fixture.componentInstance.ionViewDidLeave();
  reloadCards.mockResolvedValue({ ...order, cards: [card('a'), card('new')] });
  outcome.next({ isAdded: true, message: 'Lista' });
  fixture.componentInstance.ionViewWillEnter();
  await settled();
  expect(page.textContent).toContain('Lista');
  expect(find('tokenCard1')).not.toBeNull();
});
