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

/**
 * Opens the session of a user who signs in by their line: the network has recognised the line, or a one-time code was
 * sent to it.
 */
@Injectable({ providedIn: 'root' })
export class LineSessionService {
  private readonly engagement = inject(EngagementService);
  private readonly help = inject(ZendeskService);
  private readonly navigation = inject(NavController);
  private readonly record = inject(SignInRecordService);
  private readonly savedUsername = inject(SavedUsernameService);
  private readonly tracking = inject(TrackingService);
  private readonly writer = inject(SessionWriter);

  /**
   * Stores the tokens of the session. Rejects if there is no id token. `phone` is the phone number that the user typed.
   * If it is missing, the number in the token is stored.
   */
  async store(tokens: SessionTokens, type: 'HE' | 'OTP', phone?: string): Promise<void> {
    const claims = await this.writer.store(tokens, { newSession: true, keepUser: true });
    if (!claims) return;
    userType.set(type);
    // Record that the user isn't entering a password any more, because they have signed in by their line instead.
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
