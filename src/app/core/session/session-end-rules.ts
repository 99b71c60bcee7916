import type { Properties } from '../analytics/track-records';
import { SignInPages } from '../names/routes';
import type { UserType } from '../storage/stored-keys';

export interface SessionEnd {
  /** True if the session expired, false if the user ended it. */
  sessionExpired?: boolean;
  userDeleted?: boolean;
  /** True if the list of sign-in methods opens next, not the page that asks for the e-mail address. */
  toSignInMethods?: boolean;
  /** True if the same page opens after an expired session as after a sign-out. */
  skipUserTypeChoice?: boolean;
  /**
   * True if the caller that ends the session opens the next page itself. In countries with Auth0, Auth0's page for
   * signing out opens nevertheless.
   */
  callerOpensNextPage?: boolean;
  /** True if the open page stays after the end of the session, because the next sign-in takes place there. */
  signsInAnew?: boolean;
}

/** Data of the user whose session has ended: how they had signed in, their phone number and their user name. */
export interface EndedUser {
  userType?: UserType;
  userPhone?: string;
  currentUser?: string;
}

/** Page that opens after the end of a session, and the values that it fills into its form. */
export interface NextPage {
  path: string;
  userPhone?: string;
  currentLoggedInUser?: string;
}

/**
 * Chooses the page that opens after the end of a session, in countries without Auth0. After an expired session it is
 * the page on which the user signed in.
 */
export function getNavigationRootAfterLogout(end: SessionEnd, user: EndedUser): NextPage {
  if (!end.sessionExpired || end.skipUserTypeChoice)
    return { path: end.toSignInMethods ? SignInPages.methods : SignInPages.userName };
  if (user.userType === 'OTP') return { path: SignInPages.phone, userPhone: user.userPhone };
  if (user.userType === 'EL') return { path: SignInPages.userName, currentLoggedInUser: user.currentUser };
  return { path: SignInPages.methods };
}

/** Returns the properties of the analytics events of a sign-out. */
export function logoutFields({ sessionExpired, userDeleted }: SessionEnd): Properties {
  const method = sessionExpired ? 'session expiration' : userDeleted ? 'user deletion' : 'logout clicked';
  return { logout_method: method, journey: 'login' };
}
