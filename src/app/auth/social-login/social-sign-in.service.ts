/*
 * Signs in with Google or Facebook in a fixed order: check that the provider's site can be
 * reached, let the user choose an account, then exchange its token at the back end for a session.
 * Both public methods go through ask, which drops late answers and stores the provider and user
 * name before it hands over the result. They differ only in how they treat a missing account. A
 * failure or a way out to the sign-up page publishes social_logout first, so that the session at
 * the provider ends.
 */
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { IdentityApiService } from '@core/api/identity-api.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { EventsService } from '@core/events/events.service';
import { statusOf } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import type { IdentityResponse, SessionTokens } from '@core/records/identity';
import { AuthUserService } from '@core/session/auth-user.service';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { SETTINGS } from '@core/settings';
import { socialProvider, userType } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { signUpHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { NativeHttp, type NativeHttpResponse } from '@platform/native-http';
import { type SocialAccount, SocialAccounts, type SocialProvider, type SocialRequest } from '@platform/social-accounts';
import { firstValueFrom, from, timeout } from 'rxjs';

/**
 * site is the name of a setting and not an address. The const assertion keeps the literal names,
 * so that settings[site] stays type-checked.
 */
const providers = {
  google: {
    name: 'Google',
    site: 'googleSiteUrl',
    permissions: ['profile', 'email'],
    switchedOff: 'SOCIAL_AUTH.GOOGLE_DISABLE_MESSAGE',
  },
  facebook: {
    name: 'Facebook',
    site: 'facebookSiteUrl',
    permissions: ['public_profile', 'email'],
    switchedOff: 'SOCIAL_AUTH.Facebook_DISABLE_MESSAGE',
  },
} as const satisfies Record<SocialProvider, object>;

/**
 * Milliseconds to wait for the site of Google or Facebook. The limit is needed, because some plans reach only the
 * operator's own services, and other requests then often stay without an answer.
 */
const SITE_TIME = 10_000;

/**
 * Texts by the code of the back end. {provider} can occur more than once in a text, as in the
 * first one, so all occurrences have to be replaced.
 */
const refusals: Record<string, string> = {
  'SOCIAL_LOGIN:ERR1':
    'No pudimos iniciar sesión con {provider} en este momento. Ingrese de nuevo en {provider} para continuar.',
  'SOCIAL_LOGIN:ERR2':
    'No pudimos iniciar sesión con {provider} en este momento. Por favor, verifique tu email y inténtelo de nuevo más tarde.',
  'SOCIAL_LOGIN:ERR3': 'No pudimos iniciar sesión con {provider}. Por favor, ingrese con correo y contraseña.',
  'SOCIAL_LOGIN:ERR4':
    'No pudimos iniciar sesión con {provider} en este momento. Por favor, conecte con el centro de ayuda.',
  'SOCIAL_LOGIN:ERR5':
    'No pudimos iniciar sesión con {provider} en este momento. Por favor, conecte con el centro de ayuda o ingrese con correo y contraseña.',
};
/**
 * Used for an unknown code and for the empty code that stands for a failure without one.
 */
const refusal = 'No pudimos iniciar sesión con {provider} en este momento. Inténtelo de nuevo más tarde.';

/** Signs in with the Google or Facebook account that the user has on the device. */
@Injectable({ providedIn: 'root' })
export class SocialSignInService {
  private readonly accounts = inject(SocialAccounts);
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(KeldaApiService);
  private readonly authUser = inject(AuthUserService);
  private readonly signInWay = inject(SignInWayService);
  private readonly events = inject(EventsService);
  private readonly identity = inject(IdentityApiService);
  private readonly loading = inject(LoadingService);
  private readonly nativeHttp = inject(NativeHttp);
  private readonly navigator = inject(NavigatorService);
  private readonly router = inject(Router);
  private readonly settings = inject(SETTINGS);
  private readonly translate = inject(TranslateService);
  /**
   * Number of the latest attempt. An older attempt sees that its own number is no longer the
   * latest and gives up.
   */
  private attempts = 0;

  doGoogleAuthentication(): Promise<void> {
    // Anything but an account, whether cancelled or refused, leads to the sign-up page.
    return this.ask('google', async (account) => {
      if (typeof account === 'object') await this.getSocialCredentials('google', account);
      else await this.redirectToSignup();
    });
  }

  doFaceBookAuthentication(): Promise<void> {
    // Unlike with Google, cancelling does nothing here, and a refusal shows a message. An account
    // without an e-mail address can't be used for the request, so that user goes to the sign-up
    // page.
    return this.ask('facebook', async (account) => {
      if (!account) return;
      if (account === 'refused') this.handleSocialLoginError('facebook', '');
      else if (account.email) await this.getSocialCredentials('facebook', account);
      else await this.redirectToSignup();
    });
  }

  /**
   * Lets the user choose an account of the provider, and passes it to `goOn`. The account is undefined if the user
   * cancelled.
   */
  private async ask(
    provider: SocialProvider,
    goOn: (account: SocialAccount | 'refused' | undefined) => Promise<void>,
  ): Promise<void> {
    if (this.loading.isLoading()) return;
    // The number and the page are noted before the first wait, so that later changes can be
    // noticed. If the user presses twice, the first attempt has number 1 and finds 2 after its
    // wait, so only the second one goes on.
    const attempt = ++this.attempts;
    const page = this.router.url;
    if (!(await this.checkSocialMedia(provider))) return;

    const { googleWebClientId, googleIosClientId, facebookAppId, facebookClientToken } = this.settings;
    const request: SocialRequest = {
      permissions: providers[provider].permissions,
      google: { webClientId: googleWebClientId, iOSClientId: googleIosClientId },
      facebook: { appId: facebookAppId, clientToken: facebookClientToken },
    };
    // A rejection becomes the value 'refused', so that the callbacks can tell it from undefined,
    // which means cancelled.
    const account = await this.accounts.signIn(provider, request).catch(() => 'refused' as const);
    // Ignore a late answer of the provider: the user may have chosen another way to sign in meanwhile.
    if (attempt !== this.attempts || page !== this.router.url) return;

    // Stored before goOn, because the steps in it depend on these values: subscribers of
    // social_logout can read the provider, and redirectToSignup reads the user name.
    if (typeof account === 'object') {
      userType.set('SL');
      socialProvider.set(provider);
      this.signInWay.setUserName(account.email);
    }
    await goOn(account);
  }

  private async checkSocialMedia(provider: SocialProvider): Promise<boolean> {
    const { site, switchedOff } = providers[provider];
    const onWeb = this.settings.isBrowserBuild === 'true';
    // The availability comes first, so no request is made if the device offers no social accounts.
    const isReached =
      this.accounts.available &&
      (await this.loading.during('social-login-1', () => this.checkAppZeroRated(this.settings[site])));
    if (isReached) return true;
    // The provider's own text for a switched-off sign-in appears only in the app, when it has no
    // social accounts. On the web, or when the site can't be reached, the general text is shown.
    const reason = this.accounts.available || onWeb ? 'SOCIAL_LOGIN.ERROR' : switchedOff;
    await this.alerts.presentSimpleAlert(this.translate.instant(reason));
    return false;
  }

  /**
   * Tells whether the device can reach a provider's site, which some plans don't allow. Any answer counts, even an
   * error.
   */
  private async checkAppZeroRated(site: string): Promise<boolean> {
    // The promise is turned into an observable to get the time limit. When the limit passes, only
    // the waiting ends; the request itself isn't cancelled.
    const reached = firstValueFrom(from(this.nativeHttp.get(site)).pipe(timeout(SITE_TIME)));
    // A failure is turned into a value, so that the status can be read from it just as from an
    // answer. A 404 gives true. Status 0 gives false, and so does a timeout, whose error has no
    // status.
    const { status } = (await reached.catch((failure: unknown) => failure)) as Partial<NativeHttpResponse>;
    return (status ?? 0) >= 1;
  }

  private async getSocialCredentials(provider: SocialProvider, { email, token }: SocialAccount): Promise<void> {
    const body = token ? { email, hyperProfile: { provider, token }, appCountry: this.settings.countryCode } : {};
    // The code is wrapped in an object, because it can be an empty string: the object is still
    // truthy, so a failure without a code is reported too. If there is no answer, end is
    // undefined, and nothing is reported.
    const failure = await this.loading.during('social-login-2', async () => {
      const answer = await this.answerTo(body);
      const end = answer && (await this.authUser.handleLoginSuccess(answer, 'SL', 'socialLogin', { username: email }));
      return end === 'failed' ? { code: statusOf(answer)?.code ?? '' } : undefined;
    });
    // Handled only after the loading work has finished, so the message doesn't appear during it.
    if (failure) this.handleSocialLoginError(provider, failure.code);
  }

  /** Sends the sign-in request. If it is refused or fails, resolves with an answer whose `success` is false. */
  private async answerTo(body: object): Promise<IdentityResponse<SessionTokens> | undefined> {
    try {
      // The await is needed here: without it a rejected request would leave the method without
      // passing through the catch.
      return await this.identity.getSocialCredentials(body);
    } catch (failure) {
      this.api.getSegmentObject(failure, 'social login', '{IDENTITY_SERVER_URL}/public/auth/login/social');
      // The body of an HTTP error is in its error field. If no status can be read from it, as with
      // an HTML page, the list stays empty, and the caller ends up with an empty code and the
      // general text.
      const status = statusOf((failure as { error?: unknown }).error);
      return { success: false, status: status ? [status] : [] };
    }
  }

  private handleSocialLoginError(provider: SocialProvider, code: string): void {
    // The session at the provider ends before the message is published, so that a new try starts
    // with a fresh choice of account.
    this.events.publish('social_logout');
    const message = (refusals[code] ?? refusal).replaceAll('{provider}', providers[provider].name);
    this.events.publish('social_login_failure', message);
  }

  private async redirectToSignup(): Promise<void> {
    this.events.publish('social_logout');
    // If an account came back, this is the address that ask has stored. If the user cancelled, ask
    // has set no name for this attempt.
    const email = this.signInWay.userName();
    await this.navigator.forward(`/${RouteNames.signup}`, signUpHandOver.of({ email }));
  }
}
