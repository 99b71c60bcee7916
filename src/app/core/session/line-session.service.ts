import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { EngagementService } from '../analytics/engagement.service';
import { TrackingService } from '../analytics/tracking.service';
import { ZendeskService } from '../help/zendesk.service';
import { RouteNames } from '../names/routes';
import type { SessionTokens } from '../records/identity';
import { audience, userPhone, userType, userUUID } from '../storage/stored-keys';
import { endPasswordFlow } from './password-flow';
import { SavedUsernameService } from './saved-username.service';
import { SessionWriter } from './session-writer.service';
import { SignInRecordService } from './sign-in-record.service';

/** Opens a session that knows its user by their line alone: the network recognised it, or a code was sent to it. */
@Injectable({ providedIn: 'root' })
export class LineSessionService {
  private readonly engagement = inject(EngagementService);
  private readonly help = inject(ZendeskService);
  private readonly navigation = inject(NavController);
  private readonly record = inject(SignInRecordService);
  private readonly savedUsername = inject(SavedUsernameService);
  private readonly tracking = inject(TrackingService);
  private readonly writer = inject(SessionWriter);

  /** Rejects when the answer brings no session. `phone`: as it was typed, else the token names it. */
  async store(tokens: SessionTokens, type: 'HE' | 'OTP', phone?: string): Promise<void> {
    const claims = await this.writer.store(tokens, { newSession: true, keepUser: true });
    if (!claims) return;
    userType.set(type);
    // Who was to enter their password came in by the line again.
    endPasswordFlow();
    userPhone.set(phone ?? claims.phone);
    audience.set(claims.aud);
    await this.savedUsername.removeSavedUsername().catch(() => undefined);
  }

  async openDashboard(phone?: string): Promise<void> {
    this.engagement.initializeAppboy();
    this.record.setSegmentIdentityData(undefined, userUUID.get() ?? '', phone);
    this.tracking.segmentTrackWithAccountDetails('Login Succeeded', { journey: 'login' });
    this.help.callZendeskScript();
    await this.navigation.navigateForward(`/${RouteNames.dashboard}`);
  }
}
