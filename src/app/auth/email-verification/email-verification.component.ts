/*
 * Lets the user go on to the sign-in or request another mail. In countries that use Auth0, the
 * sign-in happens on Auth0's page, and the stored flag emailVerifyRetry records that the user was
 * sent there from here. If they come back while the flag is set, a popup reminds them to confirm
 * their address. Device builds learn of the return from a data event and browser builds from
 * entering the page again, and both call showRetryPopupForAuth0, which checks the flag.
 */
import { Component, OnDestroy, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewWillEnter } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { DataEventsService } from '@core/events/data-events.service';
import { SignInPages } from '@core/names/routes';
import { Auth0SignInService } from '@core/session/auth0-sign-in.service';
import { SessionEndService } from '@core/session/session-end.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { emailVerifyRetry } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { emailVerificationHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageData } from '@core/ui/page-entry';
import { AuthPageComponent } from '../auth-page/auth-page.component';

const registration = { journey: 'registration' };

/** Page that asks a new user to open the link in the confirmation mail. Its button opens the sign-in. */
@Component({
  selector: 'kelda-email-verification',
  imports: [AuthPageComponent, TranslatePipe],
  templateUrl: './email-verification.component.html',
  styleUrl: './email-verification.component.scss',
})
export class EmailVerificationComponent implements ViewWillEnter, OnDestroy {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(IdentityApiService);
  private readonly auth0 = inject(Auth0SignInService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly settings = inject(SETTINGS);
  private readonly tracking = inject(TrackingService);
  /**
   * Evaluated once when the page is built. It decides for goToLogin and goBack alike whether Auth0
   * or the app's own sign-in page is used.
   */
  private readonly isAuth0Country = inject(TokensService).validateAuth0UnaraCountries();
  private readonly frame = viewChild.required(AuthPageComponent);

  protected readonly parent = SignInPages.userName;
  protected readonly username = pageData(emailVerificationHandOver)().username;

  constructor() {
    // Listen for a failed sign-in at Auth0 only in device builds, where this page stays open meanwhile. Browsers load
    // the page again after the sign-in.
    if (this.settings.isBrowserBuild === 'true') return;
    // takeUntilDestroyed without an argument needs an injection context, so this subscription has
    // to be made in the constructor.
    this.dataEvents
      .getDataEvent('SHOW_AUTH0_RETRY_POPUP')
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(() => {
        // Clears the event once it is handled. If the stream emits this null, filter(Boolean)
        // drops it, so the reset can't open a second popup.
        this.dataEvents.setDataEvent('SHOW_AUTH0_RETRY_POPUP', null);
        void this.showRetryPopupForAuth0();
      });
  }

  ionViewWillEnter(): void {
    this.tracking.segmentTrack('Email Validation Loaded', registration);
    // Runs on every entry in browser builds. On a first visit the flag isn't set, so nothing
    // appears.
    if (this.settings.isBrowserBuild === 'true') void this.showRetryPopupForAuth0();
  }

  ngOnDestroy(): void {
    // Keeps the flag from outliving the page. Loading a new document in the browser doesn't run
    // this hook, so the flag is still there when the user returns from Auth0.
    emailVerifyRetry.remove();
  }

  protected async goToLogin(): Promise<void> {
    this.tracking.segmentTrack('Email Validation Requested', registration);
    if (!this.isAuth0Country) {
      await this.navigator.forward(SignInPages.userName);
      return;
    }
    // Has to be set before auth0Login, because a browser may leave this page during that call and
    // run nothing after it.
    emailVerifyRetry.set('true');
    await this.auth0.auth0Login();
  }

  protected async goBack(): Promise<void> {
    this.tracking.segmentTrack('Email Validation Requested', registration);
    if (!this.isAuth0Country) {
      await this.navigator.forward(SignInPages.userName);
      return;
    }
    // Going back is a deliberate exit, so the flag is removed before the logout and no reminder
    // follows.
    emailVerifyRetry.remove();
    await this.sessionEnd.logout();
  }

  protected async onResendVerificationCode(): Promise<void> {
    if (this.loading.isLoading()) return;
    const email = this.username;
    this.frame().hideAlert();
    // There are three outcomes. An exception shows the alert, a falsy answer ends quietly, and
    // only an accepted answer reaches the tracking and the popup below.
    try {
      const body = { email, country: this.settings.countryCode };
      // A function and not a started request, so that the call begins inside loading.during.
      const sending = () => this.api.sendEmailVerificationCode(body);
      if (!requireNotRefused(await this.loading.during('email-verification-2', sending))) return;
    } catch {
      this.frame().showAlert('error', 'EMAIL_VERIFICATION.ERROR_MESSAGE');
      return;
    }
    this.tracking.segmentTrack('Email Validation Submitted', registration);
    const title = 'Revisa tu correo electrónico';
    const text = `Te hemos enviado un mensaje a ${email}\nRevisa en tu correo las instrucciones para verificar tu cuenta.`;
    this.tracking.segmentTrack('Message Displayed', { message: title, message_type: text });
    // CANCELAR has no handler, so the user stays on this page and can request another mail. Only
    // CONTINUAR navigates.
    await this.alerts.presentCustomAlert(title, text, [
      { text: 'CANCELAR', role: 'cancel' },
      { text: 'CONTINUAR', handler: () => void this.navigator.forward(SignInPages.userName) },
    ]);
  }

  /** Tells the user to confirm their address if they return from Auth0's page without having done so. */
  private async showRetryPopupForAuth0(): Promise<void> {
    // The stored value is the text 'true', so a missing flag also ends here. The flag is cleared
    // by the OK button and not when the popup opens. If the popup goes away without OK, the
    // reminder stays due until goBack runs or the page is destroyed.
    if (emailVerifyRetry.get() !== 'true') return;
    await this.alerts.presentCustomAlert(
      'Necesitas validar tu correo electrónico para continuar',
      'Asegúrate de abrir tu correo y dar click en INGRESAR',
      [{ text: 'OK', handler: () => emailVerifyRetry.remove() }],
    );
  }
}
