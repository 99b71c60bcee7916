import { Injectable, computed, inject } from '@angular/core';
import { EngagementService } from '../analytics/engagement.service';
import { IdentityApiService } from '../api/identity-api.service';
import { inOneKind } from '../api/one-kind';
import { EventsService } from '../events/events.service';
import { listOf } from '../format/values';
import type { ParsedUserDetail } from '../records/identity';
import { AppStorageService } from '../storage/app-storage.service';
import { isBrazeSet, userUUID } from '../storage/stored-keys';
import { SessionState } from '../state/session-state';
import { parseUserDetail } from './user-detail';

/** Without an answer nothing is known of them. */
export interface DocumentSummary {
  totalAccountDocumentAssociated: number | null;
  hasVerifiedDocument: boolean | null;
}

/** Who is signed in, as the identity back end knows them. Whoever changed the user publishes "user_accounts_refresh". */
@Injectable({ providedIn: 'root' })
export class UserInfoService {
  private readonly api = inject(IdentityApiService);
  private readonly appStorage = inject(AppStorageService);
  private readonly engagement = inject(EngagementService);
  private readonly session = inject(SessionState);

  readonly userInfo = this.session.value<ParsedUserDetail>();
  /** The account list brings the name before the user's details come. */
  readonly givenName = this.session.value<string>();
  private readonly documents = this.session.value<DocumentSummary>();
  /** None until the user was read in this visit. */
  readonly documentSummary = this.documents.asReadonly();
  /** The first name, for greetings. */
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
   * Never throws. Says whether the user is now as the back end has them: without an answer they stay as known, and only
   * the summary of the documents is empty. Nothing, when the session ended meanwhile.
   */
  fetchUserInfo(): Promise<boolean | undefined> {
    return (this.latest = this.fetch());
  }

  /** Asks for them once a session, whatever the answer. */
  async whenFetched(): Promise<void> {
    await (this.latest ?? this.fetchUserInfo());
  }

  private async fetch(): Promise<boolean | undefined> {
    const user = userUUID.get();
    const request = ++this.latestRequest;
    const answer = await this.api.fectchUserDetailsByUDID().catch(() => null);
    if (answer === undefined || user !== userUUID.get()) return undefined;
    // A later question was answered before: it knows better.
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

  /** After a reload, until the details are fetched anew. */
  private async restore(): Promise<void> {
    const user = userUUID.get();
    if (!user) return;
    const stored = await this.appStorage.getFromStorage('user_account_data');
    if (!stored || this.userInfo() || user !== userUUID.get()) return;
    // Read anew: an older version knew fewer fields.
    this.userInfo.set(parseUserDetail({ body: inOneKind(JSON.parse(stored)) }));
  }
}
