/*
 * Checks that restore() prefers the line selected in the browser tab to the stored selection, but
 * only if the stored account list holds that line.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { MemoryStore, testSession, tokenWith } from '@core/session/testing/test-session';
import { DataService } from '@core/state/data.service';
import { accountOfTab, idToken } from '@core/storage/stored-keys';
import { SessionRestoreService } from './session-restore.service';

const line = (msisdn: string) => ({ businessUnit: 'mobile', msisdn }) as const;

test.each([
  ['selected in this browser tab', '2'],
  ['selected last, if a former user selected another one in this browser tab', '9'],
])('opens the line that the user has %s', async (_, ofTab) => {
  const store = new MemoryStore();
  store.records.set('user_accounts', JSON.stringify([line('1'), line('2')])).set('is_selected_account', line('1'));
  TestBed.configureTestingModule({ providers: [testSession({}, store)] });
  // Without an ID token, restore() would forget the tab's account and return false before it reads
  // the store.
  idToken.set(tokenWith({}));
  accountOfTab.set(line(ofTab));
  await TestBed.inject(SessionRestoreService).restore();
  expect(TestBed.inject(DataService).selectedAccount()?.msisdn).toBe(ofTab === '2' ? '2' : '1');
});
