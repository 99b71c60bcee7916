import type { IdentificationDocument, MfaCode } from '../records/identity';
import type { LinkConfirmation } from '../records/linking';
import type { CustomerAccountOption, RolesTemplate } from '../records/organizations';
import type { VerificationMethods } from '../records/verification';
import type { SignInFlow } from '../state/sign-in-flows';
import { HandOver } from './navigator.service';

/** What pages of different features hand to each other. One that stays within a feature stands there. */

export const dashboardHandOver = new HandOver<{
  addServiceSuccess?: boolean;
  isSyncAPISuccess?: boolean;
  isSyncAPIFailure?: boolean;
  /** The user asked for the list: a single account doesn't open by itself. */
  isFromMoreOptions?: boolean;
}>();

/** What a page tells the profile, which stays in the stack: it reads this each time it is entered. */
export const profileHandOver = new HandOver<{
  /** For its banner. */
  alert?: { type: 'success' | 'error'; text: string };
  /** The linked accounts may be others now. */
  synchronise?: boolean;
  /** Its way back leads to the services. */
  goToDashboard?: boolean;
}>();

export const signUpHandOver = new HandOver<{
  email?: string;
  /** "phoneOTP": a signed-in user without a password sets one. */
  pageType?: 'phoneOTP';
}>();

/** To the page on which the user of a session without a password enters theirs. */
export const expressSignInHandOver = new HandOver<{
  /** The session is over, so the user signs in. */
  isTokenExpired?: boolean;
  /** The page before waits for it: the user goes back there when done. */
  isRedirectionReq?: boolean;
}>();

/** To the sign-in page with a user name, or to the one with a password. */
export const loginHandOver = new HandOver<{ email?: string; errorMessage?: string; successMessage?: string }>();

/** Where the user goes once the offer of biometrics is answered. */
export const biometricsHandOver = new HandOver<{ redirectUrl: string }>();

/** The account has no password yet. */
export const createPasswordHandOver = new HandOver<{
  email?: string;
  /** Both go back to the identity back end with the password. */
  challengeName?: string;
  session?: string;
}>();

/** What a code is typed for, with what its check takes. */
export type CodePurpose =
  /** Signs in. The number is a national one. */
  | { mode: 'signIn'; phoneNumber: string; countryCode: string }
  /** Sets the password of a session that has none. */
  | { mode: 'setPassword'; request: { password: string; email?: string }; phoneNumber: string }
  /** Is the second step of a sign-in with a password. */
  | { mode: 'secondStep'; username: string; password: string; MFACode: MfaCode; flow: SignInFlow }
  /** Confirms the phone of a new user, who is then signed in. */
  | { mode: 'confirmSignUp'; username: string; password: string; flow: SignInFlow }
  /** Links a line to the signed-in user. */
  | { mode: 'linkLine'; phoneNumber: string; countryCode: string; form: LinkConfirmation | undefined };

/** To the page on which the code is typed. */
export const codePageHandOver = new HandOver<CodePurpose>();

/** A link that signs in was sent there. */
export const linkSentHandOver = new HandOver<{ email: string }>();

export const emailVerificationHandOver = new HandOver<{
  /** None of an account that signs in through Auth0, whose mail has gone already. */
  username?: string;
}>();

/** The page that adds a line or a home account. */
export const addServicesHandOver = new HandOver<{ accountType: 'mobile' | 'home' }>();

/** The page that links all accounts of an identity document. */
export const addDocumentHandOver = new HandOver<{ isEmptyState: boolean; showSkip: boolean }>();

/** The document that the user is to prove as theirs, and the ways to do it, if the page before has asked for them. */
export const verifyDocumentHandOver = new HandOver<{
  document: IdentificationDocument;
  methods?: VerificationMethods;
}>();

/** Whose password is forgotten: an address. */
export const resetPasswordHandOver = new HandOver<{ userName: string }>();
export const resetPhonePasswordHandOver = new HandOver<{
  /** A national number. */
  phone: string;
  /** The code could not be sent. */
  errorMessage?: string;
}>();

/** To the users of an owner's accounts. */
export const usersHandOver = new HandOver<{
  /** Who they are; without it the page asks. */
  rolesData?: RolesTemplate;
  /** For its banner. */
  alert?: { type: 'success'; text: string };
}>();

/** To the page that invites somebody. */
export const addGroupHandOver = new HandOver<
  /** What keeps the user from it: nothing to share, or no verified document. */
  | { flowType: 'empty' | 'notVerified' }
  | { customerAccountList: CustomerAccountOption[]; selectedAccount: CustomerAccountOption }
>();
