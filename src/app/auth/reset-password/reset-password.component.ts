/*
 * Finds out on entry whose password is to be replaced, then requests the mail for that address or
 * passes a phone number on to the service that handles codes. Whether the country uses Auth0
 * decides three things: where the user name comes from, which request is sent and where the user
 * goes afterwards. Without a user name the page has nothing to do and returns to its parent. Both
 * outcomes of the mail request end in the same kind of alert.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { isPhone } from '@core/accounts/phone-numbers';
import { IdentityApiService } from '@core/api/identity-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { SignInPages } from '@core/names/routes';
import { isInPasswordFlow, passwordPage } from '@core/session/password-flow';
import { TokensService } from '@core/session/tokens.service';
import { currentUser } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { resetPasswordHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { FooterComponent } from '@shared/footer/footer.component';
import { AuthPageComponent } from '../auth-page/auth-page.component';
import { ForgottenPasswordService } from '../forgotten-password.service';

/**
 * Requests the mail with which the user replaces a forgotten password. Users with a phone number get a one-time code
 * instead.
 */
@Component({
  selector: 'kelda-reset-password',
  imports: [AuthPageComponent, FooterComponent, TranslatePipe],
  templateUrl: './reset-password.component.html',
  styleUrl: './reset-password.component.scss',
})
export class ResetPasswordComponent implements ViewWillEnter {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(IdentityApiService);
  private readonly country = inject(CountryService);
  private readonly forgottenPassword = inject(ForgottenPasswordService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  /**
   * Read once when the page is created, so that the user name, the request and the way onwards all
   * follow the same answer.
   */
  private readonly isAuth0Country = inject(TokensService).validateAuth0UnaraCountries();
  private readonly frame = viewChild.required(AuthPageComponent);

  protected readonly parent = passwordPage();
  protected readonly address = signal('');
  protected readonly isPhone = computed(() => isPhone(this.address()));

  ionViewWillEnter(): void {
    // In countries with Auth0, signed-in users change their password here, so the user name comes from the session.
    // Other users have forgotten their password, and typed their user name on the previous page.
    const isOwn = this.isAuth0Country && !isInPasswordFlow();
    // The default keeps the address of an earlier entry if the page is entered again without data,
    // for example on the way back from a later page.
    const { userName = this.address() } = this.navigator.received(resetPasswordHandOver) ?? {};
    this.address.set((isOwn ? this.country.getClippedAccountNum(currentUser.get()) : userName) ?? '');
    // Replaces the address in the browser's history, so that the back button doesn't lead to this
    // empty page again.
    if (!this.address()) void this.navigator.root(this.parent, undefined, { replaceUrl: true });
  }

  protected async requestCode(): Promise<void> {
    if (this.loading.isLoading()) return;
    // Stands before the try, so a failure in there doesn't show the alert about the mail.
    if (this.isPhone()) return this.forgottenPassword.openReset(this.address());
    try {
      // A falsy answer ends the request without an alert. Only a thrown failure leads to the
      // catch.
      if (!(await this.loading.during('reset-password-1', () => this.send()))) return;
    } catch {
      return this.showAlert('Hubo un error', 'No pudimos enviarle el correo, inténtelo de nuevo más tarde.');
    }
    const text =
      `Te hemos enviado un mensaje a ${this.address()}\n` +
      'Revisa en tu correo las instrucciones para restablecer tu contraseña\n(incluyendo la carpeta de spam).';
    await this.showAlert('Revisa tu correo electrónico', text);
  }

  /**
   * Only the second request passes through requireNotRefused, which throws on a refusal. The
   * answer from Auth0 is returned as it came, and requestCode merely looks at whether there is
   * one.
   */
  private async send(): Promise<unknown> {
    if (this.isAuth0Country) return this.api.forgotAuth0Password(this.address());
    return requireNotRefused(await this.api.forgotPassword(this.address()));
  }

  /**
   * CANCELAR has no handler, so the user stays here and can request the mail again. CONTINUAR
   * leaves the page, after a failure as well.
   */
  private async showAlert(title: string, text: string): Promise<void> {
    await this.alerts.presentCustomAlert(title, text, [
      { text: 'CANCELAR', role: 'cancel' },
      { text: 'CONTINUAR', handler: () => this.handleContinueButtonAction() },
    ]);
  }

  private handleContinueButtonAction(): void {
    // These users came from a page to which they can return. The others go to the user name page
    // to sign in with their new password.
    if (this.isAuth0Country || isInPasswordFlow()) this.frame().goBack();
    else void this.navigator.forward(SignInPages.userName);
  }
}
