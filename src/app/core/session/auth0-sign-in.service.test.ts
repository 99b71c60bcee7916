/*
 * Checks how an Auth0 sign-in on a device ends: with a stored session and the list of accounts,
 * with nothing, or with a failure on the sign-in page. The journal shows the effects in their
 * order. The last table checks how a connection type and an email become the recorded way of
 * signing in.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { beforeEach, describe, expect, test } from 'vitest';
import { Auth0Device } from '@platform/auth0-device';
import { EngagementService } from '../analytics/engagement.service';
import { DataEventsService } from '../events/data-events.service';
import { idToken } from '../storage/stored-keys';
import { Auth0SignInService } from './auth0-sign-in.service';
import { SignInWayService } from '../state/sign-in-way.service';
import { SignInRecordService } from './sign-in-record.service';
import { Journal, MemoryStore, testSession, tokenWith } from './testing/test-session';

let journal: Journal;

beforeEach(() => {
  journal = new Journal();
  // `isBrowserBuild` is 'false', so `auth0Login` asks `Auth0Device` instead of leaving for Auth0's
  // page. The service reads this setting when it is created.
  TestBed.configureTestingModule({
    providers: [
      testSession(
        { auth0Enabled: 'true', isBrowserBuild: 'false', PACKAGE_ID: 'App', AUTH0_DOMAIN: 'norvo.test' },
        new MemoryStore(),
        journal,
      ),
      { provide: EngagementService, useValue: { initializeAppboy: () => undefined } },
    ],
  });
});

describe('a sign-in on a device', () => {
  // Call this before anything else is injected, because `TestBed` accepts no override once it has
  // created its injector.
  const authorize = (answer: () => Promise<unknown>) =>
    TestBed.overrideProvider(Auth0Device, { useValue: { authorize: answer } }).inject(Auth0SignInService);
  const shownError = () => firstValueFrom(TestBed.inject(DataEventsService).getDataEvent('SHOW_AUTH0_LOGIN_ERROR'));

  test('stores the session and opens the list of accounts', async () => {
    const token = tokenWith({ ct: 'email', email: 'ana@norvo.com' });
    await authorize(async () => ({ accessToken: 'access', idToken: token })).auth0Login();
    expect(idToken.get()).toBe(token);
    expect(journal.entries).toEqual(['identify', 'open /mis-servicios']);
  });

  test('stores and shows nothing when the user closes Auth0’s page', async () => {
    // `auth0Login` compares the message exactly and returns before it opens a page or notes that
    // Auth0 must ask for the password.
    await authorize(() => Promise.reject(new Error('user canceled'))).auth0Login();
    expect([journal.entries, await shownError(), localStorage.length]).toEqual([[], null, 0]);
  });

  test('shows a failure on the sign-in page, also if the answer contains no session', async () => {
    // Without an ID token the session writer has to reject. If it only returned no claims,
    // `openSession` would end silently and no failure would be shown.
    await authorize(async () => ({ accessToken: 'access' })).auth0Login();
    expect(journal.entries).toEqual(['open /ingresar']);
    expect(await shownError()).toBeTruthy();
    expect(localStorage.getItem('AccessToken')).toBeNull();
  });
});

// For `username-password` the email decides the method: with one it is `email`, without one
// `phone`.
test.each([
  ['username-password', 'ana@norvo.com', 'EL', 'email', 'Auth0'],
  ['username-password', undefined, 'EL', 'phone', 'Auth0'],
  ['google-oauth2', 'ana@norvo.com', 'SL', 'social', 'google_Auth0'],
  ['sms', undefined, 'OTP', 'otp', 'Auth0'],
  ['magic-link-authentication', 'ana@norvo.com', 'SL', 'magic-link-authentication', 'Auth0'],
])(
  'the connection type %s of %s counts as the user type %s, method %s, provider %s',
  (connection, email, userType, method, provider) => {
    TestBed.inject(SignInRecordService).setLoggedInUserAuthInfo(connection, email);
    const way = TestBed.inject(SignInWayService);
    expect([localStorage.getItem('userType'), way.method(), way.provider()]).toEqual([userType, method, provider]);
  },
);
