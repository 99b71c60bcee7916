/*
 * Drives the real AccountSubscriptionService against a fake back end, with mocks for dialogs,
 * navigation and the list of accounts. Each test starts a call on the service without awaiting it,
 * answers the PUT requests one after the other, and awaits the call only then, since it can't end
 * before its requests are answered. Results are read where the next page would find them: in the
 * hand-over to the progress page, in the data event for the list of accounts, and in local
 * storage.
 */
import { TestBed } from '@angular/core/testing';
import { testApi } from '@core/api/testing/test-api';
import { CardsApiService } from '@core/api/cards-api.service';
import { DataEventsService } from '@core/events/data-events.service';
import { progressHandOver } from '@core/payment-flow/hand-overs';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { AsyncOrderAnswer } from '@core/records/orders';
import { TabsService } from '@core/tabs/tabs.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { CodeQuestionService } from '@shared/verify-code/code-question.service';
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, test, vi } from 'vitest';
import type { TypedAccount } from './account-form';
import { AccountStepReportsService } from './account-step-reports.service';
import { AccountSubscriptionService } from './account-subscription.service';

const entered: TypedAccount = {
  documentType: 'CC',
  documentNumber: '123',
  email: 'a@b.co',
  nameSubscription: '',
  numberSubscription: '3001',
};
const actions = { submit: { show: true, label: 'Listo' } };
/**
 * Serves both as the hand-over that adding an account must produce and as the input of the later
 * confirmation, so the two steps are tested with the same data.
 */
const accepted = { method: 'Async_Nequi', actions, numberSubscription: '3001', tokenId: 't' } as const;
const forward = vi.fn();
const backTo = vi.fn();
const navigateBack = vi.fn();
const askText = vi.fn();
const getSubscriptions = vi.fn();
// Resetting also removes the mocks' return values. A test that needs a typed code or a list of
// accounts must set it itself.
beforeEach(() => {
  localStorage.clear();
  vi.resetAllMocks();
});

function setUp() {
  TestBed.configureTestingModule({
    providers: [
      { provide: AccountStepReportsService, useValue: { track: vi.fn() } },
      { provide: CardsApiService, useValue: { getSubscriptions } },
      { provide: CodeQuestionService, useValue: { askText } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: NavigatorService, useValue: { forward, backTo } },
      { provide: PageService, useValue: { navigateBack } },
      {
        provide: PaymentRoutesService,
        useValue: { getPaymentRoute: (flow: string, step: string) => `${flow}-${step}` },
      },
      { provide: TabsService, useValue: { getPathForComponentNamePage: () => '/list' } },
    ],
  });
  const { http } = testApi();
  // Answers the next PUT request and returns its body. It waits because a request may start only
  // after several promises have settled, and expectOne throws until then. Statuses such as 422 and
  // 500 reach the service as failed requests.
  const answer = async (told: AsyncOrderAnswer | { message: string }, status = 200) => {
    const call = await vi.waitFor(() => http.expectOne(({ method }) => method === 'PUT'));
    call.flush(told, { status, statusText: 'Answered' });
    return call.request.body;
  };
  return { service: TestBed.inject(AccountSubscriptionService), answer };
}

test('verifies a Nequi account by the code sent to its phone, and then opens the progress page', async () => {
  const { service, answer } = setUp();
  askText.mockResolvedValue({ text: '123456' });
  const added = service.add({ method: 'Async_Nequi', methodLabel: 'Nequi', nequiForm: {} }, entered);
  const sent = { paymentMethod: 'Async_Nequi', deviceId: expect.any(String), confirmSubscription: false };
  // An exact comparison, so it also proves that the first request carries no verification code
  // yet.
  expect(await answer({ config: {} })).toEqual({ ...sent, numberSubscription: '3001' });
  const proof = await answer({ data: { tokenId: { value: 't' } }, config: { pending: { actions } } });
  expect(proof).toEqual({ ...sent, numberSubscription: '3001', verificationCode: '123456' });
  await added;
  const handOver = progressHandOver.of(accepted);
  expect(forward).toHaveBeenCalledWith('factura-progress', handOver);
});

test('returns to the previous page if the user enters no code', async () => {
  const { service, answer } = setUp();
  const added = service.add({ method: 'Async_Nequi', methodLabel: 'Nequi', nequiForm: {} }, entered);
  // After the reset, askText gives undefined, which counts as a closed dialog. No second request
  // is answered here, because none may be sent.
  await answer({ config: {} });
  await added;
  expect([navigateBack.mock.calls.length, forward.mock.calls]).toEqual([1, []]);
});

test('neither asks for the code nor navigates after the user has left the page', async () => {
  const { service, answer } = setUp();
  const added = service.add({ method: 'Async_Nequi', methodLabel: 'Nequi', nequiForm: {} }, entered);
  // Must follow the call of add, which takes the signal for leaving the page at its start. The
  // event then aborts that signal while the first request is still open.
  TestBed.inject(DataEventsService).setDataEvent('close_popup', true);
  await answer({ config: {} });
  await added;
  expect([askText, navigateBack, forward].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 0]);
});

// The last column is the account in the list that is loaded after a lost answer. The service
// compares the last four digits: "**** 3001" matches the number 3001 and means success, while
// "**** 3002" doesn't and means failure. Without that column the list is undefined, so the outcome
// stays unknown and the marker "asyncWompi" is sent. Both refusals lack it too, yet expect an
// error, which shows that a refusal is final whatever the list says.
test.each<[string, object, number, [string, string], string?]>([
  ['a success', { config: { message: 'Agregada' } }, 200, ['Agregada', 'success']],
  ['a refusal', { message: 'No' }, 422, ['text of No', 'error']],
  ['a refusal inside a successful answer', { success: false, message: 'No' }, 200, ['text of No', 'error']],
  ['a lost answer, if the list of accounts fails, too', {}, 500, ['asyncWompi', 'success']],
  ['a lost answer, although the account was added', {}, 500, ['Tu cuenta ha sido agregada.', 'success'], '**** 3001'],
  ['a lost request', {}, 500, ['text of ERROR_MESSAGES.DEFAULT_ERROR_MSG', 'error'], '**** 3002'],
])('the list of accounts shows the outcome after %s', async (_, told, status, result, listed?: string) => {
  const { service, answer } = setUp();
  const subscriptionAccounts = [{ maskedAccountId: { formattedValue: listed } }];
  getSubscriptions.mockResolvedValue(listed && { data: { subscriptionAccounts } });
  const confirmed = service.confirm(accepted);
  await answer(told, status);
  // The service doesn't wait for the navigation, but it sets the event and calls backTo before its
  // promise resolves.
  await confirmed;
  const heard = TestBed.inject(DataEventsService).getDataEvent('add_payment_subscription_card');
  expect(await firstValueFrom(heard)).toEqual(result);
  expect(backTo).toHaveBeenCalledWith('/list');
});

test('before the payment processor’s page opens, stores how many paying accounts the user has', async () => {
  const { service, answer } = setUp();
  const step = { method: 'Async_Wompi', methodLabel: 'Bancolombia', nequiForm: {}, wompiSubscriptionCount: 3 } as const;
  const added = service.add(step, entered);
  const sent = { confirmSubscription: true, documentType: 'CC', documentNumber: '123', email: 'a@b.co' };
  expect(
    await answer({ data: { redirectUrl: { value: 'https://w' } }, config: { pending: { actions } } }),
  ).toMatchObject(sent);
  await added;
  // The count must be stored before the user leaves for the other page, because the list later
  // compares it with the new count.
  expect(localStorage.getItem('previousSubscriptionWompiAccounts')).toBe('3');
  expect(forward).toHaveBeenCalledOnce();
});

test('after the payment processor’s page, tells the list of payment methods how many accounts there were', async () => {
  const { service } = setUp();
  await service.returnFromProcessor({ method: 'Async_Wompi', actions, accountsBefore: '3' });
  // Storage was emptied before the test, so the value can only come from the hand-over.
  expect(localStorage.getItem('previousSubscriptionWompiAccounts')).toBe('3');
  expect(backTo).toHaveBeenCalledWith('/list');
});
