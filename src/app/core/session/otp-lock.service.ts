import { Injectable, inject, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { SETTINGS } from '../settings';
import { AlertsService } from '../ui/alerts.service';
import { stopwatch } from '../ui/when-page-visible';

export interface OtpTimerState {
  /** True while the user can't request another one-time code. */
  resendOTPTimerStatus: boolean;
  /** Seconds since the last one-time code was requested. */
  resendOTPTimer: number;
  /** Phone number or user name that has to wait for another one-time code. */
  msisdn: string | number;
}

const limitOf = (flow?: 'paymentflow') => (flow === 'paymentflow' ? 10 : 30);

/**
 * Makes users wait before they can request another one-time code. Only the phone number or user name that was used last
 * has to wait.
 */
@Injectable({ providedIn: 'root' })
export class OtpLockService {
  private readonly alerts = inject(AlertsService);
  private readonly translate = inject(TranslateService);
  private readonly country = inject(SETTINGS).countryCode;
  private interval?: ReturnType<typeof setInterval>;

  readonly otpTimerObject = signal<OtpTimerState>({ resendOTPTimerStatus: false, resendOTPTimer: 0, msisdn: 0 });

  isLocked(msisdn: string | number): boolean {
    const lock = this.otpTimerObject();
    return lock.resendOTPTimerStatus && String(lock.msisdn) === String(msisdn);
  }

  /**
   * Prevents requests for another one-time code for this phone number or user name during some seconds. If `msisdn` is
   * empty, nobody has to wait any longer.
   */
  setIntervalForOTP(msisdn: string | number, flow?: 'paymentflow'): void {
    clearInterval(this.interval);
    // Don't count the ticks of the timer, because phones stop timers in the background.
    const passed = stopwatch();
    this.otpTimerObject.set({ resendOTPTimerStatus: true, resendOTPTimer: 0, msisdn });
    this.interval = setInterval(() => {
      const seconds = Math.round(passed() / 1000);
      const locked = seconds < limitOf(flow);
      if (!locked) clearInterval(this.interval);
      this.otpTimerObject.set({ resendOTPTimerStatus: locked, resendOTPTimer: locked ? seconds : 0, msisdn });
    }, 1000);
  }

  showResendOTPErrorModal(flow?: 'paymentflow'): Promise<void> {
    const seconds = limitOf(flow) - this.otpTimerObject().resendOTPTimer;
    return this.alerts.presentSimpleAlert(
      this.translate.instant('MOBILE_VERIFICATION.TRANSACTION_PROGRESS', { seconds }),
    );
  }

  /** Creates the body of a request for a one-time code. */
  prepareSendOTPObj(phone: string): { phone: string; country: string } {
    return { phone, country: this.country };
  }
}
