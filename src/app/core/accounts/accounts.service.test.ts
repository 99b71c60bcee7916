/*
 * Tests `AccountsService` with the real `DataService` and rules; only the settings are replaced.
 * Each test calls `setUp` for a country and a prepaid setting, selects an account through the
 * shared state and reads what the service derives from it. The tables cover plan words, request
 * ids and survey words, and the last group covers the switch for prepaid features.
 */
import { TestBed } from '@angular/core/testing';
import { describe, expect, test } from 'vitest';
import type { PlanKind } from '../names/accounts';
import type { CountryCode } from '../names/countries';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { SETTINGS } from '../settings';
import { userUUID } from '../storage/stored-keys';
import { AccountsService } from './accounts.service';

/**
 * Base records that the cases vary by spreading them and overriding single properties.
 */
const prepaidLine: UserAccount = { businessUnit: 'mobile', msisdn: '70012345', billingType: 'PRE', planId: 'p1' };
const home: UserAccount = { businessUnit: 'home', billingAccountId: 'B1', primarySubscriberId: 'S1', planId: 'x' };

/**
 * Has to run once per test and before anything is injected, because the service reads the settings
 * and the country's rules when it is created.
 */
function setUp(countryCode: CountryCode = 'BO', enablePrepaidSetting = 'true') {
  TestBed.configureTestingModule({
    providers: [{ provide: SETTINGS, useValue: { countryCode, enablePrepaidSetting } }],
  });
  const data = TestBed.inject(DataService);
  return {
    accounts: TestBed.inject(AccountsService),
    // Writes the signal that the service reads, so its computed values follow at once.
    select: (account: UserAccount) => data.selectedAccount.set(account),
    data,
  };
}

describe('the selected account', () => {
  // The type comes from the business unit, but the kind comes from the plan word. "POSTPAID" is
  // not recognized, so that line is of type "mobile" and yet gets the kind "home" and the route
  // "residencial". For the convergent account, the billing type "hib" has no effect, because
  // `getPlanType` returns the business unit of home accounts.
  test.each<[string, UserAccount, object]>([
    ['a prepaid line', prepaidLine, { type: 'mobile', number: '70012345', kind: 'prepaid', route: 'movil' }],
    [
      'a hybrid line',
      { ...prepaidLine, billingType: 'ATP' },
      { type: 'mobile', number: '70012345', kind: 'hybrid', route: 'movil' },
    ],
    [
      'a line with an unknown plan word',
      { ...prepaidLine, billingType: 'POSTPAID' },
      { type: 'mobile', number: '70012345', kind: 'home', route: 'residencial' },
    ],
    [
      'a convergent account',
      { ...home, businessUnit: 'convergent', billingType: 'hib' },
      { type: 'home', number: 'B1', kind: 'home', route: 'residencial' },
    ],
  ])('returns type, number, kind and route of %s', (_, account, expected) => {
    const { accounts, select } = setUp();
    select(account);
    expect({
      type: accounts.selectedAccountType(),
      number: accounts.selectedAccountNumber(),
      kind: accounts.planKind(),
      route: accounts.getAccountTypeRoute(),
    }).toEqual(expected);
  });

  // A home account uses its own subscriber id only where the country treats homes as subscribers;
  // elsewhere the given default is returned. A temporary account takes precedence over both, and
  // "TEMP" matches because the rule ignores case.
  test.each<[string, UserAccount, string, string[]]>([
    ['a home account in Guatemala', home, 'GT', ['subscribers', 'S1']],
    ['a home account elsewhere', home, 'BO', ['billingaccounts', 'given']],
    ['a mobile line', prepaidLine, 'GT', ['subscribers', 'given']],
    ['a temporary account', { ...home, billingType: 'TEMP' }, 'GT', ['uuid', 'user-1']],
  ])('the address of requests for %s has an id after the word for its kind', (_, account, country, expected) => {
    // Only the temporary account uses this stored id.
    userUUID.set('user-1');
    const { accounts, select } = setUp(country as CountryCode);
    // Selecting another account first shows that the answers follow the latest selection.
    select(prepaidLine);
    select(account);
    expect([accounts.getSubscriptionType(), accounts.getSubscriberId('given')]).toEqual(expected);
  });

  test.each<[string, UserAccount, string]>([
    ['a hybrid line', { ...prepaidLine, billingType: 'ATP' }, 'HYBRID'],
    ['a prepaid home account', { ...home, billingType: 'prepaid' }, 'PREPAID_HOME'],
    ['a home account', home, 'HOME'],
  ])('surveys know %s by its own word', (_, account, expected) => {
    const { accounts, select } = setUp();
    select(account);
    expect(accounts.getBillingPlanType()).toBe(expected);
  });

  test('has no plan id if it is a home account, and the list of all plan ids omits home accounts, too', () => {
    const { accounts, select, data } = setUp();
    // The home account has the plan id "x", so its absence below comes from the check for mobile
    // accounts and not from a missing value.
    data.accountList.set([prepaidLine, home, { ...prepaidLine, planId: 'p2' }]);
    select(home);
    expect(accounts.selectedAccountPlanId()).toBeUndefined();
    expect(accounts.availablePlanIds()).toEqual(['p1', 'p2']);
  });
});

describe('feature flags', () => {
  test('turn prepaid features off for satellite homes in Guatemala', () => {
    const { accounts, select } = setUp('GT');
    // The exception needs this plan type, the type "homeid" and the country Guatemala together.
    // The prepaid line below keeps its features in the same country.
    select({ ...home, planType: 'DTH HOME PREPAGO', type: 'homeid' });
    expect(accounts.enablePrepaid()).toBe(false);
    select(prepaidLine);
    expect(accounts.enablePrepaid()).toBe(true);
  });

  // The setting is compared exactly, so "TRUE" counts as off. With "true", the result depends on
  // whether the list contains "prepaid", the kind of the selected line.
  test.each<[string, string, PlanKind, boolean]>([
    ['the kind of the account', 'true', 'prepaid', true],
    ['another kind', 'true', 'hybrid', false],
    ['the kind of the account, with prepaid features off', 'TRUE', 'prepaid', false],
  ])('tell whether a feature is on for %s', (_, enablePrepaidSetting, kind, isOn) => {
    const { accounts, select } = setUp('BO', enablePrepaidSetting);
    select(prepaidLine);
    expect(accounts.featureAll([kind])).toBe(isOn);
  });
});
