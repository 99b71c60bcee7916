import { Component, computed, effect, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { Router } from '@angular/router';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { RouteNames, SignInPages, decodedPath } from '@core/names/routes';
import { OtpLockService } from '@core/session/otp-lock.service';
import { AlertsService } from '@core/ui/alerts.service';
import { BackButtonService } from '@core/ui/back-button.service';
import { codePageHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { pageData } from '@core/ui/page-entry';
import { PageTitles } from '@core/ui/page-titles';
import { PageService } from '@core/ui/page.service';
import { lengthOf, validatorsOf } from '@shared/forms/configured-field';
import { KeldaOnlyNumberDirective } from '@shared/forms/only-number.directive';
import { AuthPageComponent } from '../auth-page/auth-page.component';
import { CodeRefused } from './code-mode';
import { CodeModesService } from './code-modes.service';

/** Page on which the user types a one-time code. The previous page passes on what the code is for. */
@Component({
  selector: 'kelda-mobile-verification',
  imports: [AuthPageComponent, KeldaOnlyNumberDirective, ReactiveFormsModule, TranslatePipe],
  templateUrl: './mobile-verification.component.html',
  styleUrl: './mobile-verification.component.scss',
})
export class MobileVerificationComponent implements ViewWillEnter, ViewWillLeave {
  private readonly alerts = inject(AlertsService);
  private readonly backButton = inject(BackButtonService);
  private readonly loading = inject(LoadingService);
  private readonly otpLock = inject(OtpLockService);
  private readonly page = inject(PageService);
  private readonly frame = viewChild.required(AuthPageComponent);

  protected readonly mode = inject(CodeModesService).modeFor(pageData(codePageHandOver)());
  /** Page that the back button opens if the app was started on this page. */
  protected readonly parent = parentOf(decodedPath(inject(Router).url));

  protected readonly code = new FormControl('', { nonNullable: true });
  protected readonly maxLength = lengthOf(this.mode.field, 'maxLength') ?? null;
  protected readonly isValid = toSignal(this.code.statusChanges.pipe(map(() => this.code.valid)));
  private readonly isChecking = signal(false);
  protected readonly canVerify = computed(() => this.isValid() && !this.isChecking());

  constructor() {
    effect(() => {
      this.code.setValidators(validatorsOf(this.mode.field));
      this.code.updateValueAndValidity();
    });
  }

  ionViewWillEnter(): void {
    this.page.setPageTitle(PageTitles[this.mode.pageTitle]);
    this.backButton.preventBackNavigationAndroid();
  }

  ionViewWillLeave(): void {
    this.backButton.unsubscribeAndroidBackPrevent();
  }

  protected async onVerify(): Promise<void> {
    const { mode } = this;
    if (!this.canVerify()) return;
    this.isChecking.set(true);
    await this.work('verification-1', () => mode.verify(this.code.value));
    this.isChecking.set(false);
  }

  protected async onResendOtp(): Promise<void> {
    const { resend } = this.mode;
    if (!resend || this.loading.isLoading()) return;
    if (this.otpLock.isLocked(resend.number)) return this.otpLock.showResendOTPErrorModal();
    const isSent = await this.work('verification-2', resend.send);
    if (!isSent) return;
    this.otpLock.setIntervalForOTP(resend.number);
    const buttons = [{ text: 'OK' }];
    await this.alerts.presentCustomAlert('Hemos enviado un nuevo código', 'Por favor verifica tu teléfono.', buttons);
  }

  /** Runs a request, and shows its error. Returns true if it succeeded. */
  private async work(tag: string, work: () => Promise<void>): Promise<boolean> {
    this.frame().hideAlert();
    try {
      await this.loading.during(tag, work);
      return true;
    } catch (failure) {
      const { text, emptiesField } = failure instanceof CodeRefused ? failure : new CodeRefused();
      if (emptiesField) this.code.setValue('');
      this.frame().showAlert('error', text);
      return false;
    }
  }
}

function parentOf(path: string): string {
  // The sign-in page also opens this page, for new users who haven't confirmed their phone number. The back button then
  // leads to the page for the user name.
  if (path.endsWith(`/${RouteNames.confirm_phone_registration}`)) return SignInPages.userName;
  return path.slice(0, path.lastIndexOf('/')) || SignInPages.methods;
}
