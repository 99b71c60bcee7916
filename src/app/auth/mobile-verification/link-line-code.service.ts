import { Injectable, inject } from '@angular/core';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { TrackingService } from '@core/analytics/tracking.service';
import { AccountsApiService } from '@core/api/accounts-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { AccountLinkingService } from '@core/session/account-linking.service';
import { OtpLockService } from '@core/session/otp-lock.service';
import { SETTINGS } from '@core/settings';
import type { BackendAction } from '@core/records/backend';
import type { LinkConfirmation } from '@core/records/linking';
import type { CodePurpose } from '@core/ui/hand-overs';
import { type CodeMode, CodeRefused, NOT_SENT, defaultTexts, resendTexts } from './code-mode';

// Texts, field and buttons for parts that the back end's template lacks. Without them, the user couldn't send the code.
const usualTexts: NonNullable<LinkConfirmation['optRequired']> = {
  title: defaultTexts.title,
  description: 'SMS enviado a',
};
const usualActions: Record<'confirm' | 'requestOtp', BackendAction> = {
  confirm: { show: true, label: defaultTexts.verifyLabel },
  requestOtp: { show: true, description: resendTexts.label, label: resendTexts.link },
};

/**
 * Provides texts and requests for the page on which signed-in users type a one-time code to link a line. The texts come
 * from the back end.
 */
@Injectable({ providedIn: 'root' })
export class LinkLineCodeService {
  private readonly api = inject(AccountsApiService);
  private readonly country = inject(SETTINGS).countryCode.toLowerCase();
  private readonly linking = inject(AccountLinkingService);
  private readonly otpLock = inject(OtpLockService);
  private readonly tracking = inject(TrackingService);

  modeFor({ phoneNumber, countryCode, form }: Extract<CodePurpose, { mode: 'linkLine' }>): CodeMode {
    const { title, description, forms, actions } = form?.optRequired ?? usualTexts;
    const confirm = actions?.confirm ?? usualActions.confirm;
    const requestOtp = actions?.requestOtp ?? usualActions.requestOtp;
    const line = { country: this.country, phone: countryCode + phoneNumber };
    return {
      pageTitle: 'addServicesVerification',
      title,
      sentTo: [description, countryCode, phoneNumber].filter(Boolean).join(' '),
      field: forms?.otp ?? defaultTexts.field,
      verifyLabel: confirm.show ? confirm.label || defaultTexts.verifyLabel : undefined,
      resend: requestOtp.show
        ? {
            label: requestOtp.description,
            link: requestOtp.label,
            number: phoneNumber,
            send: () => this.sendAgain(line),
          }
        : undefined,
      verify: (code) => this.verify({ ...line, code }),
    };
  }

  private async verify(body: { country: string; phone: string; code: string }): Promise<void> {
    this.tracking.segmentTrack('Add a New Service Submitted');
    let answer;
    try {
      answer = await this.api.validateOTPMobileAccount(body);
      // Accept a value in `data.data` as success, because some back ends report in this way that the line was linked.
      const isLinked = (answer as { data?: { data?: unknown } | null } | undefined)?.data?.data;
      if (!isLinked) requireNotRefused(answer);
    } catch (failure) {
      this.tracking.segmentTrack('Service Added Failed', getErrorSegmentObject(failure));
      throw new CodeRefused(codeOf(failure) === 'ERR415' ? 'MOBILE_VERIFICATION.ERR415' : undefined);
    }
    if (!answer) return;
    this.otpLock.setIntervalForOTP('');
    this.tracking.segmentTrack('Service Added Completed');
    await this.linking.finishLinking(answer.body);
  }

  private async sendAgain(line: { country: string; phone: string }): Promise<void> {
    const journey = 'account linking';
    this.tracking.segmentTrack('OTP Resend Request', { journey, otp_channel: 'SMS' });
    const sending = this.api.sendOTPForAccountLinking(line);
    await sending.then(requireNotRefused).catch(() => {
      throw new CodeRefused(NOT_SENT);
    });
  }
}

function codeOf(failure: unknown): string | undefined {
  const { errors } = (failure as { error?: { errors?: { errorCode?: string }[] } | null }).error ?? {};
  return Array.isArray(errors) ? errors[0]?.errorCode : undefined;
}
