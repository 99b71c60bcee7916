/*
 * Drives the page for another line's number through its rendered form, with HTTP answered by
 * Angular's testing controller. `open` builds the page for one payment flow and answers its first
 * request, for the form description. A test then calls `send` and `answer` in the order in which
 * the page issues its requests. `AccountOffersService` and `PurchaseStateService` are not
 * replaced, so the tests also cover how the selected line changes and is restored.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, test, vi } from 'vitest';
import { TrackingService } from '@core/analytics/tracking.service';
import { type OtherNumberRequest, otherNumberHandOver } from '@core/payment-flow/hand-overs';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { NumberCheck, RecipientForm } from '@core/records/offers';
import { DataService } from '@core/state/data.service';
import { AccountOffersService } from '@core/offers/account-offers.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { MemoryStore } from '@core/session/testing/test-session';
import { SETTINGS } from '@core/settings';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { KeyValueStore } from '@platform/key-value-store';
import { simulatedPlatform } from '@platform/simulated/simulated-platform';
import { ThirdPartyRechargeComponent } from './third-party-recharge.component';

/**
 * Both limits are 8 and are given as texts. `6222` is therefore too short, while `62220002` fits.
 */
const form = {
  config: {
    forms: { addRecipient: { fields: { msisdn: { validations: { minlength: '8', maxlength: '8' } } } } },
    actions: { cancel: { show: true }, continue: { show: true } },
  },
};
/**
 * Without `formattedValue`, a refusal leads to the general text, and an acceptance carries no
 * notice.
 */
const answerOf = (value: boolean, formattedValue?: string): NumberCheck => ({
  data: { result: { value, formattedValue } },
});

/**
 * Resolves only after the form description has been answered, so a test can type at once.
 */
async function open(
  selectedPaymentFlowName: OtherNumberRequest['selectedPaymentFlowName'],
  recipients: RecipientForm = form,
) {
  // Collects both kinds of navigation in order: a path means going back to the asking page, and a
  // section name such as `firstTab` means going on to the purchases page.
  const went: string[] = [];
  const onAccepted = vi.fn();
  // In the `packetsTopups` flow the service opens the purchases page itself, so the request needs
  // neither a route nor a callback. In the other flows it calls `onAccepted` and then returns to
  // `previousRoute`.
  const request: OtherNumberRequest =
    selectedPaymentFlowName === 'packetsTopups'
      ? { selectedPaymentFlowName }
      : { selectedPaymentFlowName, previousRoute: '/movil/Compras', onAccepted };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      provideHttpClient(),
      provideHttpClientTesting(),
      ...simulatedPlatform(),
      { provide: SETTINGS, useValue: { countryCode: 'PA', isBrowserBuild: 'true', unaraServerUrl: 'https://u' } },
      { provide: KeyValueStore, useValue: new MemoryStore() },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: PaymentRoutesService, useValue: { navigateToComprar: (section: string) => went.push(section) } },
      {
        provide: NavigatorService,
        useValue: {
          // Hands out the request only for the kind that the page passes to `pageData`.
          received: (kind: unknown) => (kind === otherNumberHandOver ? request : undefined),
          backTo: (path: string) => went.push(path),
        },
      },
    ],
  });
  // The account must be selected before the component is created, because the page's constructor
  // starts a request immediately.
  TestBed.inject(DataService).selectedAccount.set({
    businessUnit: 'mobile',
    msisdn: '50761110001',
    billingType: 'PRE',
  });
  const fixture = TestBed.createComponent(ThirdPartyRechargeComponent);
  const page: HTMLElement = fixture.nativeElement;
  const http = TestBed.inject(HttpTestingController);
  // `expectOne` throws unless exactly one open request matches, so each call also proves that the
  // page has sent the request once. The timeout lets pending promise chains run before the view is
  // awaited. The query parameters are returned for further checks.
  const answer = async (path: string, body: object, status = 200) => {
    const call = http.expectOne(({ url }) => url.includes(path));
    call.flush(body, { status, statusText: 'any' });
    await new Promise((done) => setTimeout(done));
    await fixture.whenStable();
    return new URL(call.request.url).searchParams;
  };
  fixture.detectChanges();
  await answer('/recipients', recipients);
  return {
    went,
    onAccepted,
    answer,
    // Simulates leaving the page while the component still exists, so that `isInView` turns false
    // during a pending request.
    leave: () => fixture.nativeElement.dispatchEvent(new Event('ionViewWillLeave')),
    problem: () => page.querySelector('#msisdnDesc')?.textContent?.trim(),
    // Setting `value` from code doesn't notify Angular, so the `input` event is needed. The wait
    // lets the typed value settle before the form is submitted.
    async send(typed: string) {
      const field = page.querySelector('input') as HTMLInputElement;
      field.value = typed;
      field.dispatchEvent(new Event('input'));
      await fixture.whenStable();
      page.querySelector('form')?.dispatchEvent(new Event('submit'));
    },
  };
}

// The typed `+507 6222-0002` is checked as `50762220002`, but the callback receives `62220002`.
// The flow `recargas` is sent to the back end as the type `recharge`.
test('passes an accepted number to the page that asked for it, without the country prefix', async () => {
  const { answer, send, onAccepted, went } = await open('recargas');
  await send('+507 6222-0002');
  const asked = await answer('/status', answerOf(true, 'Listo'));
  expect([asked.get('type'), asked.get('targetmsisdn')]).toEqual(['recharge', '50762220002']);
  expect(went).toEqual(['/movil/Compras']);
  expect(onAccepted).toHaveBeenCalledExactlyOnceWith('62220002', 'Listo');
});

test('says how many digits an incomplete number needs', async () => {
  const { problem, send } = await open('recargas');
  await send('6222');
  expect(problem()).toBe('Ingresa los 8 dígitos del número.');
});

// The description of the field is absent at three depths: no `config`, a null `config`, and a null
// `msisdn`. The page must then work without length limits.
test.each<RecipientForm>([{}, { config: null }, { config: { forms: { addRecipient: { fields: { msisdn: null } } } } }])(
  'accepts a number even if the back end describes the form only as %o',
  async (recipients) => {
    const { answer, send, went } = await open('recargas', recipients);
    await send('62220002');
    await answer('/status', answerOf(true));
    expect(went).toEqual(['/movil/Compras']);
  },
);

// In the third row `value` is missing, so the text isn't taken as a reason for refusal. In the
// fourth, the failed request is caught in `submit`. Both lead to the general key, which appears as
// it is because no translations are loaded.
test.each([
  ['Esta línea no admite recargas.', answerOf(false, 'Esta línea no admite recargas.'), 200],
  ['THIRDPARTY.ERROR_NUMBER_CHANGE', answerOf(false), 200],
  ['THIRDPARTY.ERROR_NUMBER_CHANGE', { data: { result: { formattedValue: 'Comprarás para 62220002' } } }, 200],
  ['THIRDPARTY.ERROR_NUMBER_CHANGE', {}, 500],
])('keeps a rejected number in the field, with the text "%s"', async (text, body, status) => {
  const { answer, problem, send, went } = await open('recargas');
  await send('62220002');
  await answer('/status', body, status);
  expect(problem()).toBe(text);
  expect(went).toEqual([]);
});

// The offers are requested only after the number has been accepted, which is why the two answers
// come in this order.
test('opens the purchases page with the offers of the other line', async () => {
  const { answer, send, went } = await open('packetsTopups');
  await send('62220002');
  await answer('/status', answerOf(true, 'Comprarás para 62220002'));
  expect((await answer('/availableoffers', { data: {} })).get('targetmsisdn')).toBe('50762220002');
  expect(went).toEqual(['firstTab']);
  expect(TestBed.inject(AccountOffersService).consumeNotice()).toBe('Comprarás para 62220002');
});

// The user leaves between the two answers. The offers still load, but `submit` then finds the page
// out of view and calls `returnToOwnLine` before it can set a notice or navigate.
test("keeps the customer's own line selected if they leave before the offers of the other line arrive", async () => {
  const { answer, leave, send, went } = await open('packetsTopups');
  await send('62220002');
  await answer('/status', answerOf(true));
  leave();
  await answer('/availableoffers', { data: {} });
  expect(TestBed.inject(PurchaseStateService).thirdPartyPaymentNumber()).toBeUndefined();
  // Going back to the own line requests the offers again, now without `targetmsisdn`.
  expect((await answer('/availableoffers', { data: {} })).has('targetmsisdn')).toBe(false);
  expect(went).toEqual([]);
});

// `submit` returns the error text without calling `returnToOwnLine`, so the selection must already
// be restored when `selectOtherLine` fails.
test("returns to the customer's own line if the offers of the other line can't be loaded", async () => {
  const { answer, problem, send, went } = await open('packetsTopups');
  await send('62220002');
  await answer('/status', answerOf(true));
  await answer('/availableoffers', {}, 500);
  expect(problem()).toBe('ERROR_MESSAGES.AVAILABLE_OFFERS');
  expect(TestBed.inject(PurchaseStateService).thirdPartyPaymentNumber()).toBeUndefined();
  expect((await answer('/availableoffers', { data: {} })).has('targetmsisdn')).toBe(false);
  expect(went).toEqual([]);
});
