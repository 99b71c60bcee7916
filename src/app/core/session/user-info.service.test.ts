/*
 * Runs the real `UserInfoService` on an in-memory store and a fake identity API, so that each test
 * controls what the request returns and when. The service's constructor already subscribes to
 * events and begins to restore stored details. Therefore `setUp` only prepares the providers and
 * the user's id, and a test fills the store before it calls `start`.
 */
import { TestBed } from '@angular/core/testing';
import { describe, expect, test, vi } from 'vitest';
import { KeyValueStore } from '@platform/key-value-store';
import { EngagementService } from '../analytics/engagement.service';
import { IdentityApiService } from '../api/identity-api.service';
import { EventsService } from '../events/events.service';
import type { IdentificationDocument, IdentityResponse, UserBody } from '../records/identity';
import { userUUID } from '../storage/stored-keys';
import { SessionState } from '../state/session-state';
import { MemoryStore } from './testing/test-session';
import { UserInfoService } from './user-info.service';

const answerFor = (givenName: string, documents: IdentificationDocument[] = []): IdentityResponse<UserBody> => ({
  success: true,
  body: { digitalIdentity: { uuid: 'u1', party: { givenName }, identificationList: documents } },
});

function setUp(fectchUserDetailsByUDID: () => Promise<IdentityResponse<UserBody> | undefined>) {
  const store = new MemoryStore();
  const setAppBoyData = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: KeyValueStore, useValue: store },
      { provide: EngagementService, useValue: { setAppBoyData } },
      { provide: IdentityApiService, useValue: { fectchUserDetailsByUDID } },
    ],
  });
  userUUID.set('u1');
  return { store, setAppBoyData, start: () => TestBed.inject(UserInfoService) };
}

describe('the details of the signed-in user', () => {
  test('are loaded again after a change, stored for the next start, and sent to the engagement service', async () => {
    const { store, setAppBoyData, start } = setUp(async () => answerFor('Ana', [{}, { documentVerified: true }]));
    const user = start();
    TestBed.inject(EventsService).publish('user_accounts_refresh');
    // The event handler drops the promise of the request, so the test has to poll. This call is
    // the last step of a successful load, after the details are set and stored, so the checks
    // below need no wait.
    await vi.waitFor(() => expect(setAppBoyData).toHaveBeenCalledWith(expect.objectContaining({ firstName: 'Ana' })));
    expect(user.displayName()).toBe('Ana');
    // The empty document counts towards the total of 2, and one document with `documentVerified`
    // true is enough for the flag.
    expect(user.documentSummary()).toEqual({ totalAccountDocumentAssociated: 2, hasVerifiedDocument: true });
    expect(JSON.parse(store.records.get('user_account_data') as string)).toMatchObject({ firstName: 'Ana' });
  });

  // A rejected request becomes null inside the service, so all three cases end in its branch for
  // an answer without `digitalIdentity`. An undefined answer would return undefined instead of
  // false.
  test.each([
    ['fails', () => Promise.reject(new Error('offline'))],
    ['returns no user', async () => ({ success: true, body: null })],
    [
      'returns an empty text as the user',
      async () => ({ body: { digitalIdentity: '' } }) as unknown as IdentityResponse<UserBody>,
    ],
  ])('stay as stored when the request %s', async (_, answer) => {
    const { store, start } = setUp(answer);
    store.records.set('user_account_data', JSON.stringify(answerFor('Ana').body));
    const user = start();
    expect(await user.fetchUserInfo()).toBe(false);
    expect(user.displayName()).toBe('Ana');
    expect(user.documentSummary()).toEqual({ totalAccountDocumentAssociated: null, hasVerifiedDocument: null });
  });

  test('are not replaced by an older answer that arrives late', async () => {
    const answers: ((value: IdentityResponse<UserBody>) => void)[] = [];
    const { start } = setUp(() => new Promise((resolve) => answers.push(resolve)));
    const user = start();
    // Both requests start synchronously, so `answers` already holds two resolvers on the next
    // line.
    const both = Promise.all([user.fetchUserInfo(), user.fetchUserInfo()]);
    answers[1](answerFor('Ana María'));
    await vi.waitFor(() => expect(user.displayName()).toBe('Ana María'));
    // The second answer has set `latestAnswer` to 2. Request 1 is lower, so it returns true and
    // leaves the details alone.
    answers[0](answerFor('Ana'));
    expect(await both).toEqual([true, true]);
    expect(user.displayName()).toBe('Ana María');
  });

  test('ignore an answer that arrives after the sign-out', async () => {
    let answer: (value: IdentityResponse<UserBody>) => void = () => undefined;
    const { store, start } = setUp(() => new Promise((resolve) => (answer = resolve)));
    const user = start();
    const fetched = user.fetchUserInfo();
    // The request began with "u1". Once the id is gone, the comparison after the answer fails, and
    // nothing is set or stored.
    userUUID.remove();
    TestBed.inject(SessionState).end();
    answer(answerFor('Ana'));
    await fetched;
    expect(user.displayName()).toBeUndefined();
    expect(store.records.size).toBe(0);
  });
});
