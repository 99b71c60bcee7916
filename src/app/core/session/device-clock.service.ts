import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { TrackingService } from '../analytics/tracking.service';
import { tokenExpiry, tokenLocalRequestTime, tokenServerRequestTime } from '../storage/stored-keys';
import { AlertsService } from '../ui/alerts.service';

export const CLOCK_TEXT = 'REFRESH_TOKEN.AWS_ASYNC_TIME_MSG';

/**
 * Matches error messages that are caused by a wrong clock: a back end refuses a signature, or Auth0's client refuses a
 * token, because its time is too far from theirs.
 */
const timeRefusal =
  /^(signature (expired|not yet current)|expiration time \(exp\) claim|not before time \(nbf\) claim)/i;

export function isRefusedForItsTime(failure: unknown): boolean {
  const { error, message } = failure as { error?: { message?: string } | null; message?: string };
  return timeRefusal.test(error?.message ?? message ?? '');
}

/** Distinguishes a wrong clock of the device from a session that has really expired. */
@Injectable({ providedIn: 'root' })
export class DeviceClockService {
  private readonly alerts = inject(AlertsService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private alertOpened = false;

  /**
   * Tells whether the device's clock runs so far ahead that the id token counted as expired on arrival. A renewal would
   * not help then. With `skipArrival`, a token that has expired since then counts, too.
   */
  chkTokenExpiredByAWSTime(skipArrival = false): boolean {
    const issued = Number(tokenServerRequestTime.get());
    const arrived = Number(tokenLocalRequestTime.get());
    const expiry = Number(tokenExpiry.get());
    if (!issued || !arrived || !expiry) return false;
    return arrived > issued && Date.now() > expiry && (skipArrival || arrived > expiry);
  }

  /**
   * Shows an alert about the clock after a back end has refused a request because of its time. Only one alert is open
   * at a time.
   */
  async presentAWSTimeAlert(): Promise<void> {
    if (this.alertOpened || this.chkTokenExpiredByAWSTime()) return;
    this.alertOpened = true;
    this.setInvalidSignatureTrack();
    try {
      const alert = await this.alerts.presentCustomAlert('', this.translate.instant(CLOCK_TEXT), [{ text: 'Ok' }]);
      await alert.onDidDismiss();
    } finally {
      this.alertOpened = false;
    }
  }

  setInvalidSignatureTrack(): void {
    this.tracking.segmentTrack('Message Displayed', {
      error_event: 'Invalid signature',
      message: this.translate.instant(CLOCK_TEXT),
      event_type: 'error',
    });
  }
}
