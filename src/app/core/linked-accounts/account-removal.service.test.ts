/*
 * Runs a removal against a back end that accepts it, refuses it or never answers, and checks what
 * the user gets to see. Each case goes through one helper, which builds the services around stubs,
 * seeds the account list and the selection, and awaits the whole removal. Stubs with a visible
 * effect write to a shared journal, so a case can compare token renewal, alerts and navigation in
 * their order. The second table covers removals after which the dashboard must open as a list.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { expect, test } from 'vitest';
import { AccountsApiService } from '../api/accounts-api.service';
import type { UserAccount } from '../records/account';
import { AccountLinkingService } from '../session/account-linking.service';
import { DataService } from '../state/data.service';
import { Journal, MemoryStore, testSession } from '../session/testing/test-session';
import { AlertsService } from '../ui/alerts.service';
import { LoadingService } from '../ui/loading.service';
import { NavigatorService } from '../ui/navigator.service';
import { AccountRemovalService } from './account-removal.service';

const own: UserAccount = { businessUnit: 'mobile', msisdn: '700', billingAccountId: '1', partyRole: 'owner' };
const linked: UserAccount = { businessUnit: 'home', billingAccountId: '2', partyRole: 'user' };

/**
 * With `lost` the request rejects, so the service can't know whether the account is gone and has
 * to judge by the reloaded list.
 */
type Answer = 'accepted' | 'refused' | 'lost';

/**
 * Removes the account `linked`. `left` is the back end's list of accounts after the removal, or undefined if the list
 * can't be loaded.
 */
async function remove(answer: Answer, left: UserAccount[] | undefined, { open = own, listed = [own, linked] } = {}) {
  const journal = new Journal();
  const { note } = journal;
  const store = new MemoryStore();
  // Seeded so that `isOpenKept` turns false only if the removal deletes the stored selection.
  store.records.set('is_selected_account', open);
  const answers = {
    accepted: async () => ({ success: true, body: {} }),
    refused: async () => ({ success: false }),
    lost: async () => Promise.reject(new Error('No answer')),
  };
  const loadAccounts = async () => (left ? { data: { accountList: left } } : Promise.reject(new Error('No answer')));
  const alerts = {
    // Answers the question with yes, because otherwise `deleteAccount` returns before it sends a
    // request.
    confirms: async () => true,
    presentSimpleAlert: note('alert'),
  };
  TestBed.configureTestingModule({
    providers: [
      testSession({}, store, journal),
      { provide: AccountsApiService, useValue: { deleteAccountData: answers[answer], loadAccounts } },
      { provide: AccountLinkingService, useValue: { updateTokens: note('renew tokens') } },
      { provide: AlertsService, useValue: alerts },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: NavigatorService, useValue: { root: note('open') } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  // The list and the selection must be in place before the call: the service first compares the
  // account with the selection, and later filters this list.
  const data = TestBed.inject(DataService);
  data.accountList.set(listed);
  data.selectedAccount.set(open);
  await TestBed.inject(AccountRemovalService).deleteAccount(linked);
  return { done: journal.entries, list: data.accountList(), isOpenKept: store.records.has('is_selected_account') };
}

const NOT_REMOVED = 'alert ACCOUNT.DELETEACCOUNT_ERROR_MESSAGE';
const LIST_UNKNOWN = 'alert DASHBOARD.ACCOUNT_API_FAILURE';

// In the fifth row the request fails, but the reloaded list holds only `own`. The removal
// therefore counts as done: no alert, and no token renewal, which needs an accepted answer. In the
// second row the list can't be reloaded, yet `linked` disappears, because an accepted removal
// filters the stored list before the reload.
test.each<[Answer, UserAccount[] | undefined, string[], UserAccount[]]>([
  ['accepted', [own], ['renew tokens'], [own]],
  ['accepted', undefined, ['renew tokens', LIST_UNKNOWN], [own]],
  ['refused', [own, linked], [NOT_REMOVED], [own, linked]],
  ['lost', [own, linked], [NOT_REMOVED], [own, linked]],
  ['lost', [own], [], [own]],
  ['lost', undefined, [NOT_REMOVED], [own, linked]],
])('a removal that is %s, with the list %o afterwards, leads to %o', async (answer, left, expected, shown) => {
  const { done, list } = await remove(answer, left);
  expect(done).toEqual(expected);
  expect(list).toEqual(shown);
});

// An accepted removal of the open account leaves without a reload. After a lost answer, the empty
// reloaded list first has to prove the removal. In the last row `own` is open, so only the empty
// list causes the move.
test.each<[string, Answer, Parameters<typeof remove>[2]]>([
  ['the open account', 'accepted', { open: linked }],
  ['the open account, with a lost answer', 'lost', { open: linked }],
  ['the last account', 'accepted', { listed: [linked] }],
])('removing %s opens the list, and no account is opened automatically', async (_, answer, situation) => {
  const { done, isOpenKept } = await remove(answer, [], situation);
  expect(done).toContain('open /mis-servicios');
  expect(isOpenKept).toBe(false);
});
