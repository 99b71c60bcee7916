/*
 * Runs the route guards in a real router with empty pages and checks on which address a user ends
 * up. The user's state comes from stored keys, which a test sets after `setUp` and before it
 * navigates. The services that would leave the app, finish a sign-in or show an alert are replaced
 * by mocks, whose calls show what a guard started besides the redirect.
 */
import { Location } from '@angular/common';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { type Route, Router, provideRouter } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { RouterTestingHarness } from '@angular/router/testing';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { Auth0SignInService } from '@core/session/auth0-sign-in.service';
import { expectHeReturn } from '@core/session/he-return';
import { HeUserAuthenticationService } from '@core/session/he-user-authentication.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { handOverAfterSignIn } from '@core/session/after-sign-in';
import { SessionEndService } from '@core/session/session-end.service';
import { MemoryStore, testSession } from '@core/session/testing/test-session';
import type { Settings } from '@core/settings';
import { heOtpPhone, idToken, isFromHeOTP, isHEFlow, leftForHeAt, secureLogin } from '@core/storage/stored-keys';
import { SignUpDocumentRoutes } from '../../identity/sign-up.routes';
import { LoggedInGuard } from './logged-in.guard';
import { LoginRouteGuard } from './login-route.guard';
import { PasswordPageGuard } from './password-page.guard';
import { ProfileAccessGuard } from './profile-access.guard';

@Component({ template: '' })
class Page {}

/**
 * All sign-in pages share one guard, so differences between them in the tests come from how the
 * guard treats their addresses.
 */
const signIn = (path: string): Route => ({ path, component: Page, canActivate: [LoginRouteGuard] });
/**
 * The page for identity documents takes its guards from the app's own sign-up routes, so that a
 * change there is tested here. The other routes name their guards themselves and must be kept in
 * step by hand.
 */
const routes = [
  { path: 'mis-servicios', component: Page, canActivate: [LoggedInGuard] },
  { path: 'perfil', component: Page, canActivate: [LoggedInGuard, ProfileAccessGuard] },
  { path: 'seguridad', component: Page },
  { path: 'seguridad/cambiar-contrasena', component: Page, canActivate: [PasswordPageGuard] },
  ...SignUpDocumentRoutes.map(({ canActivate }) => ({ path: 'asociar', component: Page, canActivate })),
  { path: 'movil/saldos/pago-he-login', component: Page, canActivate: [LoggedInGuard] },
  ...['ingresar', 'ingresar/correo', 'ingresar/correo/verificacion', 'registro', 'reiniciar-contrasena'].map(signIn),
];

/**
 * The mocks live outside the tests because `setUp` hands the same functions to each new injector.
 * Their calls would add up from test to test if they weren't reset before each one.
 */
const handleReturn = vi.fn();
const auth0Login = vi.fn();
const restrictModifyProfileFeature = vi.fn();

/**
 * Must run before a test sets stored keys, because it brings in a new, empty store. Auth0 is off
 * unless a test asks for it, and `settings` can override single values.
 */
function setUp(auth0Enabled: 'true' | 'false' = 'false', settings: Partial<Settings> = {}): Router {
  TestBed.configureTestingModule({
    providers: [
      testSession({ auth0Enabled, ...settings }, new MemoryStore()),
      provideRouter(routes),
      { provide: NavController, useValue: { setDirection: () => undefined } },
      { provide: HeUserAuthenticationService, useValue: { handleReturn } },
      { provide: Auth0SignInService, useValue: { auth0Login } },
      { provide: SessionEndService, useValue: { restrictModifyProfileFeature } },
    ],
  });
  return TestBed.inject(Router);
}

/** Opens an address as the browser would, and returns the address of the page that the guards let the user see. */
async function opened(address: string): Promise<string> {
  const router = TestBed.inject(Router);
  // Sets the address before the router navigates, as at a real page load, where the browser's
  // address is there first.
  TestBed.inject(Location).replaceState(address);
  await RouterTestingHarness.create(address);
  return router.url;
}

beforeEach(() => vi.resetAllMocks());

test.each([
  ['mis-servicios', 'signed out', '/ingresar'],
  ['mis-servicios', 'signed in', '/mis-servicios'],
  ['ingresar', 'signed out', '/ingresar'],
  ['ingresar/correo', 'signed in', '/mis-servicios'],
  ['ingresar/correo', 'setting a password', '/ingresar/correo'],
])('the address %s, opened when %s, ends on %s', async (path, user, end) => {
  setUp();
  if (user !== 'signed out') idToken.set('id');
  // This user has an ID token as well, so the flag alone makes the difference from "signed in":
  // they may stay on the sign-in page instead of being sent to their services.
  if (user === 'setting a password') isFromHeOTP.set('true');
  expect(await opened(`/${path}`)).toBe(end);
});

test.each([
  ['/movil/saldos/pago-he-login', '/movil/saldos/pago-he-login', 'true'],
  ['/registro', '/registro', 'true'],
  ['/mis-servicios', '/mis-servicios', undefined],
  ['/ingresar', '/mis-servicios', undefined],
])('a user who was asked for a password and opens %s ends on %s', async (address, end, flag) => {
  setUp();
  idToken.set('id');
  isFromHeOTP.set('true');
  heOtpPhone.set('88887777');
  expect(await opened(address)).toBe(end);
  // The two keys must be kept or removed together. If `flag` is undefined, `flag && '88887777'` is
  // undefined too, so the phone number is expected to be gone as well.
  expect([isFromHeOTP.get(), heOtpPhone.get()]).toEqual([flag, flag && '88887777']);
});

describe('a code of header enrichment in the address', () => {
  test('signs the user in and is removed from the address, but a second code is ignored', async () => {
    setUp();
    // Without this call, the guard would treat the code as one that nobody requested and ignore
    // it.
    expectHeReturn();
    expect(await opened('/ingresar?code=mine')).toBe('/ingresar');
    // Waits, because the code may be handled only after the navigation has ended.
    await vi.waitFor(() => expect(handleReturn).toHaveBeenCalledExactlyOnceWith('mine'));
    const router = TestBed.inject(Router);
    await router.navigateByUrl('/ingresar/correo?code=other');
    // The guard accepts only one code for each request of header enrichment, so it ignores the second one, which stays
    // in the address.
    expect([router.url, isHEFlow.get()]).toEqual(['/ingresar/correo?code=other', 'true']);
  });

  // Each case breaks one condition for accepting a code. Clearing the session storage imitates
  // another tab, since that storage belongs to a single tab while other stored keys remain. The
  // last case moves the time of departure back by 600,000 ms, which is ten minutes.
  test.each([
    ['nobody requested', () => undefined],
    ['another browser tab requested', () => (expectHeReturn(), sessionStorage.clear())],
    ['was requested ten minutes ago', () => (expectHeReturn(), leftForHeAt.set(String(Date.now() - 600_000)))],
  ])('signs nobody in when %s', async (_, prepare) => {
    setUp();
    prepare();
    await opened('/ingresar?code=foreign');
    expect(handleReturn).not.toHaveBeenCalled();
  });
});

describe('sign-in pages of countries with Auth0', () => {
  test.each([
    ['/ingresar', 0],
    ['/ingresar/correo', 1],
    ['/registro', 1],
    ['/ingresar/correo/verificacion', 0],
  ])('%s opens the page of Auth0 %i times, also from within the app', async (address, times) => {
    const router = setUp('true');
    await opened(address);
    expect(auth0Login).toHaveBeenCalledTimes(times);
    // Leaves the page first, because by default the router ignores a navigation to the address it
    // is already on, and the guard wouldn't run again. A page that opens Auth0 once per visit
    // therefore reaches two calls in total.
    await router.navigateByUrl('/seguridad');
    await router.navigateByUrl(address);
    expect(auth0Login).toHaveBeenCalledTimes(2 * times);
  });

  test('a user who signed in without a password creates one on the app’s own page', async () => {
    const router = setUp('true');
    idToken.set('id');
    isFromHeOTP.set('true');
    // Starts on a page without guards, so that the sign-up page is reached from within the app.
    await opened('/seguridad');
    await router.navigateByUrl('/registro');
    expect([router.url, auth0Login.mock.calls]).toEqual(['/registro', []]);
  });

  test('the page for a new password leads to the one that sends a mail', async () => {
    setUp('true');
    idToken.set('id');
    // The page at the end has a guard of its own, so this also shows that `LoginRouteGuard` lets a
    // signed-in user stay there.
    expect(await opened('/seguridad/cambiar-contrasena')).toBe('/reiniciar-contrasena');
  });
});

test.each([
  ['an alert tells them why', 'false', 1],
  ['no alert appears once they have signed out', undefined, 0],
] as const)('users without a password open the list of accounts instead of the profile, and %s', async (...row) => {
  const [, session, times] = row;
  // Only `setTimeout` is faked, so that the delay before the alert passes at once while dates and
  // other timers stay real.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  setUp();
  idToken.set('id');
  secureLogin.set('false');
  expect(await opened('/perfil')).toBe('/mis-servicios');
  // Changes the key between the redirect and the alert. With undefined, the user has signed out
  // during the delay, and the alert must not appear any more.
  secureLogin.set(session);
  await vi.advanceTimersByTimeAsync(5000);
  // The real timers must be back before the waiting below, because the pause of 50 ms would
  // otherwise never end.
  vi.useRealTimers();
  // Wait for the alert, because the guard first loads its script, which takes a while on a busy machine.
  if (times) await vi.waitFor(() => expect(restrictModifyProfileFeature).toHaveBeenCalled(), 4000);
  else await new Promise((done) => setTimeout(done, 50));
  expect(restrictModifyProfileFeature).toHaveBeenCalledTimes(times);
});

// In the title, `$3` counts from 0 and stands for the expected page. Only a sign-up together with
// a script address opens the document page, and each of the other cases lacks one of the two.
test.each([
  ['after a sign-up', true, 'https://norvo.test/documents.js', '/asociar'],
  ['at any other time', false, 'https://norvo.test/documents.js', '/mis-servicios'],
  ['in countries without the remote component for documents', true, '', '/mis-servicios'],
])(
  'opening the page for the identity document %s leads to $3',
  async (_, isSignUp, documentWebComponentScriptUrl, page) => {
    const router = setUp('false', { documentWebComponentScriptUrl });
    idToken.set('id');
    // Angular creates a service when it is first injected, so this line makes sure that it exists
    // before the navigation starts.
    TestBed.inject(NavigatorService);
    // The router passes `info` to this one navigation and doesn't store it in the history, so the
    // permission to open the page doesn't outlast it.
    await router.navigateByUrl('/asociar', { info: isSignUp ? handOverAfterSignIn('/asociar') : undefined });
    expect(router.url).toBe(page);
  },
);
