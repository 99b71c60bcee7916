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
