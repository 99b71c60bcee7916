import { Injectable, inject } from '@angular/core';
import { isHomeAccountCheck, isMobileAccountCheck } from '../accounts/account-rules';
import { AccountsService } from '../accounts/accounts.service';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { PurchaseStateService } from '../state/purchase-state.service';
import { SessionState } from '../state/session-state';
import { SignInWayService } from '../state/sign-in-way.service';
import { SETTINGS } from '../settings';
import { TabsService } from '../tabs/tabs.service';
import { PageService } from '../ui/page.service';
import {
  accountProperties,
  businessProperties,
  orderAccountProperties,
  pageKindOf,
  pageProperties,
} from './account-properties';
import { RECURRING_PAYMENTS_JOURNEY, orderJourney, purchasesJourney } from './journeys';
import { NeverFails } from './never-fails';
import { SegmentService } from './segment.service';
import type { IdentifyRecord, PageRecord, Properties, TrackRecord } from './track-records';

/**
 * Selects the data that an analytics event contains besides its own properties: those of the selected account or
 * another one, the plan ids of all accounts, only the user's role in a business, or none.
 */
export type EventSubject = 'account' | UserAccount | 'allAccounts' | 'user' | 'nobody';

/** Sends events, page views and identify calls with the properties that all of them share. */
@Injectable({ providedIn: 'root' })
@NeverFails
export class TrackingService {
  private readonly settings = inject(SETTINGS);
  private readonly segment = inject(SegmentService);
  private readonly data = inject(DataService);
  private readonly signInWay = inject(SignInWayService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly accounts = inject(AccountsService);
  private readonly page = inject(PageService);
  private readonly tabs = inject(TabsService);

  private readonly isListOwed = inject(SessionState).value(false);

  /**
   * Sends an analytics event with the properties in `own` and those of the account or user that `about` selects. If
   * both contain the same property, the one of the account or user is sent.
   */
  segmentTrack(event: string, own: Properties = {}, about: EventSubject = 'account'): void {
    const planId = about === 'allAccounts' ? this.allPlanIds() : this.planId();
    const properties = { ...this.commonProperties(), ...own, ...this.subjectProperties(about), ...planId };
    this.segment.setTracking({ event, properties });
  }

  /**
   * Sends an analytics event with the `businessProperties` of the selected account, but without its
   * `accountProperties`.
   */
  segmentTrackWithAccountDetails(event: string, own: Properties): void {
    const { screen_path, ...common } = this.commonProperties();
    const properties = {
      ...common,
      screen_name: screen_path,
      ...businessProperties(this.data.selectedAccount()),
      ...own,
      ...this.planId(),
    };
    this.segment.setTracking({ event, properties });
  }

  /**
   * Sends an analytics event about a purchase or payment, with the properties in `first` and `second`. Empty texts are
   * left out. Other falsy values, such as 0, are left out of `second` only.
   */
  callSegmentWithCommonProp(event: string, first: Properties, second: Properties = {}, isTopUpCard = false): void {
    const account = this.data.selectedAccount();
    const properties = {
      ...(account && this.orderProperties(account, isTopUpCard)),
      ...filled(first, (value) => value !== ''),
      ...filled(second, Boolean),
      ...businessProperties(account),
    };
    this.segment.setTracking({ event, properties });
  }

  /** Sends the page view of a tab, whose name depends on the kind of account. */
  setSegmentPageTracking(account: UserAccount, homeName: string, prepaidName: string, otherName: string): void {
    const name = { home: homeName, prepaid: prepaidName, other: otherName }[pageKindOf(account)];
    const tab = { version: this.settings.appVersion, tab_position: this.tabs.selectedTabNumber() };
    this.segment.setPage({ name, ...tab, ...pageProperties(account, this.settings.countryCode), ...this.planId() });
  }

  setIdentifyObject(record: IdentifyRecord): void {
    this.segment.setIdentify(this.appendPlanIdSegmentTrackProperties(record, 'traits'));
  }

  /**
   * Returns a copy of an analytics record that also contains the user's plan ids. A page view contains them directly,
   * other records in their member `properties` or `traits`.
   */
  appendPlanIdSegmentTrackProperties<R extends IdentifyRecord | TrackRecord | PageRecord>(
    record: R,
    place: 'page' | 'properties' | 'traits',
  ): R {
    if (place === 'page') return { ...record, ...this.planId() };
    return { ...record, [place]: { ...((record as Properties)[place] as Properties), ...this.planId() } };
  }

  getB2BSegmentProperties(): Properties {
    return businessProperties(this.data.selectedAccount());
  }

  /**
   * Reports to analytics that the user has viewed a section of the catalogue. If the section's name hasn't been loaded
   * yet, `sendOwedProductList` sends the event later.
   */
  productListViewSegment(): void {
    const category = this.purchase.comprasTabName();
    if (!category) return this.isListOwed.set(true);
    const fields = {
      category,
      journey: this.purchase.isJourneyThirdPurchases() ? 'third_purchases' : 'purchases',
      destination_msisdn: this.purchase.thirdPartyPaymentNumber() ?? null,
    };
    this.segmentTrack('Product List Viewed', fields);
  }

  /**
   * Sends the event about the viewed section of the catalogue, if it was postponed because the offers had not loaded
   * yet.
   */
  sendOwedProductList(): void {
    if (!this.isListOwed()) return;
    this.isListOwed.set(false);
    this.productListViewSegment();
  }

  purchasesJourney(recurring = false): string {
    return purchasesJourney(this.purchase, recurring);
  }

  getSegmentLinkedAcc(user: unknown, accounts: readonly UserAccount[] = []): Properties {
    if (!user) return {};
    return {
      linked_homeids: accounts.filter(isHomeAccountCheck).map((account) => account.billingAccountId),
      linked_msisdns: accounts.filter(isMobileAccountCheck).map((account) => account.msisdn),
    };
  }

  getSegmentObjectForProfile(): Properties {
    return { ...this.getSegmentLinkedAcc(true, this.data.accountList()), journey: 'user profile' };
  }

  autoPaySegmentPropertiesForUnara(): Properties {
    return {
      destination_options: null,
      payment_account: this.accounts.selectedAccountNumber(),
      payment_method: 'credit_card',
      ...RECURRING_PAYMENTS_JOURNEY,
      destination_business_category: this.accounts.selectedAccountType(),
      destination_msisdn: null,
    };
  }

  private subjectProperties(subject: EventSubject): Properties {
    if (subject === 'nobody' || subject === 'allAccounts') return {};
    const account = typeof subject === 'object' ? subject : this.data.selectedAccount();
    return { ...(account && subject !== 'user' && accountProperties(account)), ...businessProperties(account) };
  }

  private commonProperties(): Properties {
    const path = this.page.getCurrentScreen();
    const previous = this.page.getPreviousScreen();
    return {
      authentication_method: this.signInWay.method(),
      authentication_provider: this.signInWay.provider(),
      authentication_type: this.signInWay.sessionType(),
      screen_path: path,
      screen_name: path.slice(path.lastIndexOf('/') + 1),
      prev_screen: previous,
      prev_page: previous,
      version: this.settings.appVersion,
      segment_source_name: this.settings.countryCode,
      connection_type: this.segment.getNetworkType(),
    };
  }

  private orderProperties(account: UserAccount, isTopUpCard: boolean): Properties {
    return {
      ...this.commonProperties(),
      ...orderAccountProperties(account),
      product_category: isTopUpCard ? 'topup card' : this.purchase.packageMainCatergoryName(),
      journey: orderJourney(this.purchase),
    };
  }

  /**
   * Returns the plan of the selected line or, if that is unknown, those of all the user's lines. Home accounts have
   * none.
   */
  private planId(): { plan_id?: string | string[] } {
    if (isHomeAccountCheck(this.data.selectedAccount())) return {};
    const planId = this.accounts.selectedAccountPlanId();
    return planId ? { plan_id: planId } : this.allPlanIds();
  }

  private allPlanIds(): { plan_id?: string[] } {
    const all = this.accounts.availablePlanIds();
    return all.length ? { plan_id: all } : {};
  }
}

function filled(properties: Properties, counts: (value: unknown) => boolean): Properties {
  return Object.fromEntries(Object.entries(properties).filter(([, value]) => counts(value)));
}
