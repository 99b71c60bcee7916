/*
 * Tests the accounts drawer with its real template, country rules and account state, while the
 * services that it calls are replaced by stubs. Each stub adds a word to the list `done`, so a
 * test can check which services were called and in which order. `setUp` builds the drawer for one
 * country and returns that list together with helpers that read texts and press buttons.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { describe, expect, test, vi } from 'vitest';
import { AccountRemovalService } from '@core/linked-accounts/account-removal.service';
import { AccountSwitchService } from '@core/linked-accounts/account-switch.service';
import { AccountSyncService } from '@core/linked-accounts/account-sync.service';
import type { CountryCode } from '@core/names/countries';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { SessionEndService } from '@core/session/session-end.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { userType } from '@core/storage/stored-keys';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { AccountsDrawerComponent } from './accounts-drawer.component';
import { AccountsDrawerService } from './accounts-drawer.service';

const line: UserAccount = { businessUnit: 'mobile', msisdn: '700', displayId: '700', displayLabel: 'Prepago' };
/**
 * Has the same `displayId` as `line`, so a comparison by the displayed number alone would mix up
 * the two.
 */
const home: UserAccount = { businessUnit: 'home', billingAccountId: '900', displayId: '700', displayLabel: 'Hogar' };
const closed: UserAccount = {
  ...line,
  msisdn: '701',
  maintenanceMode: true,
  maintenanceModeMessage: 'Vuelve mañana, por favor',
};

async function setUp(countryCode: CountryCode = 'PA', hasNoPassword = false) {
  const done: string[] = [];
  // Makes a stub that records its call. Only a string argument is added, so opening a page gives
  // "open /agregar-servicios", but switching to an account gives just "switch".
  const note = (what: string) => async (value?: unknown) => {
    done.push(typeof value === 'string' ? `${what} ${value}` : what);
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode } },
      {
        provide: AccountRemovalService,
        useValue: { isDeleteEnabled: (account: UserAccount) => account === line, deleteAccount: note('delete') },
      },
      { provide: AccountSwitchService, useValue: { switchTo: note('switch') } },
      { provide: AccountSyncService, useValue: { syncAccounts: async () => true } },
      { provide: AccountsDrawerService, useValue: { close: note('close') } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: NavigatorService, useValue: { forward: note('open') } },
      { provide: SessionEndService, useValue: { showLogoutConfirmationAlert: note('ask for a password') } },
      { provide: TokensService, useValue: { isHEOTPUserLoggedIn: () => hasNoPassword } },
    ],
  });
  // Must be set before the component is created, because the drawer reads the user type only once,
  // when its fields are initialised.
  userType.set('EL');
  const data = TestBed.inject(DataService);
  data.accountList.set([home, line, closed]);
  // A copy with an additional field, so the open account can't be found by comparing object
  // references.
  data.selectedAccount.set({ ...home, accountNumber: '900' });
  const fixture = TestBed.createComponent(AccountsDrawerComponent);
  await fixture.whenStable();
  const drawer: HTMLElement = fixture.nativeElement;
  return {
    done,
    // Joins white space, so that line breaks in the template don't affect the expected texts.
    texts: (selector: string) =>
      [...drawer.querySelectorAll(selector)].map((element) => element.textContent?.replace(/\s+/g, ' ').trim()),
    // Presses the first match of each selector in turn, then waits until at least one stub has
    // been called. A selector without a match is skipped, so if nothing else is recorded, the wait
    // fails.
    press: async (...selectors: string[]) => {
      for (const selector of selectors) {
        drawer.querySelector<HTMLElement>(selector)?.click();
        await fixture.whenStable();
      }
      await vi.waitFor(() => expect(done).not.toEqual([]));
    },
  };
}

describe('Accounts drawer', () => {
  // The accounts are passed with the home account first, so the expected order comes from the
  // drawer. The maintenance message of 24 characters is cut to its first 16, followed by three
  // dots.
  test('lists lines before home accounts, and marks only the open one of two with the same number', async () => {
    const { texts } = await setUp();
    expect(texts('ul .item')).toEqual(['Prepago700', 'Prepago700Vuelve mañana, p...', 'Hogar700']);
    expect(texts('[aria-current]')).toEqual(['Hogar700']);
  });

  // `press` already returns once "close" is recorded, so the test waits again for the switch that
  // follows.
  test('closes the drawer before the account is switched', async () => {
    const { done, press } = await setUp();
    await press('#itemClickedWithItem');
    await vi.waitFor(() => expect(done).toEqual(['close', 'switch']));
  });

  test('switches only to the last account if the user chooses two while the drawer closes', async () => {
    const { press } = await setUp();
    const switchTo = vi.spyOn(TestBed.inject(AccountSwitchService), 'switchTo');
    // The drawer takes a moment to close after the first choice.
    const closed = new Promise<void>((next) => setTimeout(next, 50));
    // Only the first call gets the slow promise. The second choice closes at once and switches to
    // `line`, while the first is still waiting. When that one continues after 50 ms, it must not
    // switch to `home`.
    vi.spyOn(TestBed.inject(AccountsDrawerService), 'close').mockReturnValueOnce(closed);
    await press('#itemClicked', '#itemClickedWithItem');
    await closed;
    expect(switchTo).toHaveBeenCalledExactlyOnceWith(line);
  });

  // The stub allows removal of `line` only, so the home account has no delete button even in edit
  // mode.
  test('removes an account in edit mode, without switching to it', async () => {
    const { done, press, texts } = await setUp();
    expect(texts('#deleteAccount')).toEqual([]);
    await press('#editAccounts', '#deleteAccount');
    expect(done).toEqual(['delete']);
    expect(texts('#deleteAccountHomeServices, .controls')).toEqual([]);
  });

  // The rows for Colombia show that the kind of account decides between the two pages, and the
  // last row that a missing password takes precedence over both.
  test.each<[string, CountryCode, boolean, string]>([
    ['Home', 'PA', false, 'open /agregar-servicios'],
    ['Mobile', 'CO', false, 'open /agregar-servicios'],
    ['Home', 'CO', false, 'open /perfil/documento/anadir'],
    ['Home', 'PY', false, 'open /perfil/documento/anadir'],
    ['Home', 'CO', true, 'ask for a password'],
  ])(
    'adding an account (%s, %s, without a password: %s) leads to "%s"',
    async (kind, country, noPassword, expected) => {
      const { done, press } = await setUp(country, noPassword);
      await press(`#addMobileOrHomeAccount${kind}`);
      expect(done).toEqual([expected]);
    },
  );

  // Whether lines can be added comes from the real country rules, which `setUp` doesn't replace.
  test('offers no way to add a line in Costa Rica', async () => {
    const { texts } = await setUp('CR');
    expect(texts('#addMobileOrHomeAccountMobile')).toEqual([]);
  });
});
