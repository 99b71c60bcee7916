import { Injectable, computed, inject } from '@angular/core';
import type { PlanKind } from '../names/accounts';
import { countryRules } from '../names/countries';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { SETTINGS } from '../settings';
import { userUUID } from '../storage/stored-keys';
import * as rules from './account-rules';

/**
 * What follows from the selected account. All of it is derived, so it is right the moment the account changes.
 * The questions that take an account answer for the selected one when none is given.
 */
@Injectable({ providedIn: 'root' })
export class AccountsService {
  private readonly settings = inject(SETTINGS);
  private readonly country = countryRules[this.settings.countryCode];
  private readonly dataService = inject(DataService);
  private readonly account = this.dataService.selectedAccount;

  readonly selectedAccountType = computed(() => rules.getCurrentAccountType(this.account()));
  /** Empty without an account. */
  readonly selectedAccountNumber = computed(() => rules.getCurrentAccountNumber(this.account()));
  readonly accountKindFlags = computed(() => rules.accountKindFlags(this.account()));
  /** The kind of plan as web views and feature switches know it; empty without an account. */
  readonly acountTypeForWebviews = computed<PlanKind | ''>(() =>
    this.account() ? rules.getSelectedAccountType(this.account()) : '',
  );

  /** Prepaid features are on. Guatemala's prepaid satellite homes have none. */
  readonly enablePrepaid = computed(() => {
    const account = this.account();
    const isSatelliteHome = account?.planType === 'DTH HOME PREPAGO' && account.type === 'homeid';
    return this.settings.enablePrepaidSetting === 'true' && !(this.settings.countryCode === 'GT' && isSatelliteHome);
  });

  /** For analytics; only mobile lines have plans with an id. */
  readonly selectedAccountPlanId = computed(() => planIdOf(this.account()));
  readonly availablePlanIds = computed(() =>
    (this.dataService.accountList() ?? []).map(planIdOf).filter((id) => id !== undefined),
  );

  getCurrentAccountType(account = this.account()) {
    return rules.getCurrentAccountType(account);
  }

  getCurrentAccountNumber(account = this.account()): string {
    return rules.getCurrentAccountNumber(account);
  }

  getSelectedAccountType(account = this.account()): PlanKind {
    return rules.getSelectedAccountType(account);
  }

  getSelectedAccountTypeForTemplate(account = this.account()): PlanKind | 'temp' {
    return rules.getSelectedAccountTypeForTemplate(account);
  }

  getCurrentAccountPlanType(): string {
    return rules.getPlanType(this.account());
  }

  getBillingPlanType(): rules.ClientType {
    return rules.getClientType(this.selectedAccountType(), this.account()?.billingType);
  }

  /** The route word under which the tabs of the account stand. */
  getAccountTypeRoute(): 'movil' | 'residencial' {
    return rules.getTypeRoute(this.getSelectedAccountType());
  }

  /** The id that stands for the account in subscriber paths; it belongs to the word of `getSubscriptionType`. */
  getSubscriberId(defaultId: string, account = this.account()): string {
    if (rules.isTemporary(account)) return userUUID.get() ?? '';
    return (this.isSubscribedHome(account) && account?.primarySubscriberId) || defaultId;
  }

  getSubscriptionType(account = this.account()): 'uuid' | 'subscribers' | 'billingaccounts' {
    if (rules.isTemporary(account)) return 'uuid';
    const isSubscribed = rules.getCurrentAccountType(account) === 'mobile' || this.isSubscribedHome(account);
    return isSubscribed ? 'subscribers' : 'billingaccounts';
  }

  getAccountDisplayId(): string {
    return this.account()?.displayId ?? '';
  }

  /** Whether a feature that needs the prepaid switch is on for these kinds of account. */
  featureAll(kinds: readonly PlanKind[]): boolean {
    return this.enablePrepaid() && kinds.some((kind) => kind === this.acountTypeForWebviews());
  }

  private isSubscribedHome(account: UserAccount | undefined): boolean {
    return rules.getCurrentAccountType(account) === 'home' && this.country.homes.areSubscribers;
  }
}

function planIdOf(account: UserAccount | undefined): string | undefined {
  return (rules.isMobileAccountCheck(account) && account?.planId) || undefined;
}
