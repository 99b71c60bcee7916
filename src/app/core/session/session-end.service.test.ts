import { TestBed } from '@angular/core/testing';
import { MenuController } from '@ionic/angular/menu-controller';
import { TranslateService } from '@ngx-translate/core';
import { beforeEach, describe, expect, test } from 'vitest';
import { BrowserService } from '../browser/browser.service';
import { EventsService } from '../events/events.service';
import type { Settings } from '../settings';
import { AppStorageService } from '../storage/app-storage.service';
import * as storedKeys from '../storage/stored-keys';
import { AlertsService } from '../ui/alerts.service';
import { Auth0Client } from './auth0-client';
import { DataService } from '../state/data.service';
import { SessionEnd } from './session-end-rules';
import { SessionEndService } from './session-end.service';
import { SetPasswordService } from './set-password.service';
import { Journal, MemoryStore, testSession } from './testing/test-session';

let store: MemoryStore;
let journal: Journal;

/**
 * Reads `store` and `journal` when it is called, so both must have been created by then. The
 * settings given here choose the country type and the build, and the service reads the build once,
 * when it is created.
 */
function setUp(settings: Partial<Settings> = {}): SessionEndService {
  // `note` is used apart from its object, so it must not depend on `this`. The functions it makes
  // add their label and argument to the journal: `openUrl('address')` becomes "sheet address".
  const { note } = journal;
  TestBed.configureTestingModule({
    providers: [
      testSession(settings, store, journal),
      { provide: AlertsService, useValue: { showToast: note('toast') } },
      { provide: Auth0Client, useValue: { logout: note('Auth0 page') } },
      { provide: BrowserService, useValue: { getRedirectUrl: () => 'address', openUrl: note('sheet') } },
      { provide: MenuController, useValue: { enable: async () => undefined } },
      { provide: SetPasswordService, useValue: { navigateToSignUpForSetPassword: note('make a password') } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  return TestBed.inject(SessionEndService);
}

beforeEach(() => {
  // A new store for each test also discards a `clear` that a test has replaced.
  store = new MemoryStore();
  journal = new Journal();
});

test('a sign-out keeps only the values that belong to the device', async () => {
  const keys = Object.values(storedKeys).map(({ key }) => key);
  // Each value repeats its own key, so the result shows where a value came from:
  // `PREVIOUS_USER_UUID` ends up with "userUUID", because the id is read before the clearing and
  // written back under the other key.
  for (const key of [...keys, '@@auth0spajs@@::user', 'of a later version']) localStorage.setItem(key, `"${key}"`);
  store.records.set('user_accounts', '[]').set('of a later version', 1);

  await setUp().logout();

  expect({ ...localStorage }).toEqual({
    rememberEmail: '"rememberEmail"',
    rememberCheck: '"rememberCheck"',
    savedUsername: '"savedUsername"',
    isBiometricsEnabled: '"isBiometricsEnabled"',
    auth0AsksPassword: '"auth0AsksPassword"',
    biometricsOwner: '"biometricsOwner"',
    otherBiometricsOwners: '"otherBiometricsOwners"',
    deviceID: '"deviceID"',
    zendesk_help_object: '"zendesk_help_object"',
    locationPermissionCancelledTiming: '"locationPermissionCancelledTiming"',
    PREVIOUS_USER_UUID: '"userUUID"',
    untoldPayments: '"untoldPayments"',
  });
  expect(store.records.size).toBe(0);
});

test('a sign-out also removes data that is stored while it runs', async () => {
  const sessionEnd = setUp();
  const appStorage = TestBed.inject(AppStorageService);
  const data = TestBed.inject(DataService);
  data.accountList.set([{ msisdn: '88887777' }]);
  // The event is published between the two clearings of the storage, so only the second one can
  // remove this record.
  TestBed.inject(EventsService).subscribe('social_logout', () => void appStorage.setIntoStorage('user_accounts', '[]'));
  await sessionEnd.logout();
  expect([store.records.size, data.accountList()]).toEqual([0, undefined]);
});

test('analytics and listeners can read the user’s data during a sign-out, and a second one changes nothing', async () => {
  const sessionEnd = setUp();
  storedKeys.userType.set('SL');
  TestBed.inject(EventsService).subscribe('social_logout', () => {
    journal.entries.push(`social_logout of ${storedKeys.userType.get()}`);
  });
  // `logout` reaches `clearSession` without waiting for anything, so the first end is already
  // running when the second call starts. That call gets the same promise and its options are
  // ignored, hence one entry for each step.
  await Promise.all([sessionEnd.logout(), sessionEnd.clearSession({ sessionExpired: true })]);
  expect(journal.entries).toEqual([
    'track Logout Attempted',
    'track Logout Succeeded',
    'social_logout of SL',
    'forget identity',
    'open /ingresar',
  ]);
});

test('the session ends even if the database fails, and the next user can’t read its data', async () => {
  const { clear } = store;
  // Both clearings fail. The first failure is caught and reported as "Logout Failed", and
  // `Promise.allSettled` absorbs the second, so the sign-in page still opens.
  store.clear = () => Promise.reject(new Error('Disk full'));
  store.records.set('user_accounts', 'of the former user');
  storedKeys.idToken.set('id');
  await setUp().logout();
  expect(journal.entries).toEqual(expect.arrayContaining(['track Logout Failed', 'open /ingresar']));
  expect(storedKeys.idToken.get()).toBeUndefined();

  const records = TestBed.inject(AppStorageService);
  // The old record is still in the store here, but it must not be readable.
  expect(await records.getFromStorage('user_accounts')).toBeUndefined();
  store.clear = clear;
  // The writes start together once clearing works again. The old record has to go, and neither
  // write may delete the other's record.
  await Promise.all([records.setIntoStorage('uuid', 'u2'), records.setIntoStorage('user_email', 'u2@kelda.test')]);
  expect([...store.records.keys()]).toEqual(['uuid', 'user_email']);
  expect(await records.getFromStorage('uuid')).toBe('u2');
});

describe('the page after the end of a session, in countries without Auth0', () => {
  const expired: SessionEnd = { sessionExpired: true };
  // The columns are the case, the options, how the user had signed in, the page, and everything
  // that may be left in `localStorage`.
  test.each<[string, SessionEnd, storedKeys.UserType, string, Record<string, string>]>([
    ['a sign-out', {}, 'EL', '/ingresar/correo', {}],
    ['a sign-out from the menu', { toSignInMethods: true }, 'EL', '/ingresar', {}],
    ['the expiry of a session with a password', expired, 'EL', '/ingresar/correo', { currentLoggedInUser: '88887777' }],
    ['the expiry of a session with a one-time code', expired, 'OTP', '/ingresar/telefono', { userPhone: '88887777' }],
    ['the expiry of any other session', expired, 'SL', '/ingresar', {}],
    [
      'an expiry that is treated as a sign-out',
      { ...expired, skipUserTypeChoice: true },
      'OTP',
      '/ingresar/correo',
      {},
    ],
  ])('is $3 after %s', async (_, end, userType, path, filledIn) => {
    storedKeys.userType.set(userType);
    // No `signInName` is stored in these cases, so the name comes from this value without its
    // dialling code: 50588887777 becomes 88887777.
    storedKeys.currentUser.set('50588887777');
    storedKeys.userPhone.set('88887777');
    await setUp().clearSession(end);
    expect(journal.entries.at(-1)).toBe(`open ${path}`);
    expect({ ...localStorage }).toEqual(filledIn);
  });

  test('fills in the user name as it was typed', async () => {
    storedKeys.userType.set('EL');
    // The typed name takes precedence over `currentUser`, which holds an e-mail address here.
    storedKeys.signInName.set('88887777');
    storedKeys.currentUser.set('ana@norvo.com');
    await setUp().clearSession(expired);
    expect(storedKeys.currentLoggedInUser.get()).toBe('88887777');
  });

  test('opens no page if the caller does', async () => {
    await setUp().clearSession({ callerOpensNextPage: true });
    expect(journal.entries.at(-1)).toBe('forget identity');
  });
});

// `signsInAnew` is checked before the Auth0 branch, so the setting must make no difference.
test.each(['true', 'false'] as const)(
  'keeps a page open that signs the user in again, with Auth0: %s',
  async (auth0Enabled) => {
    storedKeys.idToken.set('id');
    storedKeys.isFromHeOTP.set('true');
    await setUp({ auth0Enabled }).clearSessionForSetPasswordFlow();
    expect([journal.entries.at(-1), { ...localStorage }]).toEqual(['forget identity', {}]);
  },
);

describe('the end of a session in countries with Auth0', () => {
  test.each([
    ['the web build opens Auth0’s page', 'true', {}, ['Auth0 page']],
    [
      'a magic-link session opens the sign-in page, because it has already ended at Auth0',
      'true',
      { connection_type: 'magic-link-authentication' },
      ['open /ingresar'],
    ],
    [
      'a session from before the move to Auth0 opens the sign-in page',
      'true',
      { cognitoUser: 'true' },
      ['open /ingresar'],
    ],
    ['a device build opens Auth0’s page in a sheet', 'false', {}, ['sheet address', 'open /ingresar']],
  ] as const)('%s', async (_, isBrowserBuild, stored, steps) => {
    Object.assign(localStorage, stored);
    // `callerOpensNextPage` is set on purpose: the Auth0 branch comes before that check, so a page
    // opens nevertheless.
    await setUp({ auth0Enabled: 'true', isBrowserBuild }).clearSession({ callerOpensNextPage: true });
    // Compares only the steps after the identity is forgotten, which are those that open pages.
    expect(journal.entries.slice(journal.entries.indexOf('forget identity') + 1)).toEqual(steps);
  });
});
