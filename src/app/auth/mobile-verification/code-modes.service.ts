import { Injectable, inject } from '@angular/core';
import type { CodePurpose } from '@core/ui/hand-overs';
import { AccountCodesService } from './account-codes.service';
import type { CodeMode } from './code-mode';
import { LinkLineCodeService } from './link-line-code.service';
import { SignInCodeService } from './sign-in-code.service';

@Injectable({ providedIn: 'root' })
export class CodeModesService {
  private readonly accounts = inject(AccountCodesService);
  private readonly lines = inject(LinkLineCodeService);
  private readonly signIn = inject(SignInCodeService);

  modeFor(purpose: CodePurpose): CodeMode {
    switch (purpose.mode) {
      case 'signIn':
        return this.signIn.modeFor(purpose);
      case 'linkLine':
        return this.lines.modeFor(purpose);
      case 'setPassword':
        return this.accounts.setPasswordMode(purpose);
      case 'secondStep':
        return this.accounts.secondStepMode(purpose);
      case 'confirmSignUp':
        return this.accounts.confirmSignUpMode(purpose);
    }
  }
}
