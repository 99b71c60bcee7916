import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { TrackingService } from '../analytics/tracking.service';
import { tokenExpiry, tokenLocalRequestTime, tokenServerRequestTime } from '../storage/stored-keys';
import { AlertsService } from '../ui/alerts.service';

export const CLOCK_TEXT = 'REFRESH_TOKEN.AWS_ASYNC_TIME_MSG';

/**
 * Matches error messages that are caused by a wrong clock of the device: a back end refuses the signature of a request,
 * or Auth0's client refuses a token, because the two clocks differ too much.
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
   * Tells whether the device's clock runs so far ahead that the id token already counted as expired when it arrived. A
   * renewal would not help then. If `skipArrival` is true, it is enough that the token counts as expired now.
   */
  chkTokenExpiredByAWSTime(skipArrival = false): boolean {
    const issued = Number(tokenServerRequestTime.get());
    const arrived = Number(tokenLocalRequestTime.get());
    const expiry = Number(tokenExpiry.get());
    if (!issued || !arrived || !expiry) return false;
    return arrived > issued && Date.now() > expiry && (skipArrival || arrived > expiry);
  }

  /**
   * Tells the user that the device's clock is wrong, after a back end has refused a request for that reason. Only one
   * such alert is open at a time.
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
