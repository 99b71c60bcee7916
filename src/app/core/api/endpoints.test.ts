/*
 * Checks which requests the API services send and what they make of the answers, with Angular's
 * HTTP testing controller in place of a network. Each test calls `testApi` with the settings and
 * account it needs, and only then takes a service from `TestBed`. A service call returns a promise
 * that can't settle before its request is answered, so the tests start the call, catch the
 * request, flush an answer and await the promise last. Refusals that must happen before sending
 * are checked by the absence of a request.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { describe, expect, test, vi } from 'vitest';
import { DataEventsService } from '../events/data-events.service';
import type { CountryCode } from '../names/countries';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { PurchaseStateService } from '../state/purchase-state.service';
import { UserInfoService } from '../session/user-info.service';
import type { Settings } from '../settings';
import { userUUID } from '../storage/stored-keys';
import { CardsApiService } from './cards-api.service';
import { ConfigurationApiService } from './configuration-api.service';
import { ConsumptionApiService } from './consumption-api.service';
import { IdentityApiService } from './identity-api.service';
import { OffersApiService } from './offers-api.service';
import { OrganizationsApiService } from '../linked-accounts/organizations-api.service';
import { RecurringPaymentsApiService } from './recurring-payments-api.service';
import { RenewalsApiService } from './renewals-api.service';
import { homeAccount, mobileLine, temporaryAccount, testApi } from './testing/test-api';

/**
 * These are functions because `inject` creates the service from the current test's settings. A
 * constant would be created when the file loads, before `testApi` has run.
 */
const configuration = () => TestBed.inject(ConfigurationApiService);
const consumption = () => TestBed.inject(ConsumptionApiService);
const offers = () => TestBed.inject(OffersApiService);
const cards = () => TestBed.inject(CardsApiService);

const lines = { accountNumber: '50588001122', targetMsisdn: '50577001122' };

describe('requests', () => {
  // The rows are built while the file loads, so the fourth column wraps its call in a function
  // that runs only after the test's setup. The title uses just the first three columns.
  test.each<[CountryCode, UserAccount, string, () => unknown]>([
    [
      'NI',
      mobileLine,
      'GET https://unara/api/v2.0/mobile/subscribers/50588001122/templates?platform=web&billingType=prepaid&anonId=anon-1&_format=json',
      () => configuration().getAccountTemplatesDataFromApi(),
    ],
    [
      'CO',
      temporaryAccount,
      'GET https://legacy/api/v2.0/home/billingaccounts/900100/templates?platform=web&billingType=temp&anonId=anon-1&_format=json',
      () => configuration().getAccountTemplatesDataFromApi(),
    ],
    [
      'GT',
      mobileLine,
      'GET https://cms/api/tc_modal/modal/nojs/1/4?_format=json',
      () => configuration().getTermsConditions(),
    ],
    [
      'PA',
      mobileLine,
      'GET https://cms/api/tc_modal/modal/nojs/1/3?_format=json',
      () => configuration().getTermsConditions(),
    ],
    [
      'NI',
      mobileLine,
      'GET https://unara/api/v2.0/mobile/upselling/subscribers/50588001122/balances?coreBalancePayment=true&_format=json',
      () => consumption().getCoreBlanceForUnaraCountry(true),
    ],
    [
      'GT',
      homeAccount,
      'GET https://legacy/api/v2.0/home/services/subscribers/S-7/products?_format=json',
      () => consumption().getMyPlanDataForUnara(),
    ],
    [
      'NI',
      temporaryAccount,
      'GET https://unara/api/v2.0/home/services/billingaccounts/user-1/products?_format=json',
      () => consumption().getMyPlanDataForUnara(),
    ],
    [
      'CO',
      homeAccount,
      'GET https://legacy/api/v2.0/home/billing/billingaccounts/900100/balance?_format=json',
      () => consumption().getDebtConsultationInvoice('home', '900100'),
    ],
    [
      'NI',
      mobileLine,
      'GET https://unara/api/v2.0/mobile/upselling/subscribers/50588001122/availableoffers?_format=json&targetmsisdn=50577001122',
      () => offers().getAvaliableOffersList('50588001122', '50577001122'),
    ],
    [
      'GT',
      mobileLine,
      'POST https://legacy/api/v2.0/mobile/upselling/subscribers/50588001122/acquiredoffers?type=loan&targetMsisdn=50577001122&_format=json',
      () =>
        offers().packagePurchaseSaldoPayment(
          { packageId: 'P1', paymentAmount: 5, paymentMethodName: 'Loan_Packets' },
          { ...lines, isLoan: true },
        ),
    ],
    [
      'CO',
      mobileLine,
      'GET https://cms/nol/addons/50588001122/A%2F1?_format=json',
      () => offers().buyInternetPackages({ packageId: 'A/1', name: 'Extra' }),
    ],
    [
      'GT',
      mobileLine,
      'POST https://cms/api/account/paquenorvos/compra?_format=json',
      () => offers().buyInternetPackages({ packageId: 'A', name: 'Extra' }),
    ],
    [
      'CO',
      mobileLine,
      'DELETE https://legacy/api/v2.0/payment/mobile/invoices/uuid/user-1/cards/tok%3F1?_format=json',
      () => cards().deleteCardForUnaraCountry('tok?1', 'mobile'),
    ],
  ])('%s: %o sends %s', (countryCode, account, expected, call) => {
    const { http } = testApi({ countryCode }, account);
    // Must precede the call: the addresses for deleting a card and for the plan of a temporary
    // account contain `user-1`.
    userUUID.set('user-1');
    // The promise is left pending, because only the request matters here. As the next line looks
    // for the request at once, the service must send it without awaiting anything first.
    call();
    const { request } = http.expectOne(() => true);
    // Compares the whole text, so the order of the query parameters and the encoding count too.
    // The package id `A/1` must arrive as `A%2F1` and the token `tok?1` as `tok%3F1`, or they
    // would change the path or start the query.
    expect(`${request.method} ${request.urlWithParams}`).toBe(expected);
  });
});

describe('balances', () => {
  // Both countries get the same answer with two balances. NI must pick `coreBalancePayment` (8),
  // SV must pick `coreBalance` (10).
  test.each<[CountryCode, string]>([
    ['NI', 'C$ 8'],
    ['SV', 'C$ 10'],
  ])('in %s, shows %s as the balance that a payment may use', async (countryCode, shown) => {
    const { http } = testApi({ countryCode });
    const loaded = consumption().getCoreBlanceForUnaraCountry(true);
    const data = { coreBalance: { formattedValue: 'C$ 10' }, coreBalancePayment: { formattedValue: 'C$ 8' } };
    http.expectOne(() => true).flush({ data });
    await loaded;
    // Subscribes only after loading has ended, so the event has to replay its latest value to late
    // subscribers.
    expect(await firstValueFrom(TestBed.inject(DataEventsService).getDataEvent('coreBalanceData'))).toBe(shown);
  });

  test('ignores a balance that arrives after a switch to another line', async () => {
    const { http } = testApi();
    const loaded = consumption().getCoreBlanceForUnaraCountry();
    // The switch falls between request and answer, so the service must compare the line it asked
    // for with the one selected when the answer arrives.
    TestBed.inject(DataService).selectedAccount.set({ ...mobileLine, msisdn: '50577001122' });
    http.expectOne(() => true).flush({ data: { coreBalance: { formattedValue: 'C$ 10' } } });
    await loaded;
    // Null is what the event holds as long as no balance has been published.
    expect(await firstValueFrom(TestBed.inject(DataEventsService).getDataEvent('coreBalanceData'))).toBeNull();
  });

  test('requests no balance for a home account', async () => {
    const { http } = testApi({}, { ...homeAccount, businessUnit: 'convergent' });
    expect(await consumption().getCoreBlanceForUnaraCountry()).toBeUndefined();
    // `verify` fails if a request is still open, which shows that the call resolved without
    // sending one.
    http.verify();
  });
});

test('keeps the public key for all cards of the session, after a failed first request', async () => {
  const { http } = testApi();
  const key = cards().getPublicKey(2);
  http.expectOne(() => true).flush(null, { status: 500, statusText: 'Error' });
  // The first `expectOne` has already taken the failed request, so this one matches the second
  // attempt. It must be sent as soon as the failure arrives, since nothing is awaited in between.
  http.expectOne(() => true).flush({ body: { publicKey: 'MIIB' } });
  expect(await key).toBe('MIIB');
  expect(TestBed.inject(PurchaseStateService).publicKey()).toBe('MIIB');
});

test('rejects an answer without roles, so that a business doesn’t seem to have no accounts', async () => {
  // Has to come before the first injection, because `TestBed` accepts no overrides once its
  // injector exists.
  TestBed.overrideProvider(UserInfoService, { useValue: {} });
  const { http } = testApi();
  const roles = TestBed.inject(OrganizationsApiService).getRoles();
  // The HTTP request itself succeeds, so the rejection has to come from a check of the content.
  http.expectOne(() => true).flush({ data: {} });
  await expect(roles).rejects.toThrow('no roles');
});

test.each([
  ['card', () => cards().deleteCardForUnaraCountry('', 'home')],
  ['payment method for bills', () => cards().deleteSubscription('', 'home')],
  ['automatic payment', () => TestBed.inject(RecurringPaymentsApiService).removeEnrollment('')],
  ['package that renews itself', () => TestBed.inject(RenewalsApiService).removeRenewal('')],
  ['subscription', () => TestBed.inject(RenewalsApiService).unsubscribe({})],
])('refuses to remove a %s whose id is missing, as the request would mean all of them', async (_, remove) => {
  const { http } = testApi();
  // The refusal has the shape of an HTTP failure, so `failureText` finds its message in
  // `error.message` as it does for one from the back end.
  await expect(remove()).rejects.toMatchObject({ status: 400, error: { message: expect.any(String) } });
  http.verify();
});

describe('identity', () => {
  const identity = () => TestBed.inject(IdentityApiService);

  // The first row sends the code because it is a web build and SV's rule for `lineSignIn` is
  // `host`. PA fails the second condition and the last row the first, so both send the hash. The
  // last row also shows that `idp` depends on `heAuth0Enabled` alone.
  test.each<[Partial<Settings>, object]>([
    [{ countryCode: 'SV' }, { code: 'c', clientId: 'he-id', redirectURL: 'https://back' }],
    [{ countryCode: 'PA' }, { msisdnHash: 'h' }],
    [
      { countryCode: 'SV', isBrowserBuild: 'false', heAuth0Enabled: 'true' },
      { msisdnHash: 'h', idp: 'auth0' },
    ],
  ])('with the settings %o, a sign-in by header enrichment sends %o', (settings, body) => {
    const { http } = testApi({ heClientId: 'he-id', heRedirectUrl: 'https://back', ...settings });
    // Passes both code and hash, so that the body reveals which one the settings selected.
    void identity().generateHECredentials({ code: 'c', hash: 'h' });
    expect(http.expectOne('https://identity/auth/login/phone/he').request.body).toEqual(body);
  });

  test('requests the line’s hash through the device’s native client, and reports a failure', async () => {
    const { native, reports } = testApi({ isBrowserBuild: 'false', contentApiKey: 'key' });
    // The native client delivers the body as text, which `checkHeaderValidity` has to parse
    // itself.
    native.post.mockResolvedValueOnce({ status: 200, data: '{"hash":"h"}' });
    expect(await identity().checkHeaderValidity()).toEqual({ hash: 'h' });
    native.post.mockRejectedValueOnce({ status: 404, error: 'none', url: 'https://he/norvoid/pub/v2/he' });
    await expect(identity().checkHeaderValidity()).rejects.toMatchObject({ status: 404 });
    // The list has exactly one entry: the successful call before it reports nothing, and the
    // failed one is reported once before it is thrown again.
    expect(reports()).toEqual([expect.objectContaining({ error_event: 'validate_HE', error_id: 404 })]);
  });

  test('gives up a social sign-in that gets no answer within half a minute', async () => {
    // Must come before the call, because the timeout starts its timer when the request is sent.
    vi.useFakeTimers();
    const { http } = testApi();
    // The handler is attached right away, since the promise rejects while the clock is being
    // advanced and would otherwise count as an unhandled rejection.
    const failure = identity()
      .getSocialCredentials({})
      .catch(({ name }) => name);
    const request = http.expectOne('https://identity/auth/login/social');
    // 29 seconds stay below the limit of 30,000 ms in `getSocialCredentials`; the further second
    // below reaches it exactly.
    await vi.advanceTimersByTimeAsync(29_000);
    expect(request.cancelled).toBe(false);
    await vi.advanceTimersByTimeAsync(1_000);
    vi.useRealTimers();
    // The request itself must be cancelled too; a rejected promise alone would leave it running.
    expect(request.cancelled).toBe(true);
    expect(await failure).toBe('TimeoutError');
  });

  test.each([
    ['', { client_id: 'app' }],
    ['hush', { client_id: 'app', client_secret: 'hush' }],
  ])(
    'renews an Auth0 session with the secret "%s", and resolves with the failure when Auth0 refuses',
    async (secret, client) => {
      const { http } = testApi({ AUTH0_DOMAIN: 'tenant', AUTH0_CLIENT_ID: 'app', AUTH0_CLIENT_SECRET: secret });
      const answer = identity().refreshTokenForAuth0Device('old');
      const request = http.expectOne('https://tenant/oauth/token');
      // `toEqual` also fails on additional fields, so the first row proves that `client_secret` is
      // left out when the settings have none.
      expect(request.request.body).toEqual({ grant_type: 'refresh_token', refresh_token: 'old', ...client });
      request.flush({ error: 'invalid_grant' }, { status: 403, statusText: 'Forbidden' });
      // The `await` doesn't throw, because `refusal` turns an HTTP failure into a result. Callers
      // must therefore check the type of what they get.
      expect(await answer).toBeInstanceOf(HttpErrorResponse);
    },
  );
});
