import { Injectable, computed, inject } from '@angular/core';
import type { PlanKind } from '../names/accounts';
import { countryRules } from '../names/countries';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { SETTINGS } from '../settings';
import { userUUID } from '../storage/stored-keys';
import * as rules from './account-rules';

/**
 * Provides the number, the kind of plan and other properties of the selected account. Methods with a parameter for an
 * account use the selected one by default.
 */
@Injectable({ providedIn: 'root' })
export class AccountsService {
  private readonly settings = inject(SETTINGS);
  private readonly country = countryRules[this.settings.countryCode];
  private readonly dataService = inject(DataService);
  private readonly account = this.dataService.selectedAccount;

  readonly selectedAccountType = computed(() => rules.accountTypeOf(this.account()));
  /** Number of the selected account. Empty if there is none. */
  readonly selectedAccountNumber = computed(() => rules.accountNumberOf(this.account()));
  /** Kind of plan of the selected account. Empty if there is none. */
  readonly planKind = computed(() => (this.account() ? rules.planKindOf(this.account()) : ''));

  /**
   * True if `enablePrepaidSetting` turns on the features that were built for prepaid lines. Always false for prepaid
   * satellite TV accounts in Guatemala.
   */
  readonly enablePrepaid = computed(() => {
    const account = this.account();
    const isSatelliteHome = account?.planType === 'DTH HOME PREPAGO' && account.type === 'homeid';
    return this.settings.enablePrepaidSetting === 'true' && !(this.settings.countryCode === 'GT' && isSatelliteHome);
  });

  /** Plan id of the selected account for analytics. Only mobile lines have one. */
  readonly selectedAccountPlanId = computed(() => planIdOf(this.account()));
  readonly availablePlanIds = computed(() =>
    (this.dataService.accountList() ?? []).map(planIdOf).filter((id) => id !== undefined),
  );

  planKindForTemplate(): PlanKind | 'temp' {
    return rules.planKindForTemplate(this.account());
  }

  getCurrentAccountPlanType(): string {
    return rules.getPlanType(this.account());
  }

  getBillingPlanType(): rules.ClientType {
    return rules.getClientType(this.selectedAccountType(), this.account()?.billingType);
  }

  /** Returns the first part of the routes to the account's tabs. */
  getAccountTypeRoute(): 'movil' | 'residencial' {
    return rules.getTypeRoute(this.planKind() || 'home');
  }

  /**
   * Returns the id of the account for the addresses of requests. `getSubscriptionType` returns the path segment before
   * the id.
   */
  getSubscriberId(defaultId: string, account = this.account()): string {
    if (rules.isTemporary(account)) return userUUID.get() ?? '';
    return (this.isSubscribedHome(account) && account?.primarySubscriberId) || defaultId;
  }

  getSubscriptionType(account = this.account()): 'uuid' | 'subscribers' | 'billingaccounts' {
    if (rules.isTemporary(account)) return 'uuid';
    const isSubscribed = rules.accountTypeOf(account) === 'mobile' || this.isSubscribedHome(account);
    return isSubscribed ? 'subscribers' : 'billingaccounts';
  }

  getAccountDisplayId(): string {
    return this.account()?.displayId ?? '';
  }

  /**
   * True if the features that were built for prepaid lines are switched on, and the selected account has one of the
   * given kinds of plan.
   */
  featureAll(kinds: readonly PlanKind[]): boolean {
    return this.enablePrepaid() && kinds.some((kind) => kind === this.planKind());
  }

  private isSubscribedHome(account: UserAccount | undefined): boolean {
    return rules.accountTypeOf(account) === 'home' && this.country.homes.areSubscribers;
  }
}

function planIdOf(account: UserAccount | undefined): string | undefined {
  return (rules.isMobileAccountCheck(account) && account?.planId) || undefined;
}
