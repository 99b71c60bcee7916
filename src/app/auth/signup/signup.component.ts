/*
 * Registers a new user with name, e-mail address or phone number, and password, and serves the
 * same form to a user in the password flow, who already has a session. The signal ownNumber tells
 * the two cases apart: undefined means a new user, and a string, even an empty one, means the
 * password flow. Entering the page sets it, and the user name check, the choice of request and the
 * way to the sign-in page all read it. SignupService sends the request and opens the next page,
 * while this class shows the alerts if that fails.
 */
import { Component, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, type ValidatorFn, Validators } from '@angular/forms';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { CountryService } from '@core/accounts/country.service';
import { SegmentService } from '@core/analytics/segment.service';
import { BrowserService } from '@core/browser/browser.service';
import { noWhitespaceValidator, passwordRule, passwordValidator } from '@core/format/validators';
import { returnErrorTextFromErrorResponse } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import { SignInPages } from '@core/names/routes';
import { Auth0SignInService } from '@core/session/auth0-sign-in.service';
import { isInPasswordFlow } from '@core/session/password-flow';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { SessionEndService } from '@core/session/session-end.service';
import { SignInRecordService } from '@core/session/sign-in-record.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { currentUser, heOtpPhone, userPhone } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { loginHandOver, signUpHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { OnePress } from '@shared/forms/one-press';
import { PasswordComponent } from '@shared/password/password.component';
import { AuthPageComponent } from '../auth-page/auth-page.component';
import { UserName } from '../user-name/user-name';
import { UserNameComponent } from '../user-name/user-name.component';
import { SignupService } from './signup.service';

/**
 * Validators.required accepts a name of spaces, because its length isn't zero. The second
 * validator is there for that case.
 */
const required = [Validators.required, noWhitespaceValidator];

/** Page for new users to register. Users who signed in without a password can create one here. */
@Component({
  selector: 'kelda-signup',
  imports: [AuthPageComponent, PasswordComponent, ReactiveFormsModule, TranslatePipe, UserNameComponent],
  providers: [UserName],
  templateUrl: './signup.component.html',
  styleUrl: './signup.component.scss',
})
export class SignupComponent implements ViewWillEnter, ViewWillLeave {
  private readonly alerts = inject(AlertsService);
  private readonly auth0 = inject(Auth0SignInService);
  private readonly browser = inject(BrowserService);
  private readonly country = inject(CountryService);
  private readonly signInWay = inject(SignInWayService);

  private readonly navigator = inject(NavigatorService);
  private readonly record = inject(SignInRecordService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly settings = inject(SETTINGS);
  private readonly signup = inject(SignupService);
  private readonly tokens = inject(TokensService);
  private readonly userName = inject(UserName);
  /**
   * A required view child throws if it is read before the view exists, so read it only in page
   * events and handlers, not in the constructor.
   */
  private readonly frame = viewChild.required(AuthPageComponent);

  protected readonly parent = SignInPages.methods;
  protected readonly asksDataConsent = countryRules[this.settings.countryCode].features.includes('dataConsent');
  /**
   * Read once, when the page is created. It is empty if the previous page handed nothing over.
   */
  private readonly currentEmail = this.navigator.received(signUpHandOver)?.email ?? '';
  /**
   * Phone number of a user who signed in without a password. They can replace it with an e-mail address, but not with
   * another number.
   */
  private readonly ownNumber = signal<string | undefined>(undefined);
  private readonly press = new OnePress();

  protected readonly signupForm = new FormGroup({
    firstName: new FormControl('', { nonNullable: true, validators: required }),
    lastName: new FormControl('', { nonNullable: true, validators: required }),
    email: this.userName.control,
    password: new FormControl('', { nonNullable: true, validators: [Validators.required, passwordValidator] }),
  });
  /**
   * Without an initial value the signal is undefined until the form first reports a status, so the
   * template has to treat undefined like false.
   */
  protected readonly isValid = toSignal(this.signupForm.statusChanges.pipe(map((status) => status === 'VALID')));
  protected readonly passwordRule = passwordRule;
  /**
   * This listens to all control events and not only to value changes, so a change of the dirty or
   * touched state counts too. An empty field that the user hasn't edited isn't dirty and therefore
   * not reported as weak.
   */
  protected readonly isPasswordWeak = toSignal(
    this.signupForm.controls.password.events.pipe(map(({ source }) => source.dirty && source.invalid)),
  );

  constructor() {
    // UserName is provided by this component, so these rules hold for this page's instance and
    // don't affect other pages.
    this.userName.rules.set({ required: true, minLength: 5 });
    const isOwn: ValidatorFn = ({ value }) => {
      const own = this.ownNumber();
      return own === undefined || !/^\d+$/.test(value) || value === own ? null : { inValidMsisdn: true };
    };
    this.userName.checks.set([isOwn]);
    inject(SegmentService).setPage({ name: 'Signup Page', version: this.settings.appVersion });
  }

  ionViewWillEnter(): void {
    if (!isInPasswordFlow()) {
      heOtpPhone.remove();
      this.ownNumber.set(undefined);
      if (/^\d+$|@/.test(this.currentEmail)) this.userName.control.setValue(this.currentEmail);
      return;
    }
    // A number that was stored on an earlier visit wins. Otherwise it is derived from the stored
    // phone or, if there is none, from the current user, and then stored, so that the next visit
    // finds the same number.
    const number = heOtpPhone.get() ?? this.country.getClippedAccountNum(userPhone.get() ?? currentUser.get());
    heOtpPhone.set(number);
    // The empty string instead of undefined keeps the user in the password flow when no number is
    // known. The signal is set before the control, because the check of the user name compares the
    // input with it.
    this.ownNumber.set(number ?? '');
    this.userName.control.setValue(number ?? '');
  }

  ionViewWillLeave(): void {
    // Ionic can keep a page alive after the user leaves it, so the typed password and an old alert
    // would otherwise still be there on return.
    this.signupForm.reset();
    this.frame().hideAlert();
  }

  protected submit(): void {
    // An invalid form is ignored here too, so the method doesn't depend on the template to disable
    // the button.
    if (this.signupForm.valid) void this.press.run(() => this.makeAccount());
  }

  protected async goToLogin(): Promise<void> {
    if (this.tokens.validateAuth0UnaraCountries()) {
      // The open session has to end first, because the sign-in at Auth0 opens a new one.
      if (this.ownNumber() !== undefined) await this.sessionEnd.clearSession({ signsInAnew: true });
      return this.auth0.auth0Login();
    }
    // A user in the password flow has an open session, which must have ended before the user name
    // page opens. Only a new user takes the e-mail address along.
    if (this.ownNumber() !== undefined) {
      await this.sessionEnd.clearSession({ callerOpensNextPage: true });
      await this.navigator.forward(SignInPages.userName);
      return;
    }
    await this.navigator.forward(SignInPages.userName, loginHandOver.of({ email: this.currentEmail }));
  }

  protected openTerms(): void {
    void this.browser.openTermsandConditions();
  }

  protected openDataPrivacyURL(): void {
    void this.browser.openTermsandConditions(this.settings.dataPrivacyUrl);
  }

  private async makeAccount(): Promise<void> {
    this.frame().hideAlert();
    const { firstName, lastName, password } = this.signupForm.getRawValue();
    // The normalized name is used for the record, the request and the remembered user name, so
    // that all three agree.
    const username = this.userName.normalized.trim();
    const { isPhone } = this.userName;
    // The name and the provider are recorded before the request, because the service may open the
    // next page before it returns.
    this.signInWay.setUserName(username);
    this.record.setAuthenticationProvider(isPhone ? 'phone' : 'email', 'norvoId');
    const request = {
      password: password.trim(),
      party: { givenName: firstName.trim(), familyName: lastName.trim() },
      appCountry: this.settings.countryCode.toLowerCase(),
      ...(isPhone ? { phone: username } : { email: username }),
    };
    // Read before the request starts, so that the choice between the two calls and the number
    // passed on come from the same value.
    const ownNumber = this.ownNumber();
    try {
      await (ownNumber === undefined ? this.signup.signUp(request) : this.signup.setPassword(request, ownNumber));
    } catch (failure) {
      // Every failure is tracked and shows the general message. Only the code for an address that
      // is already registered also opens the dialog that offers the sign-in. The failure isn't
      // thrown again, so the form stays open for another try.
      this.signup.trackFailure(failure);
      this.frame().showAlert('error', 'SIGNUP.ERROR_MESSAGE');
      const isTaken = returnErrorTextFromErrorResponse(failure) === 'SET-PASSWORD-OTP:EMAIL-ALREADY-EXIST';
      if (isTaken) await this.showUserStatus();
    }
  }

  private async showUserStatus(): Promise<void> {
    // INGRESAR takes the same way as the page's link to the sign-in, so an open session ends there
    // first. CANCELAR has no handler and leaves the form as it is.
    await this.alerts.presentCustomAlert('Dirección de correo ya registrada', '', [
      { text: 'CANCELAR', role: 'cancel' },
      { text: 'INGRESAR', handler: () => void this.goToLogin() },
    ]);
  }
}
