/*
 * Checks the social sign-in from the press of a button to the messages and pages that the user
 * sees. The real service runs against a simulated device and stubs, and the list seen collects the
 * visible steps in order. Each test changes what the device, the provider's site or the back end
 * answers, and then compares the whole list, so an extra step fails a test just like a missing
 * one.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { IdentityApiService } from '@core/api/identity-api.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { EventsService } from '@core/events/events.service';
import { AuthUserService } from '@core/session/auth-user.service';
import { MemoryStore, testSession } from '@core/session/testing/test-session';
import { socialProvider, userType } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { NativeHttp } from '@platform/native-http';
import { SimulatedDevice } from '@platform/simulated/simulated-device';
import { provideTranslateService } from '@ngx-translate/core';
import { TimeoutError } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SocialSignInService } from './social-sign-in.service';

const account = { email: 'ana@kelda.test', token: 't' };
/**
 * The shape of a refusal by the back end. The tests use it both as the body of an HTTP error and
 * as a normal answer.
 */
const refused = (code: string) => ({ success: false, status: [{ code }] });

let device: SimulatedDevice;
let router: { url: string };
/** Records, in order, each message and page that the user sees, and each sign-out at a provider. */
let seen: string[];
/**
 * The stubs call answer and site only when a request is made, so a test can still replace them
 * after the module is configured.
 */
let answer: () => Promise<unknown>;
let site: () => Promise<unknown>;
const sent = vi.fn();

beforeEach(() => {
  device = window.keldaDevice = new SimulatedDevice();
  // By default the user chooses this account. A test assigns another value to let the user cancel,
  // the provider refuse or the address be missing.
  device.socialAccount = account;
  router = { url: '/ingresar' };
  seen = [];
  answer = async () => ({ success: true });
  site = async () => ({ status: 200 });
  sent.mockReset();
  // Keeps only the first argument. For a page that is the path, so these tests don't check the
  // data handed over to it.
  const note = (what: string) => async (text: string) => void seen.push(`${what} ${text}`);
  // Each test gets an empty store, so the user type is undefined until the service sets it. The
  // loading stub runs the work directly and never reports that it is loading, and the login stub
  // fails exactly when success is false.
  TestBed.configureTestingModule({
    providers: [
      testSession({ isBrowserBuild: 'false' }, new MemoryStore()),
      provideTranslateService(),
      { provide: Router, useValue: router },
      { provide: NativeHttp, useValue: { get: () => site() } },
      { provide: AlertsService, useValue: { presentSimpleAlert: note('alert') } },
      { provide: NavigatorService, useValue: { forward: note('open') } },
      {
        provide: LoadingService,
        useValue: { isLoading: () => false, during: (_: string, work: () => unknown) => work() },
      },
      { provide: KeldaApiService, useValue: { getSegmentObject: () => undefined } },
      { provide: IdentityApiService, useValue: { getSocialCredentials: (body: object) => (sent(body), answer()) } },
      {
        provide: AuthUserService,
        useValue: { handleLoginSuccess: async ({ success }: { success: boolean }) => (success ? undefined : 'failed') },
      },
    ],
  });
  const events = TestBed.inject(EventsService);
  // Reads the stored keys when the event arrives, which shows whether they were set before the
  // session at the provider ended.
  events.subscribe('social_logout', () => seen.push(`end ${userType.get()} ${socialProvider.get()}`));
  events.subscribe('social_login_failure', (message) => seen.push(message));
});
afterEach(() => {
  // One test uses fake timers. Without this line a later test would wait on a clock that stands
  // still.
  vi.useRealTimers();
  delete window.keldaDevice;
});

/**
 * The service is injected on the call and not here, because the module is configured only before
 * each test.
 */
const byGoogle = () => TestBed.inject(SocialSignInService).doGoogleAuthentication();
const byFacebook = () => TestBed.inject(SocialSignInService).doFaceBookAuthentication();

// The first two rows carry a known code and expect its own text, once from an HTTP error and once
// from a normal answer. The last two have no readable code, so the general text must appear.
test.each([
  [
    'refused',
    () => Promise.reject(new HttpErrorResponse({ status: 401, error: refused('SOCIAL_LOGIN:ERR3') })),
    /con Google\. Por favor, ingrese con correo/,
  ],
  ['refused with a success status', async () => refused('SOCIAL_LOGIN:ERR1'), /Ingrese de nuevo en Google/],
  [
    'broken',
    () => Promise.reject(new HttpErrorResponse({ status: 502, error: '<html>' })),
    /con Google en este momento\. Inténtelo/,
  ],
  ['missing', () => Promise.reject(new TimeoutError()), /con Google en este momento\. Inténtelo/],
])('an answer that is %s ends the session at Google and shows the reason', async (_, given, message) => {
  answer = given;
  await byGoogle();
  expect(seen).toEqual(['end SL google', expect.stringMatching(message)]);
});

test('a social sign-in shows no message if the session has ended', async () => {
  // No answer at all is different from a refusal: the service must neither end the session at the
  // provider nor report a failure.
  answer = async () => undefined;
  await byGoogle();
  expect(seen).toEqual([]);
});

// A cancelled Google sign-in leads to the sign-up page, while a cancelled one at Facebook does
// nothing. The keys are undefined where no account came back. In the last row an account did come
// back, only without an address, so they are already set.
test.each([
  ['Google, cancelled by the user', byGoogle, 'cancelled', ['end undefined undefined', 'open /registro']],
  ['Facebook, cancelled by the user', byFacebook, 'cancelled', []],
  ['Facebook, which refused', byFacebook, 'refused', ['end undefined undefined', expect.stringContaining('más tarde')]],
  ['Facebook without an e-mail address', byFacebook, { token: 't' }, ['end SL facebook', 'open /registro']],
] as const)('%s: sends no request to the back end', async (_, signIn, given, steps) => {
  device.socialAccount = given;
  await signIn();
  expect(seen).toEqual(steps);
  expect(sent).not.toHaveBeenCalled();
});

// An HTTP error such as 404 proves that the site can be reached. Status 0 and silence don't.
test.each([
  ['answers', async () => ({ status: 200 }), true],
  ['refuses', () => Promise.reject({ status: 404 }), true],
  ['can’t be reached', () => Promise.reject({ status: 0 }), false],
  ['never answers', () => new Promise<never>(() => undefined), false],
])('opens a provider’s sign-in only if its site answers: the site %s', async (_, reached, opens) => {
  vi.useFakeTimers();
  site = reached;
  // Not awaited yet: the site that never answers ends only through the time limit of 10,000 ms,
  // and the fake clock has to be moved forward first.
  const ended = byGoogle();
  await vi.advanceTimersByTimeAsync(10_000);
  await ended;
  expect(device.calls.map(({ call }) => call)).toEqual(opens ? ['signIn'] : []);
  expect(seen).toEqual(opens ? [] : ['alert SOCIAL_LOGIN.ERROR']);
});

test('ignores a late answer of the provider when the user has opened another page', async () => {
  const ended = byGoogle();
  // The service has noted /ingresar before its first wait, so this change falls between the press
  // and the provider's answer. No key may be set and no request sent.
  router.url = '/ingresar/correo';
  await ended;
  expect([seen, sent.mock.calls, userType.get()]).toEqual([[], [], undefined]);
});
