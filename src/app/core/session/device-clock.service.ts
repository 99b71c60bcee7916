import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { TrackingService } from '../analytics/tracking.service';
import { tokenExpiry, tokenLocalRequestTime, tokenServerRequestTime } from '../storage/stored-keys';
import { AlertsService } from '../ui/alerts.service';

export const CLOCK_TEXT = 'REFRESH_TOKEN.AWS_ASYNC_TIME_MSG';

/** How back ends refuse what is signed at a time too far from theirs, and Auth0's client a token from such a time. */
const timeRefusal =
  /^(signature (expired|not yet current)|expiration time \(exp\) claim|not before time \(nbf\) claim)/i;

export function isRefusedForItsTime(failure: unknown): boolean {
  const { error, message } = failure as { error?: { message?: string } | null; message?: string };
  return timeRefusal.test(error?.message ?? message ?? '');
}

/** Tells a device whose clock is wrong from a session that has really expired. */
@Injectable({ providedIn: 'root' })
export class DeviceClockService {
  private readonly alerts = inject(AlertsService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private alertOpened = false;

  /**
   * Whether the clock runs so far ahead that the id token counted as expired when it came: renewing would not help.
   * With `skipArrival`, a token that has expired since counts, too.
   */
  chkTokenExpiredByAWSTime(skipArrival = false): boolean {
    const issued = Number(tokenServerRequestTime.get());
    const arrived = Number(tokenLocalRequestTime.get());
    const expiry = Number(tokenExpiry.get());
    if (!issued || !arrived || !expiry) return false;
    return arrived > issued && Date.now() > expiry && (skipArrival || arrived > expiry);
  }

  /** For a request that the back end refused because of its time; one alert at a time. */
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
