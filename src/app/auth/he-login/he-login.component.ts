/*
 * Works in one of two modes, chosen by isExpired. With a live session, submitting confirms the
 * password of the current user; with an expired one, it clears the session and signs in with user
 * name and password. The mode is first taken from the handed-over data and switches when a renewal
 * of the token is refused, which also changes the target of the back button. Ionic's hooks
 * maintain isShown, which keeps late answers and browser navigation from acting on a page the user
 * has left.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, Validators } from '@angular/forms';
import { ActivatedRoute, NavigationStart, Router } from '@angular/router';
import type { ViewDidEnter, ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { filter, map } from 'rxjs';
import { CountryService } from '@core/accounts/country.service';
import { isRefusal } from '@core/api/verdict';
import { EventsService } from '@core/events/events.service';
import { HeaderService } from '@core/events/header.service';
import { EXPRESS_LOGIN_BACK_CLICKED, RouteNames } from '@core/names/routes';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { startPasswordFlow } from '@core/session/password-flow';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { RefreshTokenHandlerService } from '@core/session/refresh-token-handler.service';
import { SessionEndService } from '@core/session/session-end.service';
import { SetPasswordService } from '@core/session/set-password.service';
import { isTokenExpired } from '@core/session/token-expiry';
import { TokensService } from '@core/session/tokens.service';
import { currentUser, hasPassword, userPhone } from '@core/storage/stored-keys';
import { expressSignInHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { TabheaderComponent } from '@shared/account-header/tabheader.component';
import { AlertComponent } from '@shared/alert/alert.component';
import { OnePress } from '@shared/forms/one-press';
import { HeaderComponent } from '@shared/header/header.component';
import { PasswordConfirmationService } from '@shared/password/password-confirmation.service';
import { PasswordComponent } from '@shared/password/password.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { ForgottenPasswordService } from '../forgotten-password.service';
import { PasswordSignInService } from '../password-sign-in.service';
import { UserName } from '../user-name/user-name';
import { UserNameComponent } from '../user-name/user-name.component';

/**
 * Asks for the password of a user who signed in without one. The user then continues with a full session or, if the
 * session has expired, signs in again.
 */
@Component({
  selector: 'kelda-he-login',
  imports: [
    AlertComponent,
    HeaderComponent,
    IonButton,
    PasswordComponent,
    PaymentStepComponent,
    TabheaderComponent,
    TranslatePipe,
    UserNameComponent,
  ],
  providers: [UserName],
  templateUrl: './he-login.component.html',
  styleUrl: './he-login.component.scss',
})
export class HeLoginComponent implements ViewWillEnter, ViewDidEnter, ViewWillLeave {
  private readonly confirmation = inject(PasswordConfirmationService);
  private readonly country = inject(CountryService);
  private readonly device = inject(DeviceIdentityService);
  private readonly forgottenPassword = inject(ForgottenPasswordService);
  private readonly header = inject(HeaderService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(PageService);
  private readonly passwordSignIn = inject(PasswordSignInService);
  private readonly refreshTokenHandler = inject(RefreshTokenHandlerService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly setPassword = inject(SetPasswordService);
  private readonly tokens = inject(TokensService);
  private readonly translate = inject(TranslateService);
  /**
   * Provided by this component, so the page has an instance of its own, and child components that
   * inject UserName from here share it.
   */
  private readonly userName = inject(UserName);
  private readonly alert = viewChild.required(AlertComponent);
  private readonly passwordField = viewChild.required(PasswordComponent);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /**
   * May be undefined if nothing was handed over. The page then starts with a live session and
   * doesn't go back by itself after a confirmation.
   */
  private readonly receivedData = this.navigator.received(expressSignInHandOver);
  /** True if the page opens outside the tabs. It then has a header of its own. */
  protected readonly isFromDashboard = inject(ActivatedRoute).snapshot.data['isFromDashboard'] === true;
  /**
   * Writable, because the session can also turn out to have ended while the page is open.
   */
  protected readonly isExpired = signal(this.receivedData?.isTokenExpired === true);
  /** True if no other page was open before this one. */
  private readonly isFirst = signal(false);
  /** Target of the back button. Undefined for the previous page. */
  protected readonly previousRoute = computed(() => {
    // Expiry takes precedence over isFirst, because cancelLogin recognizes this constant and then
    // clears the session instead of just navigating.
    if (this.isExpired()) return EXPRESS_LOGIN_BACK_CLICKED;
    return this.isFirst() ? this.start : undefined;
  });

  /**
   * Ionic can keep the component alive underneath other pages, so being alive doesn't mean that
   * the user sees it.
   */
  private isShown = false;
  /**
   * Guards the submission. While it is busy, isValid is false, so a second press is turned away.
   */
  private readonly press = new OnePress();

  protected readonly password = new FormControl('', { nonNullable: true, validators: Validators.required });
  /**
   * Undefined until the first change of the value, which counts as not typed in isValid.
   */
  private readonly isPasswordTyped = toSignal(this.password.valueChanges.pipe(map((password) => password !== '')));
  protected readonly isValid = computed(
    () => this.userName.isValid() && this.isPasswordTyped() && !this.press.isBusy(),
  );
  /**
   * Marks the password as refused. Other failures use the alert and leave this false.
   */
  protected readonly setPasswordError = signal(false);

  constructor() {
    this.userName.rules.set({ required: true, minLength: 5 });
    // The mark refers to the password that was sent, so it goes away as soon as the user changes
    // the text.
    this.password.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.setPasswordError.set(false));
    inject(EventsService)
      .on('session_clear_on_token_expired')
      .pipe(
        filter(({ name }) => name === 'refused'),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        // Set before showHeader, which reads the back target from previousRoute. In the opposite
        // order the header would get the old target.
        this.isExpired.set(true);
        this.showHeader();
      });
    // The browser's back button also cancels the sign-in.
    inject(Router)
      .events.pipe(takeUntilDestroyed())
      .subscribe((event) => {
        const isBack = event instanceof NavigationStart && event.navigationTrigger === 'popstate';
        // With a live session, the browser's own navigation is enough. After expiry, cancelLogin
        // has to clear the session too. isShown excludes navigation that happens while another
        // page is in front.
        if (isBack && this.isShown && this.isExpired()) this.cancelLogin();
      });
  }

  ionViewWillEnter(): void {
    // hasPassword has to be exactly true, so an unknown value doesn't count. A user who can't
    // confirm a password may stay only if the session has expired, because the page then serves as
    // a sign-in.
    const canConfirm = this.tokens.isHEOTPUserLoggedIn() && hasPassword.get() === true;
    if (!canConfirm && !this.isExpired()) {
      // Replaces the history entry, so that the back button doesn't lead to this page again. The
      // return leaves isShown false.
      void this.navigator.root(this.start, undefined, { replaceUrl: true });
      return;
    }
    this.isShown = true;
    // Record that the user is about to enter their password, so that the pages that replace a forgotten password can
    // open.
    startPasswordFlow();
    // Has to come before showHeader, because the back target depends on it. A previous screen of
    // '/' means that there is no page to go back to.
    this.isFirst.set(this.page.getPreviousScreen() === '/');
    this.showHeader();
    // Fills in the user's own number only if the field is empty, so a name typed earlier survives
    // entering the page again.
    if (!this.userName.control.value) this.userName.control.setValue(this.ownNumber());
    // If the token has expired, try to renew it. Only if the back end refuses that, the session has ended and the user
    // has to sign in again.
    if (!this.isExpired() && isTokenExpired()) void this.refreshTokenHandler.callRefreshToken();
  }

  ionViewDidEnter(): void {
    // Waits for the end of the page transition before moving the focus.
    this.passwordField().focus();
  }

  ionViewWillLeave(): void {
    this.isShown = false;
  }

  protected async doUserPhoneEmailLogin(): Promise<void> {
    // Checked again here, because a form can also be submitted by the keyboard.
    if (!this.isValid()) return;
    await this.press.run(() => {
      this.alert().hideAlert();
      // The mode is read at the moment of submission, so an expiry noticed while the user was
      // typing already leads to the sign-in.
      return this.isExpired() ? this.initiateEmailPhoneLoginFlow() : this.initiateSetPasswordFlow();
    });
  }

  protected forgotPassword(): Promise<void> {
    return this.forgottenPassword.forgotPassword(this.userName);
  }

  protected cancelLogin(): void {
    // Has three outcomes. After expiry the session is cleared, on a first page the start route
    // opens, and otherwise the previous page returns.
    const route = this.previousRoute();
    if (route === EXPRESS_LOGIN_BACK_CLICKED) {
      void this.sessionEnd.clearSession({ sessionExpired: true, skipUserTypeChoice: true });
    } else if (route) void this.navigator.backTo(route);
    else this.page.navigateBack();
  }

  private async initiateEmailPhoneLoginFlow(): Promise<void> {
    // Both steps run under one loading state, and the result of signIn is passed through as the
    // result of during.
    const end = await this.loading.during('he-login-3', async () => {
      // End the expired session first, because another user may be signing in.
      await this.sessionEnd.clearSessionForSetPasswordFlow();
      return this.passwordSignIn.signIn(this.userName, this.password.value);
    });
    // Only 'failed' needs a message here. Exceptions aren't caught in this method.
    if (end === 'failed') this.showError('AUTH.LOGIN_ERROR');
  }

  private async initiateSetPasswordFlow(): Promise<void> {
    const goesBack = this.receivedData?.isRedirectionReq === true;
    // With 'no-redirection' this method goes back itself once the password is confirmed. With
    // 'haspassword' it doesn't navigate.
    const flow = goesBack ? 'no-redirection' : 'haspassword';
    try {
      // Inside the try block, so an error while the request is being prepared is reported like a
      // failed confirmation.
      const request = await this.setPassword.createBodyForSetPassword({
        userPassword: this.password.value,
        deviceId: this.device.getDeviceId(),
        userFullName: '',
      });
      const isConfirmed = await this.confirmation.confirm(request, flow, this.userName.control.value);
      // Don't go back if the user has left the page before the answer arrived.
      if (isConfirmed && goesBack && this.isShown) this.page.navigateBack();
    } catch (failure) {
      // A refusal means that the password was wrong, so the field is marked. A lost connection or
      // a server error, such as status 500, says nothing about the password and shows the general
      // alert.
      if (isRefusal(failure)) this.setPasswordError.set(true);
      else this.showError('ERROR_MESSAGES.DEFAULT_ERROR_MSG');
    }
  }

  private ownNumber(): string {
    // Prefers the stored phone number and falls back to the current user. The empty string at the
    // end keeps the non-null type that the control is given.
    return this.country.getClippedAccountNum(userPhone.get() ?? currentUser.get()) ?? '';
  }

  /** Page on which the user was before they were asked for the password. */
  private get start(): string {
    return this.isFromDashboard ? `/${RouteNames.dashboard}` : this.routes.getStartRoute();
  }

  /**
   * Passes the back target as a plain value, so it has to be called again whenever isExpired or
   * isFirst changes.
   */
  private showHeader(): void {
    if (!this.isFromDashboard) this.header.showPageTitle('HE_LOGIN_PAGE.PAGE_TITLE', this.previousRoute());
  }

  private showError(text: string): void {
    this.alert().show('error', this.translate.instant(text));
  }
}
