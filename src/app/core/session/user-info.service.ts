import { Injectable, computed, inject } from '@angular/core';
import { EngagementService } from '../analytics/engagement.service';
import { IdentityApiService } from '../api/identity-api.service';
import { unifyFieldTypes } from '../api/field-types';
import { EventsService } from '../events/events.service';
import { listOf } from '../format/values';
import type { ParsedUserDetail } from '../records/identity';
import { AppStorageService } from '../storage/app-storage.service';
import { isBrazeSet, userUUID } from '../storage/stored-keys';
import { SessionState } from '../state/session-state';
import { parseUserDetail } from './user-detail';

/** Summary of the user's identity documents. Both fields are null if the back end didn't answer. */
export interface DocumentSummary {
  totalAccountDocumentAssociated: number | null;
  hasVerifiedDocument: boolean | null;
}

/**
 * Loads and holds the details of the signed-in user. Code that changes the details publishes "user_accounts_refresh",
 * so that this service loads them again.
 */
@Injectable({ providedIn: 'root' })
export class UserInfoService {
  private readonly api = inject(IdentityApiService);
  private readonly appStorage = inject(AppStorageService);
  private readonly engagement = inject(EngagementService);
  private readonly session = inject(SessionState);

  readonly userInfo = this.session.value<ParsedUserDetail>();
  /** The user's first name as the list of accounts contains it. It is known before the user's details are loaded. */
  readonly givenName = this.session.value<string>();
  private readonly documents = this.session.value<DocumentSummary>();
  /** Summary of the user's identity documents. Undefined until the user's details were requested in this visit. */
  readonly documentSummary = this.documents.asReadonly();
  /** The user's first name, for greetings. */
  readonly displayName = computed(() => this.userInfo()?.firstName || this.givenName());

  private latest?: Promise<boolean | undefined>;
  private latestRequest = 0;
  private latestAnswer = 0;

  constructor() {
    this.session.onEnd(() => (this.latest = undefined));
    inject(EventsService).subscribe('user_accounts_refresh', () => void this.fetchUserInfo());
    void this.restore();
  }

  /**
   * Loads the user's details. Never throws. Returns false after a failure: the details loaded before stay, and only the
   * summary of the user's identity documents becomes empty. Returns undefined if the session ended meanwhile.
   */
  fetchUserInfo(): Promise<boolean | undefined> {
    return (this.latest = this.fetch());
  }

  /** Waits for the user's details, and requests them if this session hasn't done so yet. */
  async whenFetched(): Promise<void> {
    await (this.latest ?? this.fetchUserInfo());
  }

  private async fetch(): Promise<boolean | undefined> {
    const user = userUUID.get();
    const request = ++this.latestRequest;
    const answer = await this.api.fectchUserDetailsByUDID().catch(() => null);
    if (answer === undefined || user !== userUUID.get()) return undefined;
    // Ignore this answer if the answer to a later request has arrived before it.
    if (request < this.latestAnswer) return true;
    if (!answer?.body?.digitalIdentity) {
      this.documents.set({ totalAccountDocumentAssociated: null, hasVerifiedDocument: null });
      return false;
    }
    this.latestAnswer = request;
    const info = parseUserDetail(answer);
    const documents = listOf(info.digitalIdentity.identificationList);
    this.documents.set({
      totalAccountDocumentAssociated: documents.length,
      hasVerifiedDocument: documents.some((document) => document.documentVerified === true),
    });
    this.userInfo.set(info);
    await this.appStorage.setIntoStorage('user_account_data', JSON.stringify(info)).catch(console.error);
    if (user && isBrazeSet.get() !== 'true') this.engagement.setAppBoyData({ ...info, currentUserUUID: user });
    return true;
  }

  /** Restores the user's details after a reload, until they are loaded again. */
  private async restore(): Promise<void> {
    const user = userUUID.get();
    if (!user) return;
    const stored = await this.appStorage.getFromStorage('user_account_data');
    if (!stored || this.userInfo() || user !== userUUID.get()) return;
    // Parse the stored details like an answer of the back end. This adds the fields that an older version of the app
    // didn't store.
    this.userInfo.set(parseUserDetail({ body: unifyFieldTypes(JSON.parse(stored)) }));
  }
}
