import { Injectable, inject } from '@angular/core';
import { ContentCard, EngagementSdk, EngagementProfile } from '@platform/external-sdks';
import { CountryService } from '../accounts/country.service';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { SignInWayService } from '../state/sign-in-way.service';
import { PurchaseStateService } from '../state/purchase-state.service';
import { SessionState } from '../state/session-state';
import { SETTINGS } from '../settings';
import { engagedUser, isBrazeSet, userUUID } from '../storage/stored-keys';
import { BrazeWeb } from './braze-web';
import { NeverFails } from './never-fails';

export interface EngagedUser {
  currentUserUUID: string;
  email?: string;
  firstName?: string;
  lastName?: string;
  gender?: string;
  phone?: string;
}

/** Genders as the identity back end spells them. */
const genders: Record<string, EngagementProfile['gender'] | undefined> = { Female: 'f', male: 'm' };

const invoiceEvents = ['Braze Invoice Payment Succeeded', 'Braze Invoice Payment Failed'];

/**
 * Sends the user's profile and the events of the payment flows to the engagement service, and counts unread
 * notifications.
 */
@Injectable({ providedIn: 'root' })
@NeverFails
export class EngagementService {
  private readonly settings = inject(SETTINGS);
  /** Library of the engagement service: the device's plugin or, if there is none, the web library. */
  private readonly sdk = inject(EngagementSdk, { optional: true }) ?? inject(BrazeWeb);
  private readonly data = inject(DataService);
  private readonly signInWay = inject(SignInWayService);
  private readonly country = inject(CountryService);
  private readonly purchase = inject(PurchaseStateService);

  private readonly session = inject(SessionState);

  /** Number of notifications ("content cards") that the user has not seen. Undefined until they have been counted. */
  readonly unviewedCardCount = this.session.value<number>();

  constructor() {
    this.session.onEnd(() => void this.sdk.clearUser().catch(ignore));
  }

  /**
   * Starts the library of the engagement service, which sends messages to users. Called after a sign-in or, if the user
   * was still signed in, once the first screen can be used.
   */
  initializeAppboy(): void {
    this.sdk.start().catch(ignore);
  }

  setAppBoyData(user: EngagedUser): void {
    const profile: EngagementProfile = {
      userId: user.currentUserUUID,
      email: user.email,
      firstName: user.firstName,
      lastName: user.lastName,
      gender: genders[user.gender ?? ''] ?? 'u',
      phoneNumber: this.country.getPhone(user.phone),
      country: this.settings.countryCode,
      attributes: {
        ...accountFlags(this.data.accountList() ?? []),
        authentication_method: this.signInWay.method(),
        authentication_provider: this.signInWay.provider(),
      },
    };
    this.sdk
      .setProfile(profile)
      .then(() => {
        if (user.currentUserUUID !== userUUID.get()) return;
        engagedUser.set(user.currentUserUUID);
        this.getUnviewedCardCount();
      })
      .catch(ignore);
  }

  getUnviewedCardCount(): void {
    this.sdk.refreshCards((cards) => this.count(cards)).catch(ignore);
  }

  /** Sends an event. Drops events about the outcome of a bill payment if the customer is paying for something else. */
  callAppboyEvent(name: string): void {
    if (!invoiceEvents.includes(name) || this.purchase.isBillPaymentFlow()) this.sendBrazeEvent(name);
  }

  sendBrazeEvent(name: string): void {
    this.sdk.logEvent(name).catch(ignore);
  }

  /**
   * Counts the unread notifications. Ignores them until the engagement service has received the current user, because
   * they may belong to the previous one.
   */
  private count(cards: ContentCard[]): void {
    const user = userUUID.get();
    if (!user || (user !== engagedUser.get() && isBrazeSet.get() !== 'true')) return;
    this.unviewedCardCount.set(cards.filter((card) => !card.viewed).length);
  }
}

function accountFlags(accounts: readonly UserAccount[]): Record<string, boolean> {
  const has = (field: 'businessUnit' | 'billingType' | 'partyType', word: string) =>
    accounts.some((account) => account[field] === word);
  return {
    home: has('businessUnit', 'home'),
    prepaid: has('billingType', 'prepaid'),
    postpaid: has('billingType', 'postpaid'),
    hybrid: has('billingType', 'hybrid'),
    b2c_customer: has('partyType', 'individual'),
    b2b_customer: has('partyType', 'business'),
  };
}

/** Ignores a failure of the engagement service, because the user needn't know about it. */
function ignore(): void {
  return undefined;
}
