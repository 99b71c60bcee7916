/*
 * Sends the registration or the new password to the back end and decides from the answer which
 * step follows. After signUp that is the page for e-mail verification, the confirmation of the
 * phone number, or the sign-in with the new credentials. setPassword either sets the password at
 * once or opens the page that asks for a code. Refusals reach the caller as rejections, and the
 * caller reports them through trackFailure. The order matters in signUp: the user's summary is
 * stored and tracked before the phone is confirmed, because the confirmation may continue on
 * another page.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { RefusedInAnswer, isDone } from '@core/api/verdict';
import { returnErrorTextFromErrorResponse } from '@core/format/values';
import { RouteNames, SignInPages } from '@core/names/routes';
import type { IdentityResponse } from '@core/records/identity';
import { AuthUserService } from '@core/session/auth-user.service';
import { DataService } from '@core/state/data.service';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { NewPasswordService } from '@core/session/new-password.service';
import { startPasswordFlow } from '@core/session/password-flow';
import { getAnonUserFieldName } from '@core/session/user-detail';
import { SETTINGS } from '@core/settings';
import { AppStorageService } from '@core/storage/app-storage.service';
import { codePageHandOver, emailVerificationHandOver, loginHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PhoneConfirmationService } from './phone-confirmation.service';

/** Body of the request that registers a new user. The user name is either `email` or `phone`. */
export interface SignupRequest {
  password: string;
  party: { givenName: string; familyName: string };
  /** Country code in lower case. */
  appCountry: string;
  email?: string;
  phone?: string;
}

/**
 * Added to every event that this service tracks. It is spread last, so its journey replaces one
 * that comes with the other fields.
 */
const registration = { journey: 'registration' };

/**
 * Registers a new user, or sets the password of a user who has none, and opens the next page. Rejects if the back end
 * refuses the data.
 */
@Injectable({ providedIn: 'root' })
export class SignupService {
  private readonly api = inject(IdentityApiService);
  private readonly appStorage = inject(AppStorageService);
  private readonly authUser = inject(AuthUserService);
  private readonly confirmation = inject(PhoneConfirmationService);
  /**
   * In lower case like appCountry in the request, but used for the sign-in that follows the
   * registration.
   */
  private readonly country = inject(SETTINGS).countryCode.toLowerCase();
  private readonly dataService = inject(DataService);
  private readonly device = inject(DeviceIdentityService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly newPassword = inject(NewPasswordService);
  private readonly tracking = inject(TrackingService);

  async signUp(request: SignupRequest): Promise<void> {
    const answer = await this.loading.during('signup-1', () => this.api.createUser(request));
    // Without an answer there is nothing to decide, so the method ends quietly: no page opens, and
    // the caller sees no failure.
    if (!answer) return;
    const username = request.email ?? request.phone ?? '';
    // The answer may be a normal body or an HttpErrorResponse that was returned instead of thrown.
    // The code is read from both in the same way.
    const code = returnErrorTextFromErrorResponse(answer);
    // The address has to be verified first, so nothing is stored and no sign-in is tried here.
    if (code === 'PUBLIC-SELF-SIGN-UP:ERR1') {
      this.tracking.segmentTrack('Email Validation Submitted', registration);
      const page = `/${RouteNames.signup}/${RouteNames.emailVerification}`;
      await this.navigator.forward(page, emailVerificationHandOver.of({ username }));
      return;
    }
    // This code isn't a refusal: it asks for a confirmation of the phone number, and the
    // registration goes on even if it came with an HTTP error. Any other HTTP error is thrown as
    // it is, and a normal answer that isn't done becomes RefusedInAnswer, so the caller's catch
    // handles both.
    const needsCode = code === 'PUBLIC-SELF-SIGN-UP:ERR2';
    if (answer instanceof HttpErrorResponse) {
      if (!needsCode) throw answer;
    } else if (!needsCode && !isDone(answer)) throw new RefusedInAnswer(answer);

    this.keepSummary(request, username, answer);
    // The confirmation is asked for only if a code is needed. If it doesn't succeed here, the code
    // page takes over with the name and password, and this method must not sign in.
    if (needsCode && !(await this.confirmation.ask(username))) {
      const purpose = { mode: 'confirmSignUp', username, password: request.password, flow: 'signup' } as const;
      const page = `/${RouteNames.signup}/${RouteNames.confirm_phone_registration}`;
      await this.navigator.forward(page, codePageHandOver.of(purpose));
      return;
    }
    // Reached with needsCode only after a successful confirmation, so the event isn't sent for
    // users who still have to enter their code.
    if (needsCode) this.trackUser('Registration User Validation Completed', username);
    await this.loading.during('signup-3', () => this.signIn(username, request.password));
  }

  /** Sets the password of the signed-in user. `phone` is the phone number with which the user signed in. */
  async setPassword({ phone: _sent, ...request }: SignupRequest, phone: string): Promise<void> {
    // The phone number from the form is taken out of the request, and the number of the session
    // comes as a separate argument. An e-mail address stays in the request. The result has three
    // cases: undefined ends quietly, false sets the password directly, and true leads to the code
    // page.
    const needsCode = await this.loading.during('signup-1', () => this.newPassword.needsCode(request));
    if (needsCode === undefined) return;
    if (!needsCode) {
      await this.loading.during('signup-2', () => this.newPassword.set(request, 'setpassword'));
      return;
    }
    // Record again that the user is creating a password, because another browser tab may have deleted this record.
    startPasswordFlow();
    // The password isn't set yet at this point, so the whole request is handed over together with
    // the number.
    await this.navigator.forward(
      `/${RouteNames.signup}/${RouteNames.mfaVerification}`,
      codePageHandOver.of({ mode: 'setPassword', request, phoneNumber: phone }),
    );
  }

  trackFailure(failure: unknown): void {
    this.tracking.segmentTrack('Registration Failed', { ...getErrorSegmentObject(failure), ...registration });
  }

  private keepSummary({ party }: SignupRequest, username: string, answer: IdentityResponse | HttpErrorResponse): void {
    // For an HTTP error the body lies one level deeper, in its error field. If any part is
    // missing, the uuid becomes an empty string, and the registration still goes on.
    const body = (answer instanceof HttpErrorResponse ? answer.error?.body : answer.body) as { uuid?: string } | null;
    const uuid = body?.uuid ?? '';
    // The email field holds the user name, so it contains a phone number if the user registered
    // with one.
    const user = { norvo_id: uuid, uuid, user_name: `${party.givenName} ${party.familyName}`, email: username };
    this.dataService.userDetails.set(user);
    // Not awaited, and a failure is swallowed on purpose: the account already exists, so a storage
    // problem must not look like a failed registration. The signal above is set at once and
    // doesn't depend on it.
    Promise.all([
      this.appStorage.setIntoStorage('userDetails', user),
      this.appStorage.setIntoStorage('uuid', uuid),
    ]).catch(() => undefined);
    this.trackUser('Registration Personal Details Completed', username);
    this.tracking.segmentTrack('Registration Succeeded', registration);
  }

  private async signIn(username: string, password: string): Promise<void> {
    const credentials = { username, password, country: this.country, deviceId: this.device.getDeviceId() };
    // Only the result 'failed' needs a page from here. With any other result this method opens
    // nothing.
    if ((await this.authUser.doUserLogin(credentials, 'EL', 'signup')) !== 'failed') return;
    // The account exists, although the sign-in has failed. Open the sign-in page, because another registration would be
    // refused.
    const handOver = loginHandOver.of({ email: username, errorMessage: 'AUTH.LOGIN_ERROR' });
    await this.navigator.forward(SignInPages.password, handOver);
  }

  private trackUser(event: string, username: string): void {
    // The name of the property depends on the user name itself, so one method serves both e-mail
    // addresses and phone numbers.
    this.tracking.segmentTrack(event, { [getAnonUserFieldName(username)]: username, ...registration });
  }
}
