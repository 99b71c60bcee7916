import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { RefusedInAnswer } from '@core/api/verdict';
import { returnErrorTextFromErrorResponse } from '@core/format/values';
import type { SignInFlow } from '@core/state/sign-in-flows';
import { NewPasswordService } from '@core/session/new-password.service';
import type { SetPasswordRequest } from '@core/session/set-password.service';
import { PageVisitService } from '@core/ui/page-visit.service';
import { LoadingService } from '@core/ui/loading.service';
import { type CodeQuestion, CodeQuestionService, sixDigitCode } from '@shared/verify-code/code-question.service';

/**
 * Turns a session without a password into a full one. The user enters their password, and a one-time code if needed.
 */
@Injectable({ providedIn: 'root' })
export class PasswordConfirmationService {
  private readonly codes = inject(CodeQuestionService);
  private readonly pageVisit = inject(PageVisitService);
  private readonly loading = inject(LoadingService);
  private readonly newPassword = inject(NewPasswordService);
  private readonly translate = inject(TranslateService);

  /**
   * Sends the password that the user has entered. If needed, also asks for a one-time code that is sent to `phone`.
   * Returns true if the session is now a full one, and false if the user enters no code or the session has ended.
   * Rejects if the back end refuses the password.
   */
  async confirm(request: SetPasswordRequest, flow: SignInFlow, phone: string): Promise<boolean> {
    const page = this.pageVisit.leaveSignal;
    const needsCode = await this.loading.during('he-login-1', () => this.newPassword.needsCode(request));
    if (needsCode === undefined) return false;
    if (!needsCode) return this.loading.during('he-login-2', () => this.newPassword.set(request, flow));

    const title = this.translate.instant('VERIFY_CODE.TITLE1', { msisdn: phone });
    const question: CodeQuestion<boolean | undefined> = {
      template: sixDigitCode(title, 'VERIFY_CODE.SUBTITLE2'),
      submit: (code) => this.newPassword.set(request, flow, code, 'Login with Email'),
      resend: () => this.sendAgain(request),
      refusal: textOf('VERIFY_CODE.ERRORTEXT'),
      resendRefusal: textOf('SALDO_TRANSFER.RE_SEND_FAIL'),
    };
    const result = await this.codes.ask(question, page);
    return result?.answer === true;
  }

  private async sendAgain(request: SetPasswordRequest): Promise<void> {
    if ((await this.newPassword.needsCode(request)) === false) throw new RefusedInAnswer({ success: false });
  }
}

const textOf = (usual: string) => (failure: unknown) =>
  returnErrorTextFromErrorResponse(failure) === 'SET-PASSWORD:ERR4' ? 'ERROR_MESSAGES.DEFAULT_ERROR_MSG' : usual;
