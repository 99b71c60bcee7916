import type { BackendConfig } from '../records/backend';
import type { MfaCode } from '../records/identity';
import { HandOver } from './navigator.service';

/** What pages of different features hand to each other. One that stays within a feature stands there. */

export const dashboardHandOver = new HandOver<{
  /** All accounts of an identity document were linked. */
  addDocumentSuccess?: boolean;
  addServiceSuccess?: boolean;
  isSyncAPISuccess?: boolean;
  isSyncAPIFailure?: boolean;
  /** The user asked for the list: a single account doesn't open by itself. */
  isFromMoreOptions?: boolean;
}>();

export const signUpHandOver = new HandOver<{
  email?: string;
  /** "phoneOTP": a signed-in user without a password sets one. */
  pageType?: 'phoneOTP';
}>();

/** The page on which a user without a password enters one. */
export const expressSignInHandOver = new HandOver<{ isTokenExpired: boolean }>();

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

/** A sign-in needs a code that was sent to the user. */
export const mfaHandOver = new HandOver<{
  userData: { username?: string; password?: string };
  MFACode: MfaCode;
  userflow?: string;
}>();

/** The phone of an account is not verified yet. */
export const phoneVerificationHandOver = new HandOver<{
  username: string;
  /** The country's dialling prefix. */
  countryCode: number;
  password: string;
  pageType: 'phoneVerification';
}>();

export const emailVerificationHandOver = new HandOver<{
  /** The account signs in through Auth0. */
  auth0Flow: boolean;
}>();

/** The page that adds a line or a home account. */
export const addServicesHandOver = new HandOver<{ accountType: 'mobile' | 'home' }>();

/** The page that links all accounts of an identity document. */
export const addDocumentHandOver = new HandOver<{ isEmptyState: boolean; showSkip: boolean }>();

/** The code for a new password could not be sent. */
export const resetPhonePasswordHandOver = new HandOver<{ errorMessage?: string }>();

/** The users of a business account, as the back end describes their page. */
export const usersHandOver = new HandOver<{ rolesData: BackendConfig }>();

/** What keeps the user from giving others access: nothing to share, or no verified document. */
export const addGroupHandOver = new HandOver<{ flowType: 'empty' | 'notVerified' }>();
