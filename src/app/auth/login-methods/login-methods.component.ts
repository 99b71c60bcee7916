/*
 * Offers the ways to sign in that the loaded template allows and starts the one the user picks,
 * either through Auth0 or through the app's own pages. `usesAuth0` decides between the two for
 * email sign-in and registration. Events of the landing web component lead to the same methods as
 * the buttons. Failures arrive as events and are shown in the alert of the sign-in frame. With
 * Auth0, entering the page also finishes what was pending: a registration after a logout, or the
 * return from Auth0's page.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { SegmentService } from '@core/analytics/segment.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { parsedAddress } from '@core/browser/parsed-address';
import { DataEventsService } from '@core/events/data-events.service';
import { EventsService } from '@core/events/events.service';
import { injectLater } from '@core/inject-later';
import { RouteNames, SignInPages } from '@core/names/routes';
import { Auth0Client } from '@core/session/auth0-client';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { SignInRecordService } from '@core/session/sign-in-record.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { registrationTriggered } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { signUpHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { filter, tap } from 'rxjs';
import { isOffered } from '@core/format/values';
import { LoginTemplateService } from '../login-template.service';
import { SignInFrameComponent } from '../sign-in-frame/sign-in-frame.component';
import type { Auth0EntryService } from './auth0-entry.service';

/**
 * `detail` and its fields may be absent, so `processEvent` falls back to an empty object and
 * ignores event names it does not know.
 */
type LandingEvent = CustomEvent<{ eventId?: string; data?: { url?: string } } | undefined>;

/** First page for signed-out users. It lists the ways to sign in. */
@Component({
  selector: 'kelda-login-methods',
  templateUrl: './login-methods.component.html',
  styleUrl: './login-methods.component.scss',
  imports: [SignInFrameComponent, TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
})
export class LoginMethodsComponent implements ViewWillEnter, ViewWillLeave {
  private readonly alerts = inject(AlertsService);
  /**
   * The import of `Auth0EntryService` above is type-only. A normal import would pull its module
   * into this one and defeat the loading on demand here.
   */
  private readonly auth0 = injectLater(() => import('./auth0-entry.service').then((m) => m.Auth0EntryService));
  private readonly auth0Client = inject(Auth0Client);
  private readonly country = inject(CountryService);
  private readonly signInWay = inject(SignInWayService);
  private readonly help = injectLater(() => import('@core/help/zendesk.service').then((m) => m.ZendeskService));
  private readonly lineSignIn = injectLater(() =>
    import('@core/session/he-user-authentication.service').then((m) => m.HeUserAuthenticationService),
  );
  private readonly navigator = inject(NavigatorService);
  private readonly record = inject(SignInRecordService);
  private readonly segment = inject(SegmentService);
  private readonly settings = inject(SETTINGS);
  private readonly templates = inject(LoginTemplateService);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  /**
   * A required query throws if it is read before the view exists, so `frame()` is read in
   * callbacks and hooks, not in the constructor itself.
   */
  private readonly frame = viewChild.required(SignInFrameComponent);
  /**
   * Read once when the page is created. The constructor subscribes to the Auth0 events on the
   * basis of this value, so it must not change during the page's life. `tokens` has to be
   * initialized above it.
   */
  private readonly usesAuth0 = this.tokens.validateAuth0UnaraCountries();

  /**
   * Recomputed when the template changes. The email entry also serves as the fallback: if
   * `secure.show` is false, it can still appear as long as `byPhone` does not hold. For example,
   * with `express.show` true and the country rule 'typedCode', `byPhone` is false, so the phone
   * entry is dropped and `isOffered(secure)` decides about email.
   */
  protected readonly methods = computed(() => {
    const { secure, express } = this.templates.template()?.config?.actions?.authMethods ?? {};
    const byPhone =
      express?.show &&
      !this.tokens.validateAuth0HEEnabledUnaraCountries() &&
      this.country.rules.lineSignIn !== 'typedCode';
    return [
      {
        id: 'goToLogin',
        show: secure?.show || (!byPhone && isOffered(secure)),
        icon: secure?.icon || 'assets/imgs/login-bg/icon-hogar-mobile@2x.png',
        description: secure?.description,
        label: secure?.label || 'Ingresa con tu correo electrónico',
        open: () => this.openEmailLogin(),
      },
      {
        id: 'hePhoneLoginNotCurrentCountry',
        show: byPhone,
        icon: express?.icon || 'assets/imgs/login-bg/icon-mobile@2x.png',
        description: express?.description,
        label: express?.label || this.translate.instant('LOGIN.LOGIN_WITH_TELEPHONE'),
        open: () => this.openPhoneLogin(),
      },
      {
        id: 'hePhoneLoginCurrentCountry',
        show: this.settings.debugLogs === 'true',
        icon: 'assets/imgs/mobile-white.svg',
        description: 'HE LOGIN',
        label: 'HE LOGIN TEST',
        open: () => this.openPhoneLogin(),
      },
    ].filter(({ show }) => show);
  });

  /** True if a web component of the operator (`wc-bits-landing`) replaces the page's own buttons. */
  protected readonly showsLanding = signal(false);
  protected readonly landingData = JSON.stringify({ assetsUrl: 'assets/landing-page' });

  constructor() {
    void this.templates.load();
    // The settings hold texts, so they are compared with 'true'; the text 'false' would count as
    // true in a plain condition. The page's own buttons stay until the browser has registered the
    // web component, and for good if that does not happen.
    if (this.settings.landingPage === 'true' && this.settings.isBrowserBuild === 'true') {
      void customElements.whenDefined('wc-bits-landing').then(() => this.showsLanding.set(true));
    }
    // `takeUntilDestroyed()` without an argument works only in an injection context, so this
    // subscription and those of `followAuth0` are set up during construction.
    inject(EventsService)
      .on('ott_login_failure')
      .pipe(takeUntilDestroyed())
      .subscribe((text) => this.frame().showAlert('error', text));
    if (this.usesAuth0) this.followAuth0(inject(DataEventsService));
  }

  ionViewWillEnter(): void {
    // `signUp` in `Auth0EntryService` set this flag before it logged out. The early return keeps
    // `handleReturn` from treating this entry as a return from sign-in; `continueSignUp` clears
    // the flag, so the next entry takes the normal path.
    if (this.usesAuth0 && registrationTriggered.get() === 'true') {
      void this.withAuth0((auth0) => auth0.continueSignUp());
      return;
    }
    this.signInWay.beginSession();
    this.segment.setPage({ name: 'Login Registration', version: this.settings.appVersion });
    if (this.usesAuth0) void this.withAuth0((auth0) => auth0.handleReturn());
  }

  /**
   * Ionic can keep a page alive after the user moves forward, so without this an old alert would
   * still be there on coming back.
   */
  ionViewWillLeave(): void {
    this.frame().hideAlert();
  }

  protected openHelp(): void {
    void this.help().then((help) => help.showFAQLogin(true));
    this.tracking.segmentTrack('Chat Help Clicked', {}, 'nobody');
  }

  /**
   * With Auth0, `signUp` may log out first and leave the registration to be continued later.
   * Otherwise the sign-up page gets an empty email, because nothing has been typed on this page.
   */
  protected async redirectToSignUpPage(): Promise<void> {
    this.record.setAuthenticationProvider('', 'norvoId');
    if (this.usesAuth0) return (await this.auth0()).signUp();
    await this.navigator.forward(`/${RouteNames.signup}`, signUpHandOver.of({ email: '' }));
  }

  protected processEvent(event: Event): void {
    const { eventId, data } = (event as LandingEvent).detail ?? {};
    if (eventId === 'login_mobile') void this.openPhoneLogin();
    if (eventId === 'login_email') void this.openEmailLogin();
    if (eventId === 'register') void this.redirectToSignUpPage();
    if (eventId !== 'redirect_page') return;
    // The address comes from the event, so the browser leaves the app only if the address can be
    // parsed and its exact origin is in `allowedLandingOrigins`. Other addresses are ignored
    // without a message.
    const address = parsedAddress(data?.url ?? '');
    if (address && this.settings.allowedLandingOrigins.includes(address.origin)) window.location.assign(address);
  }

  private async openEmailLogin(): Promise<void> {
    // The terms come first: if the user declines, no method is recorded and no sign-in starts.
    if (!(await this.acceptsTerms())) return;
    this.record.trackMethodSelected(undefined, 'norvoId');
    if (this.usesAuth0) return (await this.auth0()).login();
    await this.navigator.forward(SignInPages.userName);
  }

  private async openPhoneLogin(): Promise<void> {
    if (!(await this.acceptsTerms())) return;
    await (await this.lineSignIn()).goToPhoneLogin();
  }

  private followAuth0(dataEvents: DataEventsService): void {
    // Takes each event once. The value is set back to null before the subscriber handles it, and
    // `filter(Boolean)` drops that null, so the reset does not trigger the handler again.
    const take = <K extends 'SHOW_AUTH0_LOGIN_ERROR' | 'CONTINUE_REGISTRATION_AFTER_LOGOUT'>(key: K) =>
      dataEvents.getDataEvent(key).pipe(
        filter(Boolean),
        tap(() => dataEvents.setDataEvent(key, null)),
        takeUntilDestroyed(),
      );
    take('SHOW_AUTH0_LOGIN_ERROR').subscribe(async (message) => {
      const text = await (await this.auth0()).textOfFailure(message);
      // No text means that `textOfFailure` has opened the page about email verification instead,
      // so there is nothing to show here.
      if (text) this.frame().showAlert('error', text);
    });
    take('CONTINUE_REGISTRATION_AFTER_LOGOUT').subscribe(async () => (await this.auth0()).continueSignUp());
  }

  /** Continues a sign-in at Auth0. Then removes the cover that hides the app after the return from Auth0's page. */
  private async withAuth0(goOn: (auth0: Auth0EntryService) => Promise<void>): Promise<void> {
    try {
      // The `await` matters: without it, `finally` would remove the cover while the sign-in is
      // still running. As it stands, the cover goes away even if loading the service or the
      // sign-in fails.
      await goOn(await this.auth0());
    } finally {
      this.auth0Client.isReturning.set(false);
    }
  }

  /**
   * Countries without the feature 'termsAtSignIn' pass at once, with no dialog and no tracking.
   * Elsewhere the user is asked at each attempt, since the answer is tracked but not stored here.
   */
  private async acceptsTerms(): Promise<boolean> {
    if (!this.country.rules.features.includes('termsAtSignIn')) return true;
    const journey = { journey: 'Login' };
    this.tracking.segmentTrack('Terms & Conditions Displayed', journey);
    const isAccepted = await this.alerts.confirms({
      header: 'TERMS_CONDITIONS_POPUP.TITLE',
      message: 'TERMS_CONDITIONS_POPUP.MESSAGE',
      no: 'Cancelar',
      yes: 'Aceptar',
    });
    this.tracking.segmentTrack(`Terms & Conditions ${isAccepted ? 'Accepted' : 'Rejected'}`, journey);
    return isAccepted;
  }
}
