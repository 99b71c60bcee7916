/*
 * Takes the new password of a user whose earlier sign-in left a challenge and a session, and sends
 * all of these through the same userLogin call that a sign-in uses. An accepted answer goes to
 * handleLoginSuccess, which completes the sign-in. A call that throws goes to leadOn, which picks
 * the next page from the back end's code or falls back to an alert here. The alert belongs to the
 * surrounding AuthPageComponent, so it is shown and hidden through the frame.
 */
import type { HttpErrorResponse } from '@angular/common/http';
import { Component, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import type { ViewWillLeave } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { BrowserService } from '@core/browser/browser.service';
import { passwordValidator } from '@core/format/validators';
import { statusOf } from '@core/format/values';
import { RouteNames, SignInPages } from '@core/names/routes';
import { AuthUserService } from '@core/session/auth-user.service';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { SETTINGS } from '@core/settings';
import { rememberCheck } from '@core/storage/stored-keys';
import { createPasswordHandOver, emailVerificationHandOver, loginHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageData } from '@core/ui/page-entry';
import { PasswordComponent } from '@shared/password/password.component';
import { AuthPageComponent } from '../auth-page/auth-page.component';
import { ForgottenPasswordService } from '../forgotten-password.service';

const login = { journey: 'login' };
/**
 * Handed to the sign-in page as errorMessage after LOGIN:ERR3. This is finished text, unlike the
 * translation key that showFailure uses.
 */
const TEMPORARY_ENDED =
  'No se ha podido actualizar tu contraseña. Intente de nuevo ingresar con la contraseña temporal.';

/** Lets a user who signed in with a temporary password choose a new one, and signs them in. */
@Component({
  selector: 'kelda-create-password',
  imports: [AuthPageComponent, PasswordComponent, ReactiveFormsModule, TranslatePipe],
  templateUrl: './create-password.component.html',
  styleUrl: './create-password.component.scss',
})
export class CreatePasswordComponent implements ViewWillLeave {
  private readonly api = inject(IdentityApiService);
  private readonly authUser = inject(AuthUserService);
  private readonly browser = inject(BrowserService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly device = inject(DeviceIdentityService);
  private readonly forgottenPassword = inject(ForgottenPasswordService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly tracking = inject(TrackingService);
  private readonly frame = viewChild.required(AuthPageComponent);

  protected readonly parent = SignInPages.userName;
  /**
   * The trailing call reads the handed-over data once, while the component is built. A submission
   * repeated after an error therefore sends the same challenge and session again.
   */
  private readonly pageData = pageData(createPasswordHandOver)();
  protected readonly password = new FormControl('', {
    nonNullable: true,
    validators: [Validators.required, passwordValidator],
  });
  /**
   * Undefined until the control reports its first change, because statusChanges doesn't emit on
   * subscription. The empty field is invalid at that time, so a falsy value fits.
   */
  protected readonly isValid = toSignal(this.password.statusChanges.pipe(map((status) => status === 'VALID')));

  ionViewWillLeave(): void {
    // Ionic can keep a page alive after the user leaves it, so the typed password is cleared here.
    // The control is non-nullable and goes back to an empty string, not null.
    this.password.reset();
    this.frame().hideAlert();
  }

  protected async submit(): Promise<void> {
    // Checked here as well, so that a form sent twice or sent while something is loading starts no
    // second request.
    if (this.password.invalid || this.loading.isLoading()) return;
    this.frame().hideAlert();
    const { email: username = '', challengeName, session } = this.pageData;
    // The device id is left out only if the stored choice is exactly 'false'. If nothing was
    // stored, the id is sent.
    const body = {
      username,
      password: this.password.value,
      challengeName,
      country: this.country,
      session,
      ...(rememberCheck.get() === 'false' ? {} : { deviceId: this.device.getDeviceId() }),
    };
    this.tracking.segmentTrack('Missing Password Submitted', login);
    // The catch is inside the callback, so the loading state also covers the navigation that
    // leadOn starts after an error.
    await this.loading.during('create-password-1', async () => {
      try {
        // A falsy result ends the submission quietly, with no alert and no navigation. Anything
        // thrown here goes to leadOn.
        const answer = requireNotRefused(await this.api.userLogin(body));
        if (!answer) return;
        this.tracking.segmentTrack('Missing Password Created', login);
        const end = await this.authUser.handleLoginSuccess(answer, 'EL', 'login', { username });
        if (end === 'failed') this.showFailure();
      } catch (failure) {
        // The cast checks nothing at run time. An error without status 401 gets no code in leadOn
        // and ends in the general alert.
        await this.leadOn(failure as HttpErrorResponse, username);
      }
    });
  }

  protected openWebview(): void {
    void this.browser.openTermsandConditions();
  }

  private async leadOn({ status, error }: HttpErrorResponse, username: string): Promise<void> {
    // A code counts only together with status 401. For example, 401 with LOGIN:ERR1 opens the
    // e-mail verification, whereas 500 with the same code shows the alert.
    const code = status === 401 ? statusOf(error)?.code : undefined;
    if (code === 'LOGIN:ERR1') {
      const page = `${SignInPages.userName}/${RouteNames.emailVerification}`;
      await this.navigator.forward(page, emailVerificationHandOver.of({ username }));
    } else if (code === 'LOGIN:ERR2') {
      // openReset decides by itself between the phone and the e-mail way, so the user name is
      // passed on as it is.
      await this.forgottenPassword.openReset(username);
    } else if (code === 'LOGIN:ERR3') {
      await this.navigator.forward(SignInPages.userName, loginHandOver.of({ errorMessage: TEMPORARY_ENDED }));
    } else {
      this.showFailure();
    }
  }

  private showFailure(): void {
    this.frame().showAlert('error', 'EMAIL_VERIFICATION.ERROR_MESSAGE');
  }
}
