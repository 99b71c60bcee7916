import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { BiometricPrompt } from '@platform/biometric-prompt';
import { describe, expect, test } from 'vitest';
import { EngagementService } from '../analytics/engagement.service';
import type { Properties } from '../analytics/track-records';
import { TrackingService } from '../analytics/tracking.service';
import { IdentityApiService } from '../api/identity-api.service';
import { ZendeskService } from '../help/zendesk.service';
import { NetworkConsentService } from '../network/network-consent.service';
import type { IdentityResponse, SessionTokens } from '../records/identity';
import type { Settings } from '../settings';
import { idToken, refreshToken, rememberCheck, savedUsername } from '../storage/stored-keys';
import { PageService } from '../ui/page.service';
import { AuthUserService, type SignInEnd } from './auth-user.service';
import type { SignInFlow } from '../state/sign-in-flows';
import { OtpLockService } from './otp-lock.service';
import { Journal, MemoryStore, testSession, tokenWith } from './testing/test-session';

type Answer = IdentityResponse<SessionTokens>;

const tokens = { IdToken: tokenWith({ email: 'ana@kelda.test' }), AccessToken: 'access', RefreshToken: 'a.b.c.d.e' };
const success: Answer = { success: true, status: [], body: tokens };
const status = (code: string, success = false): Answer => ({ success, status: [{ code }], body: {} });
const refusal = (httpStatus: number, code?: string) =>
  new HttpErrorResponse({ status: httpStatus, error: code ? status(code) : null });

/** Creates a sign-in with a simulated back end, which gives the answer in `api.answer`. */
function setUp({ settings = {}, page = 'correo-contraseña' }: { settings?: Partial<Settings>; page?: string } = {}) {
  const journal = new Journal();
  const track = (event: string, fields: Properties) => {
    journal.entries.push(['track', event, fields['error_id']].filter(Boolean).join(' '));
  };
  const api: { answer: Answer | HttpErrorResponse | undefined } = { answer: success };
  TestBed.configureTestingModule({
    providers: [
      testSession(settings, new MemoryStore(), journal),
      { provide: TrackingService, useValue: { segmentTrack: track, setIdentifyObject: () => undefined } },
      { provide: EngagementService, useValue: { initializeAppboy: () => undefined } },
      { provide: ZendeskService, useValue: { callZendeskScript: () => undefined } },
      { provide: NetworkConsentService, useValue: {} },
      { provide: OtpLockService, useValue: { setIntervalForOTP: journal.note('lock') } },
      { provide: PageService, useValue: { getPageName: () => page } },
      {
        provide: IdentityApiService,
        useValue: {
          userLogin: async () => {
            if (api.answer instanceof HttpErrorResponse) throw api.answer;
            return api.answer;
          },
        },
      },
    ],
  });
  let end: SignInEnd;
  const signIn = async (username = 'ana@kelda.test', flow: SignInFlow = 'login') => {
    const credentials = { username, password: 'Kelda123!', country: 'ni' };
    end = await TestBed.inject(AuthUserService).doUserLogin(credentials, 'EL', flow);
    return journal.entries;
  };
  const hasFailed = () => end === 'failed';
  return { api, journal, signIn, hasFailed };
}

describe('an answer that requests another step opens its page', () => {
  const password = 'open /ingresar/correo/contraseña';
  const code = 'open /ingresar/correo/mfa-verificacion';

  test.each<[string, Answer | HttpErrorResponse, string, string[]]>([
    ['no password yet', status('LOGIN:ERR4', true), 'ana@kelda.test', ['track Missing Password Detected', password]],
    ['a code by e-mail', status('LOGIN:ERR5'), 'ana@kelda.test', ['track OTP Validation Requested', code]],
    ['a code by another channel', status('LOGIN:ERR7', true), '88887777', ['track OTP Validation Requested', code]],
    ['unverified e-mail', refusal(401, 'LOGIN:ERR1'), 'ana@kelda.test', ['open /ingresar/correo/verificacion']],
    [
      'unverified phone',
      refusal(401, 'LOGIN:ERR1'),
      '88887777',
      ['track Login ID Response', 'lock 88887777', 'open /ingresar/telefono/verificacion'],
    ],
  ])('%s', async (_, answer, user, steps) => {
    const { api, signIn, hasFailed } = setUp();
    api.answer = answer;
    expect(await signIn(user)).toEqual(steps);
    expect([hasFailed(), idToken.get()]).toEqual([false, undefined]);
  });
});

describe('a failed sign-in', () => {
  test.each<[string, Answer | HttpErrorResponse, string[]]>([
    ['a refusal with a success status', status('LOGIN:ERR2'), ['track Login Failed LOGIN:ERR2']],
    ['a wrong password', refusal(401, 'LOGIN:ERR2'), ['track Login Failed LOGIN:ERR2']],
    ['an error of the back end', refusal(500), ['track Login Failed']],
    ['a success without a session', { success: true, body: { RefreshToken: 'a.b.c.d.e' } }, ['track Login Failed']],
    ['a lost connection on the password page', refusal(0), []],
  ])('opens no page and stores no token after %s', async (_, answer, steps) => {
    const { api, signIn, hasFailed } = setUp();
    api.answer = answer;
    expect(await signIn()).toEqual(steps);
    expect([hasFailed(), idToken.get(), refreshToken.get()]).toEqual([true, undefined, undefined]);
  });

  test('opens the password page after a lost connection on another page', async () => {
    const { api, signIn } = setUp({ page: 'mfa-verificacion' });
    api.answer = refusal(0);
    expect(await signIn()).toEqual(['open /ingresar/correo-contraseña']);
  });

  test('a cancelled request does not count as a failure', async () => {
    const { api, signIn, hasFailed } = setUp();
    api.answer = undefined;
    expect([await signIn(), hasFailed()]).toEqual([[], false]);
  });
});

test.each<[SignInFlow, boolean, string]>([
  ['login', false, '/mis-servicios'],
  ['haspassword', true, '/mis-servicios'],
  ['signup', true, '/asociar'],
  ['verification', false, '/asociar'],
])('after the flow "%s" the session can be renewed: %s, and %s opens', async (flow, isRemembered, page) => {
  const { signIn } = setUp();
  rememberCheck.set('false');
  refreshToken.set("another user's");
  expect(await signIn(undefined, flow)).toEqual(['track Login Succeeded', `open ${page}`]);
  expect([idToken.get(), refreshToken.get() !== undefined]).toEqual([tokens.IdToken, isRemembered]);
});

test('stores the user name and the refresh token only if the user wants to be remembered', async () => {
  const { signIn } = setUp();
  rememberCheck.set('true');
  await signIn();
  expect([savedUsername.get(), refreshToken.get() !== undefined]).toEqual(['ana@kelda.test', true]);
  rememberCheck.set('false');
  await signIn('88887777');
  expect([savedUsername.get(), refreshToken.get()]).toEqual([undefined, undefined]);
});

test.each<[unknown, boolean]>([
  ['face', true],
  ['notSetUp', true],
  [undefined, false],
])('offers the biometrics "%s" (%s) only after a sign-in with a one-time code', async (kind, isOffered) => {
  const { journal } = setUp({ settings: { isBrowserBuild: 'false' } });
  TestBed.overrideProvider(BiometricPrompt, { useValue: { kind: async () => kind } });
  const service = TestBed.inject(AuthUserService);
  await service.handleLoginSuccess(success, 'EL', 'login');
  await service.handleLoginSuccess(success, 'EL', 'login', { answers: 'LOGIN:ERR6' });
  expect(journal.entries.filter((entry) => entry.startsWith('open'))).toEqual([
    'open /mis-servicios',
    isOffered ? 'open /biometrics-verification' : 'open /mis-servicios',
  ]);
});
