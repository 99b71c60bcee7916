/*
 * Compares the stored id token with the kind of session in use, and for a mismatch shows one alert
 * and then clears the session.
 */
import { Injectable, inject } from '@angular/core';
import { decodeIdToken } from '@core/state/id-token';
import { SessionEndService } from '@core/session/session-end.service';
import { TokensService } from '@core/session/tokens.service';
import { cognitoUser, idToken, userType } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { notices } from './session-notices';

/** When the app starts, ends a session that was begun before the country moved its sign-in to Auth0. */
@Injectable({ providedIn: 'root' })
export class MovedSession {
  private readonly alerts = inject(AlertsService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly tokens = inject(TokensService);

  async endIfMoved(): Promise<void> {
    // Without a decoded token the claim is undefined too, so the method returns without an alert.
    const isFormerUser = decodeIdToken(idToken.get())?.['cognito:username'] !== undefined;
    if (!isFormerUser || !this.tokens.isAuth0Session() || userType.get() === 'HE') return;
    cognitoUser.set('true');
    const { title, message } = notices.movedToAuth0;
    const alert = await this.alerts.presentCustomAlert(title, message, [{ text: 'OK' }]);
    // Waits for the alert to close before clearing the session; the way it was closed doesn't
    // matter.
    await alert.onDidDismiss();
    await this.sessionEnd.clearSession({ sessionExpired: true });
  }
}
