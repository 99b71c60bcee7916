/*
 * Checks the requests that `ProfileChangesService` sends and how it decides whether a change was
 * made. `setUp` replaces the back end with a recorder and the user's data with a signal that a
 * reload can overwrite. The first test compares the recorded requests, and the second varies the
 * answer and the reloaded data.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { KeldaApiService } from '@core/api/kelda-api.service';
import type { ParsedUserDetail } from '@core/records/identity';
import { MemoryStore, testSession } from '@core/session/testing/test-session';
import { UserInfoService } from '@core/session/user-info.service';
import { userUUID } from '@core/storage/stored-keys';
import { expect, test, vi } from 'vitest';
import { ProfileChangesService } from './profile-changes.service';

const trace = { creationChannel: 'unara', creationChannelType: 'email' };
/**
 * The data has traps for the request bodies: `other` must not be copied into the trace, and the
 * null `dateOfBirth` must be left out of a rename.
 */
const known = {
  digitalIdentity: {
    appCountry: 'pa',
    trace: { ...trace, other: 1 },
    party: { gender: 'Female', dateOfBirth: null },
    contactMedium: { phoneList: [{ phone: '50761234567', verified: true }], emailList: '' },
  },
} as unknown as ParsedUserDetail;

/**
 * Provides a back end that gives `answer` to every request. `readAnew` is the user's data after the change, or
 * undefined if it can't be loaded.
 */
function setUp(answer = async (): Promise<unknown> => ({}), readAnew?: ParsedUserDetail) {
  const calls: [url: string, body: unknown][] = [];
  // Serves PATCH, POST and PUT alike, so `calls` shows the order, URL and body of the requests,
  // but not their method.
  const send = (url: string, body: unknown) => {
    calls.push([url, body]);
    return answer();
  };
  const userInfo = signal<ParsedUserDetail | undefined>(known);
  // Resolves to false if there is no new data, and leaves the old data in the signal. The service
  // must then not take that data as proof of a change.
  const fetchUserInfo = vi.fn(async () => {
    if (readAnew) userInfo.set(readAnew);
    return readAnew !== undefined;
  });
  // This ID becomes part of the URL that `checkCode` calls, `/users/u1/contact-mediums/phones`.
  userUUID.set('u1');
  TestBed.configureTestingModule({
    providers: [
      ...testSession({ countryCode: 'PA' }, new MemoryStore()),
      {
        provide: KeldaApiService,
        useValue: { identityServer: '', patchData: send, postData: send, putData: send },
      },
      { provide: UserInfoService, useValue: { userInfo, fetchUserInfo } },
    ],
  });
  return { calls, changes: TestBed.inject(ProfileChangesService) };
}

test('each change contains its origin, and the country in the letter case that the endpoint expects', async () => {
  const { calls, changes } = setUp();
  await changes.rename('Ana María', 'Morales');
  await changes.removeContact({ kind: 'phone', value: '50761234567', isVerified: true });
  await changes.addContact('email', 'ana@kelda.test');
  await changes.checkCode('phone', '61234567', '123456');
  await changes.confirmSignInName('phone', '61234567', '123456');
  // Renaming and removing send 'pa' as the user's data has it, and the other calls send 'PA'. The
  // removed phone keeps its prefix, as in 50761234567, while the calls with a code send 61234567
  // as given.
  expect(calls).toEqual([
    [
      '/users/me',
      { party: { givenName: 'Ana María', familyName: 'Morales', gender: 'Female' }, appCountry: 'pa', trace },
    ],
    [
      '/users/me',
      {
        contactMedium: { phoneList: [{ phone: '50761234567', lifecycle: { isActive: false } }] },
        appCountry: 'pa',
        trace,
      },
    ],
    [
      '/users/me',
      {
        contactMedium: { emailList: [{ email: 'ana@kelda.test', lifecycle: { isActive: true } }] },
        appCountry: 'PA',
        trace,
      },
    ],
    ['/users/u1/contact-mediums/phones', { country: 'PA', trace, code: '123456', phone: '61234567' }],
    ['/users/me', { alternateUsername: { phone: '61234567', code: '123456' }, appCountry: 'PA', trace }],
  ]);
});

/**
 * Data in which the removal has happened: the phone is no longer listed.
 */
const withoutPhone = { digitalIdentity: { contactMedium: { phoneList: null } } } as unknown as ParsedUserDetail;
const lost = () => Promise.reject({ status: 0 });

// The reloaded data decides only when the answer is lost. In the last two rows the phone is gone
// from that data too, yet the change must fail, because an explicit refusal outweighs it.
test.each([
  ['lost, but the change was made', lost, withoutPhone, true],
  ['lost, and the change was not made', lost, known, 'failed'],
  ['lost, and the user can’t be loaded', lost, undefined, 'failed'],
  ['a refusal with the status of a success', async () => ({ success: false }), withoutPhone, 'failed'],
  ['a refusal', () => Promise.reject({ status: 400 }), withoutPhone, 'failed'],
])('reports the outcome of a change whose answer is %s', async (_, answer, readAnew, end) => {
  const { changes } = setUp(answer, readAnew);
  const removal = changes.removeContact({ kind: 'phone', value: '50761234567', isVerified: true });
  // Turns a rejection into 'failed', so one comparison covers both outcomes.
  expect(await removal.catch(() => 'failed')).toBe(end);
});
