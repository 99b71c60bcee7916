/*
 * Renders the page with the list of accounts against substitutes for its services, and checks when
 * it opens an account by itself, when it stays open and how it recovers from errors. `setUp`
 * builds the page and returns helpers that enter it, press elements and read the list and the
 * alert. Ionic's page events don't occur in this environment, so the tests call them on the
 * component themselves. A test changes the course of events through the answers of `getAccounts`,
 * the object handed over by the navigator, or a stored deep link.
 */
import { CUSTOM_ELEMENTS_SCHEMA } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { TranslatePipe, provideTranslateService } from '@ngx-translate/core';
import { NetworkInfo } from '@platform/device-info';
import { simulatedPlatform } from '@platform/simulated/simulated-platform';
import { Subject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { AccountSwitchService } from '@core/linked-accounts/account-switch.service';
import { AccountSyncService } from '@core/linked-accounts/account-sync.service';
import { LinkedAccountsService } from '@core/linked-accounts/linked-accounts.service';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import { ZendeskService } from '@core/help/zendesk.service';
import { DeepLinkService } from '@core/links/deep-link.service';
import { AccountOffersService } from '@core/offers/account-offers.service';
import type { InfoMessage, UserAccount } from '@core/records/account';
import { SessionEndService } from '@core/session/session-end.service';
import { UserInfoService } from '@core/session/user-info.service';
import { SETTINGS } from '@core/settings';
import { SessionState } from '@core/state/session-state';
import { deeplinkObject, idToken } from '@core/storage/stored-keys';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { AccountListComponent } from './account-list/account-list.component';
import { DashboardComponent } from './dashboard.component';

const line: UserAccount = { businessUnit: 'mobile', msisdn: '700', displayId: '700' };
const home: UserAccount = { businessUnit: 'home', billingAccountId: '900', displayId: '900' };
/**
 * Has the shape of the back end's answer: the accounts under `data`, the optional message under
 * `config`.
 */
const answerWith = (accountList: UserAccount[], infoMessage?: InfoMessage) => ({
  data: { accountList },
  config: { infoMessage },
});

/**
 * Creates a new mock for each test. Answers queued with the `Once` methods are used first; after
 * them, a user with a single line is the default.
 */
const answers = () => vi.fn(async (): Promise<object | undefined> => answerWith([line]));

/**
 * `handedOver` is what the navigator returns as data from the previous page. The `changes` subject
 * lets a test announce a change of the connection.
 */
function setUp(handedOver?: object, getAccounts = answers()) {
  const open = vi.fn(async () => undefined);
  const isOnline = vi.fn(() => true);
  const changes = new Subject<void>();
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      ...simulatedPlatform(),
      { provide: SETTINGS, useValue: { countryCode: 'PA', isBrowserBuild: 'true' } },
      { provide: NetworkInfo, useValue: { isOnline, changes } },
      { provide: LinkedAccountsService, useValue: { getAccounts } },
      { provide: AccountSwitchService, useValue: { open } },
      { provide: AccountSyncService, useValue: { syncAccounts: async () => false } },
      { provide: AccountOffersService, useValue: { reset: vi.fn() } },
      { provide: NavigatorService, useValue: { received: () => handedOver } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: SurveyService, useValue: { setMedaliaFormData: vi.fn() } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
      { provide: UserInfoService, useValue: { displayName: () => 'Ana' } },
      { provide: ZendeskService, useValue: { callZendeskScript: vi.fn() } },
      { provide: BrowserService, useValue: {} },
      { provide: SessionEndService, useValue: {} },
    ],
  });
  // Keeps only the child components whose output the tests read. The schema lets the template's
  // other custom elements render as plain, inert tags instead of causing errors.
  TestBed.overrideComponent(DashboardComponent, {
    set: { imports: [AccountListComponent, AlertComponent, TranslatePipe], schemas: [CUSTOM_ELEMENTS_SCHEMA] },
  });
  const fixture = TestBed.createComponent(DashboardComponent);
  fixture.detectChanges();
  const page: HTMLElement = fixture.nativeElement;
  // The timeout lets promises that are already resolved run their callbacks first; `whenStable`
  // then waits for Angular to render the result. It needs real timers.
  const settle = async () => {
    await new Promise((done) => setTimeout(done));
    await fixture.whenStable();
  };
  return {
    settle,
    open,
    changes,
    component: fixture.componentInstance,
    // Calls the page event directly and then waits, so that the answer of `getAccounts` is already
    // on the page when a test continues.
    enter: async () => {
      fixture.componentInstance.ionViewWillEnter();
      await settle();
    },
    // A selector that matches nothing is skipped silently, so a test notices a missing button only
    // through its later expectations.
    press: async (selector: string) => {
      page.querySelector<HTMLElement>(selector)?.click();
      await settle();
    },
    items: () => page.querySelectorAll('[id^=openAccounts]').length,
    // Undefined if no alert is on the page, which is how the tests check that a message has gone.
    alert: () => page.querySelector('[role=alert]')?.textContent?.trim(),
  };
}

// A single account opens by itself only if nothing on the list needs the user's attention. A
// message whose `value` is null doesn't count, even though its `show` is true.
test.each<[string, object | undefined, object, boolean]>([
  ['opens the user’s only account at once', undefined, answerWith([line]), true],
  ['stays open if the user wants to see it', { isFromMoreOptions: true }, answerWith([line]), false],
  ['stays open if it has a message', undefined, answerWith([line], { show: true, value: 'Hola' }), false],
  [
    'opens the user’s only account at once if the message is empty',
    undefined,
    answerWith([line], { show: true, value: null }),
    true,
  ],
  ['stays open if it shows the outcome of an update', { isSyncAPISuccess: true }, answerWith([line]), false],
  ['stays open if the user has two accounts', undefined, answerWith([line, home]), false],
])('the list of accounts %s', async (_, handedOver, answer, opens) => {
  const { enter, open, items } = setUp(handedOver, answers().mockResolvedValue(answer));
  await enter();
  expect(open).toHaveBeenCalledTimes(opens ? 1 : 0);
  // Holds in every case: the list is filled even when the account is opened at once.
  expect(items()).toBeGreaterThan(0);
});

test("a deep link takes precedence over a single account, unless it can't be followed", async () => {
  const { enter, open } = setUp();
  const link = { host: '', url: '', queryString: '' };
  // The path names a kind of account and a section, here the mobile line and its services, which
  // become the tab 'servicios'.
  deeplinkObject.set({ ...link, path: '/mobile/services' });
  await enter();
  // Following the link may take longer than `enter` waits, so the expectation is retried until it
  // holds.
  await vi.waitFor(() => expect(open.mock.calls).toEqual([[line, { tab: 'servicios' }]]));
  // The user has no home account, so this link can't be followed. The page falls back to opening
  // the only line, without a tab; `slice(1)` leaves out the call from the first visit.
  deeplinkObject.set({ ...link, path: '/home/billing' });
  await enter();
  expect(open.mock.calls.slice(1)).toEqual([[line]]);
});

test('shows the list if an account can’t be opened, and tries again at the next tap', async () => {
  const { enter, open, press, items, alert } = setUp();
  // Only the first attempt fails. The later tap meets the default mock, which succeeds, and the
  // earlier message has to disappear.
  open.mockRejectedValueOnce({ error: { message: 'Sin servicio' } });
  await enter();
  expect([items(), alert()]).toEqual([1, 'Sin servicio']);
  await press('#openAccounts0');
  expect(open).toHaveBeenCalledTimes(2);
  expect(alert()).toBeUndefined();
});

test('shows that accounts can’t be loaded, and loads them again on request', async () => {
  // The first load fails and the second returns two accounts, so after the retry the list has two
  // items and neither opens by itself.
  const getAccounts = answers()
    .mockRejectedValueOnce({ status: 500 })
    .mockResolvedValueOnce(answerWith([line, home]));
  const { enter, press, items, alert } = setUp(undefined, getAccounts);
  await enter();
  // No translations are loaded, so the translate service returns the key itself, and the alert
  // shows that key.
  expect([items(), alert()]).toEqual([0, 'DASHBOARD.ACCOUNT_API_FAILURE']);
  await press('.buttons .primary');
  expect([items(), alert()]).toEqual([2, undefined]);
});

test('opens nothing if the answer arrives after the user has left the page', async () => {
  // Keeps the promise's `resolve` function, so that the test decides when the answer arrives.
  let answer: (value: object) => void = () => undefined;
  const getAccounts = answers().mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const { enter, settle, component, open } = setUp(undefined, getAccounts);
  await enter();
  // Must come before `answer`: the point is an answer that finds the page already left.
  component.ionViewWillLeave();
  answer(answerWith([line]));
  await settle();
  expect(open).not.toHaveBeenCalled();
});

test('forgets a deep link when the user leaves the page, but not when the session ends', async () => {
  const { enter, component } = setUp();
  const links = TestBed.inject(DeepLinkService);
  await enter();
  // Stored once before the loop. In the code of the two rounds, only the call of `end` differs.
  idToken.set('of whoever is signed in by now');
  // The round with the ended session comes first and must keep the link; the second receives the
  // link again and must lose it. Entering at the end of a round starts a new visit for the next
  // one.
  for (const isOver of [true, false]) {
    links.receive('/mobile/services', true);
    if (isOver) TestBed.inject(SessionState).end();
    component.ionViewWillLeave();
    expect(deeplinkObject.get()?.path).toBe(isOver ? '/mobile/services' : undefined);
    component.ionViewWillEnter();
  }
});

test('loads the accounts again when the connection is back, and opens none by itself if the user had opened the list', async () => {
  // Status 0 is what Angular's HTTP client reports if no response arrived. The second load gets
  // the default answer with one line.
  const getAccounts = answers().mockRejectedValueOnce({ status: 0 });
  const { enter, settle, changes, open, items, alert } = setUp({ isFromMoreOptions: true }, getAccounts);
  await enter();
  // Installed only after `enter`, which needs real timers, and before the change is announced, so
  // that any delay the page starts is under the test's control.
  vi.useFakeTimers();
  changes.next();
  // Skips 3.1 seconds of the page's delay without really waiting.
  await vi.advanceTimersByTimeAsync(3100);
  // Has to come before `settle`, whose timeout would never fire on fake timers.
  vi.useRealTimers();
  await settle();
  expect(getAccounts).toHaveBeenCalledTimes(2);
  expect([items(), alert()]).toEqual([1, undefined]);
  // One account would normally open by itself. `isFromMoreOptions` has to prevent that on the
  // second load too, not just on the first.
  expect(open).not.toHaveBeenCalled();
});
