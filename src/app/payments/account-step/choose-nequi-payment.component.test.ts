/*
 * Renders the real page component with its form fields, stored accounts and password form, and
 * replaces the services around it. The function open builds the hand-over from a back-end answer
 * and shows the page; the tests then type, press and submit through the DOM. What matters in most
 * tests is the account that reaches the mocked confirm, because that is what would be paid with.
 * The mocks are shared by all tests and lose their behaviour before each one, so open must run
 * first to set them up again.
 */
import { CUSTOM_ELEMENTS_SCHEMA, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { TranslatePipe, provideTranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import { DataEventsService } from '@core/events/data-events.service';
import { moneyOf } from '@core/format/money';
import { type AccountStep, accountStepHandOver } from '@core/payment-flow/hand-overs';
import { combineWithOrder } from '@core/payment-flow/newest-payment';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { AsyncOrderAnswer } from '@core/records/orders';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { AlertsService } from '@core/ui/alerts.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { FormFieldComponent } from '@shared/forms/form-field.component';
import { beforeEach, expect, test, vi } from 'vitest';
import { AccountPaymentService } from '../order/account-payment.service';
import { AsyncOrdersService } from '../order/async-orders.service';
import { CheckoutService } from '../order/checkout.service';
import { StoredMethodsService } from '../password/stored-methods.service';
import { MethodOptionComponent } from '../stored-methods/method-option.component';
import { PasswordRegistrationHeComponent } from '../password/password-registration-he.component';
import { AccountStepReportsService } from './account-step-reports.service';
import { AccountSubscriptionService } from './account-subscription.service';
import { ChooseNequiPaymentComponent } from './choose-nequi-payment.component';

const payment = { paymentFlowName: 'recargas', selectedAccountNumber: '573000000101', enteredAmount: 5000 } as const;
const needed = { show: true, validations: { required: true } };
/**
 * The two forms of the number differ on purpose: an order must be paid with the plain value 3001,
 * never with the masked text.
 */
const stored = { maskedAccountId: { value: '3001', formattedValue: '**** 3001' }, tokenId: { value: 'token' } };
const actions = { submit: { show: true, label: 'Continuar' }, login: { label: 'Usar guardada' } };
/**
 * The given config is spread last, so a test can replace the actions, too.
 */
const order = (config: AsyncOrderAnswer['config']): AsyncOrderAnswer => ({
  data: { purchaseOrderId: { value: 'PO-1' } },
  config: { actions, ...config },
});

const confirm = vi.fn();
const pay = vi.fn();
const create = vi.fn();
const setFirstPassword = vi.fn();
const isHEOTPUserLoggedIn = vi.fn();
let fixture: ComponentFixture<ChooseNequiPaymentComponent>;
let page: HTMLElement;
beforeEach(() => vi.resetAllMocks());

/**
 * Shows the page as if the user had arrived with this order. Without a password, the session
 * counts as passwordless, which hides stored accounts behind a login and allows the form for a new
 * password.
 */
async function open(method: AccountStep['method'], nequiForm: AsyncOrderAnswer, { hasPassword = true } = {}) {
  isHEOTPUserLoggedIn.mockReturnValue(!hasPassword);
  // The combined order supplies both the payment with the order's amount and the original payment,
  // from which a later order starts.
  const given: AccountStep = {
    ...combineWithOrder(payment, nequiForm, moneyOf.CO),
    method,
    methodLabel: 'Cuenta',
    nequiForm,
    option: { paymentMethodName: method },
  };
  const received = (kind: unknown) => (kind === accountStepHandOver ? given : undefined);
  // Replaces the real checkout, which also shows the overlay and the summary.
  pay.mockImplementation(async (_: unknown, work: () => Promise<unknown>) => {
    await work();
    return { isNextPageOpen: true };
  });
  // The component provides these two services itself, and its own providers would win over those
  // of the testing module, so they have to be replaced here. The schema lets the template keep the
  // tags of the components that are left out of the imports.
  TestBed.overrideComponent(ChooseNequiPaymentComponent, {
    set: {
      imports: [
        AlertComponent,
        FormFieldComponent,
        MethodOptionComponent,
        PasswordRegistrationHeComponent,
        TranslatePipe,
      ],
      providers: [
        { provide: AccountPaymentService, useValue: { confirm } },
        { provide: CheckoutService, useValue: { pay } },
      ],
      schemas: [CUSTOM_ELEMENTS_SCHEMA],
    },
  });
  // With an amount in the subject, the body for Bancolombia contains the amount and no offer.
  const subjectOf = () => ({ amount: payment.enteredAmount });
  // Hands only the payment on to the mock, so tests can check exactly which payment a new order
  // starts from.
  const createOrder = async (asked: typeof payment) => combineWithOrder(asked, await create(asked), moneyOf.CO);
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AccountStepReportsService, useValue: { track: vi.fn(), account: vi.fn() } },
      { provide: AccountSubscriptionService, useValue: {} },
      { provide: AsyncOrdersService, useValue: { create: createOrder, subjectOf } },
      { provide: AlertsService, useValue: {} },
      { provide: BrowserService, useValue: {} },
      { provide: StoredMethodsService, useValue: { ownNumber: () => '3000101', setFirstPassword } },
      { provide: LayoutService, useValue: { isDesktop: signal(false) } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: NavigatorService, useValue: { received } },
      { provide: PaymentRoutesService, useValue: {} },
      { provide: SETTINGS, useValue: { countryCode: 'CO' } },
      { provide: TokensService, useValue: { isHEOTPUserLoggedIn } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
    ],
  });
  fixture = TestBed.createComponent(ChooseNequiPaymentComponent);
  page = fixture.nativeElement;
  // Called by hand, because no Ionic outlet is there to announce that the page is entered.
  fixture.componentInstance.ionViewWillEnter();
  await settled();
}

async function settled() {
  // The timer lets promise chains that are already under way finish before the test waits for
  // Angular to render.
  await new Promise((resolve) => setTimeout(resolve));
  await fixture.whenStable();
}

async function type(id: string, text: string) {
  const field = page.querySelector<HTMLInputElement>(`#${id}`);
  // A missing field fails at once, whereas press does nothing if its element is missing.
  if (!field) throw new Error(`There is no ${id}`);
  field.value = text;
  field.dispatchEvent(new Event('input'));
  await settled();
}

async function press(id: string) {
  page.querySelector<HTMLElement>(`#${id}`)?.click();
  await settled();
}

/** Submits the form even if its button is disabled. */
async function submit() {
  // Going around the button puts the component's own check to the test, which must ignore an
  // incomplete form.
  page.querySelector('form')?.dispatchEvent(new Event('submit'));
  await settled();
}

test('preselects the first stored account, and pays with a new one once its form is complete', async () => {
  // The email is required but not shown, so the form must become valid with the phone number
  // alone.
  const newSubscription = { showForm: true, numberSubscription: needed, email: { ...needed, show: false } };
  await open('Async_Nequi', order({ accounts: { previousAccounts: [stored] }, forms: { newSubscription } }));
  await submit();
  const account = { orderId: 'PO-1', use: 'stored', numberSubscription: '3001', tokenId: 'token' };
  expect(confirm).toHaveBeenLastCalledWith(expect.objectContaining(account));

  await press('addNewNumber');
  await submit();
  // Still the one call from the stored account: the new form was empty, so the second submit had
  // no effect.
  expect(confirm).toHaveBeenCalledOnce();
  // The spaces around the number must not reach the order.
  await type('phoneNumber', ' 3002 ');
  await submit();
  const added = { orderId: 'PO-1', use: 'new', numberSubscription: '3002', tokenId: undefined };
  expect(confirm).toHaveBeenLastCalledWith(expect.objectContaining(added));
});

test.each([
  [true, { documentType: 'CC', documentNumber: '123', email: 'a@b.co', rememberSubscription: true }],
  [false, { documentType: 'CC', documentNumber: '123', email: 'a@b.co', rememberSubscription: false }],
])('sends the fields of Bancolombia’s own form, and whether to store the account', async (remembered, body) => {
  const asyncForm = {
    documentType: { ...needed, value: 'CC', options: [{ value: 'CC', label: 'Cédula' }] },
    documentNumber: needed,
    email: needed,
    rememberSubscription: { show: true, label: 'Recordar' },
  };
  // Required fields of a form that isn't shown must not block the payment.
  const newSubscription = { showForm: true, numberSubscription: needed };
  await open('Async_Bancolombia', order({ accounts: { previousAccounts: [] }, forms: { asyncForm, newSubscription } }));
  await type('documentNumber', '123');
  await type('email', 'a@b.co');
  // The checkbox starts ticked although the back end gives no default, because the user has no
  // stored accounts yet. Pressing it therefore turns storing off.
  if (!remembered) await press('rememberSubscription');
  await submit();
  const bancolombiaBody = { ...body, amount: 5000 };
  expect(confirm).toHaveBeenCalledWith(expect.objectContaining({ orderId: 'PO-1', bancolombiaBody }));
});

/**
 * Leaves a complete form that hasn't been submitted. The password field appears only because the
 * session has no password, a new account is being entered and the back end asks for the sign-up
 * form.
 */
async function enterAccountToKeep() {
  const forms = {
    newSubscription: { showForm: true, nameSubscription: needed, numberSubscription: needed },
    signUpForm: { showForm: true, password: { show: true, validations: { required: true } } },
  };
  await open('Async_Nequi', order({ forms }), { hasPassword: false });
  await type('name', 'Julia Vega');
  await type('phoneNumber', '3002');
  await type('passwordHe', 'Nueva123!');
}

test('does not pay if the user leaves the page while the app saves their new password', async () => {
  await enterAccountToKeep();
  setFirstPassword.mockImplementation(async () => {
    // Leaves the page while the password is being saved. The mock still reports success, so only
    // the check for leaving can stop the payment.
    TestBed.inject(DataEventsService).setDataEvent('close_popup', true);
    return true;
  });
  await submit();
  expect(setFirstPassword).toHaveBeenCalledOnce();
  expect(confirm).not.toHaveBeenCalled();
});

test('pays the order only after the new password has been accepted', async () => {
  await enterAccountToKeep();
  setFirstPassword.mockRejectedValueOnce(new Error('Refused'));
  await submit();
  expect(confirm).not.toHaveBeenCalled();
  // The failed attempt must release the form and keep what was typed, as the second submit follows
  // without typing anything again.
  setFirstPassword.mockResolvedValueOnce(true);
  await submit();
  expect(setFirstPassword).toHaveBeenLastCalledWith('Nueva123!', 'Julia Vega');
  expect(confirm).toHaveBeenCalledWith(expect.objectContaining({ orderId: 'PO-1', numberSubscription: '3002' }));
});

test('creates a new order after the user has entered their password, and shows the stored accounts', async () => {
  // The first order costs 5200 for an entered amount of 5000, so a new order that started from the
  // wrong payment would show.
  const first: object = { ...order({ forms: {} }), data: { amount: { value: 5200 } } };
  await open('Async_Nequi', first, { hasPassword: false });
  // The user now has a full session, but the page still remembers the passwordless one. Entering
  // the page again notices the difference and creates a new order.
  isHEOTPUserLoggedIn.mockReturnValue(false);
  create.mockResolvedValue({
    ...order({ accounts: { previousAccounts: [stored] } }),
    data: { purchaseOrderId: { value: 'PO-2' }, amount: { value: 5500 } },
  });
  fixture.componentInstance.ionViewWillEnter();
  await settled();
  expect(page.querySelector('#useSavedCard')).toBeNull();
  // The new order must start from the original payment, without the fee that the first order added.
  expect(create).toHaveBeenCalledWith(payment);
  await submit();
  // The stored account of the new order is preselected, so submitting pays PO-2 with its token.
  // The cost is the 5500 of the second order, and the former cost is the entered 5000, not the
  // 5200 of the first order.
  expect(confirm.mock.lastCall?.[0]).toMatchObject({
    orderId: 'PO-2',
    tokenId: 'token',
    payment: { cost: { value: 5500 }, formerCost: { value: 5000 } },
  });
});

test('shows why a payment was refused, and lets the user send it again', async () => {
  // For Yappy the form appears even though the back end doesn't set showForm; otherwise typing the
  // number would fail.
  const newSubscription = { numberSubscription: needed };
  await open('Async_Yappy', order({ forms: { newSubscription } }));
  // Applies to one call only. The next submit gets the successful checkout from open again.
  pay.mockResolvedValueOnce({ isNextPageOpen: false, refusal: { text: 'El número no tiene Yappy' } });
  await type('phoneNumber', '6000');
  await submit();
  expect(page.querySelector('[role=alert]')?.textContent).toContain('El número no tiene Yappy');
  await submit();
  expect(pay).toHaveBeenCalledTimes(2);
  // The old refusal must go when the form is sent again, and the second attempt brings no new one.
  expect(page.querySelector('[role=alert]')).toBeNull();
});
