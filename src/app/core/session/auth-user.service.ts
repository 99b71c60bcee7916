import type { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { BiometricPrompt } from '@platform/biometric-prompt';
import { CountryService } from '../accounts/country.service';
import { EngagementService } from '../analytics/engagement.service';
import { TrackingService } from '../analytics/tracking.service';
import { IdentityApiService } from '../api/identity-api.service';
import { refusalIn } from '../api/verdict';
import { EventsService } from '../events/events.service';
import { statusOf } from '../format/values';
import { ZendeskService } from '../help/zendesk.service';
import { RouteNames, SignInPages } from '../names/routes';
import { NetworkConsentService } from '../network/network-consent.service';
import type { IdTokenClaims, IdentityResponse, IdentityStatus, MfaCode, SessionTokens } from '../records/identity';
import { AppStorageService } from '../storage/app-storage.service';
import { EncryptionService } from '../storage/encryption.service';
import {
  type UserType,
  isForBiometricValidation,
  rememberCheck,
  signInName,
  userType as storedUserType,
} from '../storage/stored-keys';
import {
  biometricsHandOver,
  codePageHandOver,
  createPasswordHandOver,
  emailVerificationHandOver,
  loginHandOver,
} from '../ui/hand-overs';
import { NavigatorService } from '../ui/navigator.service';
import { PageService } from '../ui/page.service';
import { SignInWayService } from '../state/sign-in-way.service';
import { handOverAfterSignIn } from './after-sign-in';
import { OtpLockService } from './otp-lock.service';
import { endPasswordFlow, isInPasswordFlow } from './password-flow';
import { switchLock } from './lock-switch';
import { SavedUsernameService } from './saved-username.service';
import { SessionWriter } from './session-writer.service';
import { SignInRecordService } from './sign-in-record.service';
import { type SignInFlow, signInFlows } from '../state/sign-in-flows';

/** Body of the sign-in request to the identity back end. */
export interface SignInCredentials {
  username: string;
  password: string;
  /** Code of the app's country in lower case. */
  country: string;
  /** Id of this device. Set only if the user wants the device to be remembered. */
  deviceId?: string;
  /** One-time code that the user has entered. */
  code?: string;
}

/**
 * Result of a sign-in. After "failed" the calling page stays open and shows the error. Otherwise another page has
 * opened, or the session has ended.
 */
export type SignInEnd = 'failed' | undefined;

/**
 * Data of a sign-in attempt, which are needed when its answer arrives. They aren't kept after the attempt, because they
 * contain the password.
 */
export interface SignInAttempt {
  username?: string;
  password?: string;
  /**
   * Status code with which the back end has asked for the one-time code that this attempt contains. Undefined if the
   * attempt contains no one-time code.
   */
  answers?: MfaCode;
}

const channels: Record<MfaCode, string> = { 'LOGIN:ERR5': 'email', 'LOGIN:ERR6': 'sms', 'LOGIN:ERR7': 'ERR7' };
const isMfaCode = (code: string | null | undefined): code is MfaCode => !!code && code in channels;

const journey = 'login';

/**
 * Completes every sign-in at the identity back end: stores the session and opens the next page, or reports the failure
 * to analytics.
 */
@Injectable({ providedIn: 'root' })
export class AuthUserService {
  private readonly api = inject(IdentityApiService);
  private readonly appStorage = inject(AppStorageService);
  private readonly biometrics = inject(BiometricPrompt, { optional: true });
  private readonly country = inject(CountryService);
  private readonly signInWay = inject(SignInWayService);
  private readonly encryption = inject(EncryptionService);
  private readonly engagement = inject(EngagementService);
  private readonly events = inject(EventsService);
  private readonly help = inject(ZendeskService);
  private readonly navigator = inject(NavigatorService);
  private readonly networkConsent = inject(NetworkConsentService);
  private readonly otpLock = inject(OtpLockService);
  private readonly page = inject(PageService);
  private readonly record = inject(SignInRecordService);
  private readonly savedUsername = inject(SavedUsernameService);
  private readonly tracking = inject(TrackingService);
  private readonly writer = inject(SessionWriter);

  /**
   * Signs in with a password. If the back end has asked for a one-time code, too, `credentials` contains this code, and
   * `answers` is the status code with which the back end asked for it.
   */
  async doUserLogin(
    credentials: SignInCredentials,
    userType: UserType,
    flow: SignInFlow,
    answers?: MfaCode,
  ): Promise<SignInEnd> {
    const { username, password } = credentials;
    let answer: IdentityResponse<SessionTokens> | undefined;
    // Create the encryption key for the tokens now, so that it is ready when the back end answers.
    this.encryption.generateEncryptionKey().catch(() => undefined);
    try {
      answer = await this.api.userLogin(credentials);
    } catch (failure) {
      return this.handleFailure(failure as HttpErrorResponse, { username, password });
    }
    return answer && this.handleLoginSuccess(answer, userType, flow, { username, password, answers });
  }

  /** Handles the back end's answer to a sign-in, which contains a session or requests another step. */
  async handleLoginSuccess(
    answer: IdentityResponse<SessionTokens>,
    userType: UserType,
    flow: SignInFlow,
    attempt: SignInAttempt = {},
  ): Promise<SignInEnd> {
    const status = statusOf(answer);
    if (status?.code === 'LOGIN:ERR4') return this.askForNewPassword(answer, attempt);
    if (isMfaCode(status?.code)) return this.askForCode(status.code, flow, attempt);
    if (refusalIn(answer)) return this.fail(status);

    let claims: IdTokenClaims | undefined;
    try {
      const { isSameUser, ...row } = signInFlows[flow];
      const isRemembered = row.isRemembered || userType === 'SL' || rememberCheck.get() === 'true';
      const options = { newSession: true, isSameUser, forgetRefreshToken: !isRemembered };
      claims = await this.writer.store(answer.body ?? {}, options);
    } catch {
      return this.fail(status);
    }
    if (claims) await this.welcome(claims, userType, flow, attempt);
    return undefined;
  }

  private async welcome(
    claims: IdTokenClaims,
    userType: UserType,
    flow: SignInFlow,
    attempt: SignInAttempt,
  ): Promise<void> {
    const username = attempt.username || claims.email || claims.phone || '';
    storedUserType.set(userType);
    signInName.set(this.asTyped(attempt.username));
    this.signInWay.beginSession();
    this.engagement.initializeAppboy();
    this.trackSuccess(claims, attempt.answers);

    // Don't wait until the user name is stored, because only the next session needs it.
    void Promise.allSettled([
      this.appStorage.setIntoStorage('user_email', username),
      userType === 'EL' ? this.savedUsername.saveUsername(username) : this.savedUsername.removeSavedUsername(),
    ]);
    this.help.callZendeskScript();
    if (flow === 'signup' && this.country.rules.features.includes('networkMeasurement')) {
      void this.networkConsent.userPermissionAPIForNetworkPrivacy();
    }

    const isConfirmed = attempt.answers !== undefined || userType === 'SL';
    if (attempt.answers) switchLock(false);
    const offersBiometrics = isConfirmed && (await this.hasBiometrics());
    // Record that the user no longer has to enter their password, because they have just done so.
    endPasswordFlow();
    if (offersBiometrics) await this.offerBiometrics(flow);
    else await this.continueOnSuccessAuthetication(flow);
  }

  /**
   * Returns the user name as the user typed it. The name in the request may differ, because Paraguayan numbers are sent
   * without their leading zero.
   */
  private asTyped(username: string | undefined): string | undefined {
    const typed = this.signInWay.userName() ?? '';
    return this.country.getCurrentPhoneNumber(typed) === username ? typed : username;
  }

  private trackSuccess({ email, phone, 'custom:UUID': uuid = '' }: IdTokenClaims, answers?: MfaCode): void {
    this.record.setSegmentIdentityData(email, uuid, phone);
    const channel = answers ? { otp_channel: channels[answers] } : {};
    if (answers) this.tracking.segmentTrack('OTP Validation Succeeded', { journey, ...channel });
    this.tracking.segmentTrack('Login Succeeded', { journey, ...channel });
  }

  /**
   * Tells whether to offer biometrics after the sign-in. It is enough that the device supports them, because the next
   * page shows how to set them up.
   */
  private async hasBiometrics(): Promise<boolean> {
    if (!this.biometrics || isInPasswordFlow()) return false;
    return (await this.biometrics.kind().catch(() => undefined)) !== undefined;
  }

  private async offerBiometrics(flow: SignInFlow): Promise<void> {
    isForBiometricValidation.set('true');
    const redirectUrl = signInFlows[flow].opensAfterBiometrics;
    await this.navigator.root(`/${RouteNames.biometrics_verification}`, biometricsHandOver.of({ redirectUrl }));
  }

  private async continueOnSuccessAuthetication(flow: SignInFlow): Promise<void> {
    const { opens } = signInFlows[flow];
    if (!opens) return this.events.publish('RELOAD_TAB', 'RELOAD_TAB');
    // Open the next page with `root`, because this removes the sign-in pages and everything that the user typed there.
    await this.navigator.root(opens, handOverAfterSignIn(opens));
  }

  private async askForNewPassword({ body }: IdentityResponse, { username }: SignInAttempt): Promise<undefined> {
    this.tracking.segmentTrack('Missing Password Detected', { journey });
    const { challengeName, session } = (body ?? {}) as { challengeName?: string; session?: string };
    await this.navigator.forward(
      `${SignInPages.userName}/${RouteNames.createPassword}`,
      createPasswordHandOver.of({ email: username, challengeName, session }),
    );
  }

  private async askForCode(
    MFACode: MfaCode,
    flow: SignInFlow,
    { username = '', password = '' }: SignInAttempt,
  ): Promise<undefined> {
    this.tracking.segmentTrack('OTP Validation Requested', {
      journey,
      otp_destination: username,
      otp_channel: channels[MFACode],
    });
    const pages = flow === 'login' ? SignInPages.userName : `/${RouteNames.signup}`;
    await this.navigator.forward(
      `${pages}/${RouteNames.mfaVerification}`,
      codePageHandOver.of({ mode: 'secondStep', username, password, MFACode, flow }),
    );
  }

  private async handleFailure(
    { status, error }: HttpErrorResponse,
    attempt: { username: string; password: string },
  ): Promise<SignInEnd> {
    const reason = statusOf(error);
    if (status === 401 && reason?.code === 'LOGIN:ERR1') return this.askForVerification(attempt);
    if (status !== 0) return this.fail(reason);
    if (this.page.getPageName() === RouteNames.loginEmailPass) return 'failed';
    // If the connection was lost, open the page for user name and password, where the user can try again.
    const handOver = loginHandOver.of({ email: attempt.username, errorMessage: 'AUTH.LOGIN_ERROR' });
    await this.navigator.forward(SignInPages.password, handOver);
    return undefined;
  }

  private async askForVerification({ username, password }: { username: string; password: string }): Promise<undefined> {
    if (username.includes('@')) {
      const page = `${SignInPages.userName}/${RouteNames.emailVerification}`;
      await this.navigator.forward(page, emailVerificationHandOver.of({ username }));
      return undefined;
    }
    this.tracking.segmentTrack('Login ID Response', { msisdn_anon_user: username, server_response: 'Yes', journey });
    this.otpLock.setIntervalForOTP(username);
    await this.navigator.forward(
      `${SignInPages.phone}/${RouteNames.phoneVerification}`,
      codePageHandOver.of({ mode: 'confirmSignUp', username, password, flow: 'verification' }),
    );
  }

  private fail(reason: IdentityStatus | undefined): 'failed' {
    this.tracking.segmentTrack('Login Failed', {
      error_id: reason?.code,
      error_message: reason?.errorDetails,
      error_type: 'error',
      journey,
    });
    return 'failed';
  }
}
