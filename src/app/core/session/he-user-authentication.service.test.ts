/*
 * Runs the sign-in by header enrichment with a mocked network check and token exchange. The
 * `Journal` collects opened pages, tracked events and alerts in their order, so its last entry
 * tells where the user ended up. Each test prepares the mocks, builds the service for a country
 * with `setUp` and then starts a sign-in.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import { EngagementService } from '../analytics/engagement.service';
import { IdentityApiService } from '../api/identity-api.service';
import { ZendeskService } from '../help/zendesk.service';
import type { Settings } from '../settings';
import { currentUser, idToken, isFromHeOTP, userPhone, userType, userUUID } from '../storage/stored-keys';
import { AlertsService } from '../ui/alerts.service';
import { LoadingService } from '../ui/loading.service';
import { HeUserAuthenticationService } from './he-user-authentication.service';
import { Journal, MemoryStore, testSession, tokenWith } from './testing/test-session';

/**
 * Where the service calls one of these mocks, it has to return a promise, because the service
 * attaches `catch` to the result.
 */
const checkHeaderValidity = vi.fn();
const generateHECredentials = vi.fn();
let journal: Journal;

/**
 * Simulates a device by default, because on the web some countries leave for the host's page
 * instead. `settings` can override this.
 */
function setUp(settings: Partial<Settings>): HeUserAuthenticationService {
  journal = new Journal();
  TestBed.configureTestingModule({
    providers: [
      testSession({ isBrowserBuild: 'false', ...settings }, new MemoryStore(), journal),
      { provide: AlertsService, useValue: { presentCustomAlert: journal.note('alert') } },
      { provide: EngagementService, useValue: { initializeAppboy: () => undefined } },
      { provide: IdentityApiService, useValue: { checkHeaderValidity, generateHECredentials } },
      { provide: LoadingService, useValue: { during: (_tag: string, work: () => unknown) => work() } },
      { provide: ZendeskService, useValue: { callZendeskScript: () => undefined } },
    ],
  });
  return TestBed.inject(HeUserAuthenticationService);
}

beforeEach(() => vi.resetAllMocks());

test('header enrichment signs in a line that the network recognises, and stores no user name', async () => {
  // With `custom:UUID` undefined, the stored user id has to come from `uuid`.
  const claims = { uuid: 'he-user', 'custom:UUID': undefined, phone: '57300', secLogin: false };
  checkHeaderValidity.mockResolvedValue({ hash: 'line' });
  generateHECredentials.mockResolvedValue({ body: { IdToken: tokenWith(claims) } });
  // A value left from an earlier attempt, which a successful sign-in has to remove.
  isFromHeOTP.set('true');
  await setUp({ countryCode: 'CO' }).goToPhoneLogin();
  expect(journal.entries.at(-1)).toBe('open /mis-servicios');
  expect([userUUID, userPhone, userType, currentUser, isFromHeOTP].map((stored) => stored.get())).toEqual([
    'he-user',
    '57300',
    'HE',
    undefined,
    undefined,
  ]);
});

const knownByEmail = { status: [{ code: 'HE-OTP-LOGIN:ERR1' }] };
/**
 * Returns a function, so that the promise is rejected only when the service calls the mock and can
 * catch it. `error` becomes the body of the response, where the service looks for the status code.
 */
const failure = (error: unknown) => () => Promise.reject(new HttpErrorResponse({ status: 400, error }));

// The rows follow the order of the steps. An empty check result has neither `hash` nor `code`, so
// the service gives up before the exchange, and the first two rows need no mock for it. An
// exchange without an `IdToken` counts as failed too.
test.each([
  ['the line is not recognised', async () => ({}), undefined, 'open /ingresar/telefono'],
  ['the check fails', failure(null), undefined, 'open /ingresar/telefono'],
  ['the exchange fails', async () => ({ hash: 'line' }), failure(null), 'open /ingresar/telefono'],
  ['the exchange brings no session', async () => ({ hash: 'line' }), async () => ({}), 'open /ingresar/telefono'],
  ['the owner has an e-mail address', async () => ({ hash: 'line' }), async () => knownByEmail, 'alert'],
  [
    'the owner has an e-mail address, and the answer is a refusal',
    async () => ({ hash: 'line' }),
    failure(knownByEmail),
    'alert',
  ],
])('opens the right sign-in when %s', async (_, check, exchange, end) => {
  checkHeaderValidity.mockImplementation(check);
  if (exchange) generateHECredentials.mockImplementation(exchange);
  await setUp({ countryCode: 'CO' }).goToPhoneLogin();
  expect([journal.entries.at(-1)?.trim(), idToken.get()]).toEqual([end, undefined]);
  // An owner known by e-mail is offered another sign-in, which isn't tracked as a failure. Each of
  // the other rows must track exactly one, even if the failure passes through several steps.
  expect(journal.entries.filter((entry) => entry === 'track Login Failed')).toHaveLength(end === 'alert' ? 0 : 1);
});

test.each([
  ['the user asks for it', 'goToPhoneLogin'],
  ['a deep link asks for it', 'signInByLink'],
] as const)('asks for a one-time code where the network can’t recognise the line: %s', async (_, start) => {
  await setUp({ countryCode: 'NI' })[start]();
  // Comparing the whole journal also proves that neither an attempt nor a failure of header
  // enrichment is tracked. The deep link ends the same way, because it falls back to
  // `goToPhoneLogin` here.
  expect(journal.entries).toEqual(['track Login Method Selected', 'open /ingresar/telefono']);
  expect(checkHeaderValidity).not.toHaveBeenCalled();
});
