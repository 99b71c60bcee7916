import type { IdentificationDocument, MfaCode } from '../records/identity';
import type { LinkConfirmation } from '../records/linking';
import type { CustomerAccountOption, RolesTemplate } from '../records/organizations';
import type { VerificationMethods } from '../records/verification';
import type { SignInFlow } from '../state/sign-in-flows';
import { HandOver } from './navigator.service';

/**
 * Data that pages of different features pass to each other. A hand-over within one feature is declared in that feature.
 */

export const dashboardHandOver = new HandOver<{
  addServiceSuccess?: boolean;
  isSyncAPISuccess?: boolean;
  isSyncAPIFailure?: boolean;
  /** True if the user asked for the list of accounts, so that a single account doesn't open by itself. */
  isFromMoreOptions?: boolean;
}>();

/** Data for the page of a tab, which otherwise opens where the user last scrolled it. */
export const tabHandOver = new HandOver<{ opensAtTop: true }>();

/** Data for the profile page, which stays in the page stack and reads them each time it is entered. */
export const profileHandOver = new HandOver<{
  /** Message for the profile's banner. */
  alert?: { type: 'success' | 'error'; text: string };
  /** True if the linked accounts may have changed, so that the profile synchronises them. */
  synchronise?: boolean;
  /** True if the profile's back button leads to the list of accounts. */
  goToDashboard?: boolean;
}>();

export const signUpHandOver = new HandOver<{
  email?: string;
  /** "phoneOTP" if a signed-in user creates a password on the sign-up page. Undefined if a new user signs up. */
  pageType?: 'phoneOTP';
}>();

/** Data for the page on which a user who signed in without their password enters it. */
export const expressSignInHandOver = new HandOver<{
  /** True if the session has expired, so that the password signs the user in again. */
  isTokenExpired?: boolean;
  /** True if the user returns to the previous page once the password is accepted. */
  isRedirectionReq?: boolean;
}>();

/** Data for the sign-in pages that ask for a user name, or for a user name and password. */
export const loginHandOver = new HandOver<{ email?: string; errorMessage?: string; successMessage?: string }>();

/** Data for the page that offers biometrics. `redirectUrl` opens once the user has answered. */
export const biometricsHandOver = new HandOver<{ redirectUrl: string }>();

/** Data for the page on which a user who has no password yet creates one. */
export const createPasswordHandOver = new HandOver<{
  email?: string;
  /**
   * `challengeName` and `session` come from the identity back end when it demands a new password. The request that sets
   * the password must contain both.
   */
  challengeName?: string;
  session?: string;
}>();

/** Purpose of a one-time code, with the data needed to check it. */
export type CodePurpose =
  /** One-time code that signs the user in. `phoneNumber` is a national number, without the dialling prefix. */
  | { mode: 'signIn'; phoneNumber: string; countryCode: string }
  /** One-time code for creating a password. The user is signed in, but has no password yet. */
  | { mode: 'setPassword'; request: { password: string; email?: string }; phoneNumber: string }
  /** One-time code that is the second step of a sign-in with a password. */
  | { mode: 'secondStep'; username: string; password: string; MFACode: MfaCode; flow: SignInFlow }
  /** One-time code that confirms the phone number of a new user, who is then signed in. */
  | { mode: 'confirmSignUp'; username: string; password: string; flow: SignInFlow }
  /** One-time code that links a line to the signed-in user. */
  | { mode: 'linkLine'; phoneNumber: string; countryCode: string; form: LinkConfirmation | undefined };

/** Data for the page on which a one-time code is typed. */
export const codePageHandOver = new HandOver<CodePurpose>();

/** Data for the page that confirms that a sign-in link was sent to `email`. */
export const linkSentHandOver = new HandOver<{ email: string }>();

export const emailVerificationHandOver = new HandOver<{
  /**
   * User name for requesting another confirmation mail. Undefined if the user signs in through Auth0, which has already
   * sent the mail.
   */
  username?: string;
}>();

/** Data for the page that adds a line or a home account. */
export const addServicesHandOver = new HandOver<{ accountType: 'mobile' | 'home' }>();

/** Data for the page that links all accounts of an identity document. */
export const addDocumentHandOver = new HandOver<{ isEmptyState: boolean; showSkip: boolean }>();

/**
 * Identity document that the user must prove to be theirs, and the ways to prove it if the previous page has loaded
 * them.
 */
export const verifyDocumentHandOver = new HandOver<{
  document: IdentificationDocument;
  methods?: VerificationMethods;
}>();

/** Data for the page that resets a password. `userName` is an email address. */
export const resetPasswordHandOver = new HandOver<{ userName: string }>();
export const resetPhonePasswordHandOver = new HandOver<{
  /** Phone number of the user who has forgotten their password, without the dialling prefix. */
  phone: string;
  /** Message that the page shows if the one-time code could not be sent. */
  errorMessage?: string;
}>();

/** Data for the page that lists the users of an owner's accounts. */
export const usersHandOver = new HandOver<{
  /** Users who share the owner's accounts. If undefined, the page that lists them loads them itself. */
  rolesData?: RolesTemplate;
  /** Message that a user was changed or removed. The list of users shows it in its banner. */
  alert?: { type: 'success'; text: string };
}>();

/** Data for the page on which users give somebody else access to their accounts. */
export const addGroupHandOver = new HandOver<
  /** Reason why the user can't invite anybody: no accounts to share, or no verified document. */
  | { flowType: 'empty' | 'notVerified' }
  | { customerAccountList: CustomerAccountOption[]; selectedAccount: CustomerAccountOption }
>();
