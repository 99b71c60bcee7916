import type { Properties } from '../analytics/track-records';
import { SignInPages } from '../names/routes';
import type { UserType } from '../storage/stored-keys';

export interface SessionEnd {
  /** The session expired; else the user ended it. */
  sessionExpired?: boolean;
  userDeleted?: boolean;
  /** Lands on the choice of sign-in methods instead of the e-mail page. */
  toSignInMethods?: boolean;
  /** An expired session lands as one that the user ended. */
  skipUserTypeChoice?: boolean;
  /** The caller opens the next page. Countries with Auth0 leave for its page all the same. */
  stay?: boolean;
  /** The open page signs the user in anew: nothing leads away from it, not even to Auth0's page. */
  signsInAnew?: boolean;
}

/** What is known of the user whose session ends. */
export interface EndedUser {
  userType?: UserType;
  userPhone?: string;
  currentUser?: string;
}

/** Where the user lands, and what they find filled in there. */
export interface Landing {
  path: string;
  userPhone?: string;
  currentLoggedInUser?: string;
}

/** For countries without Auth0. Who was interrupted returns to the page where they signed in. */
export function getNavigationRootAfterLogout(end: SessionEnd, user: EndedUser): Landing {
  if (!end.sessionExpired || end.skipUserTypeChoice)
    return { path: end.toSignInMethods ? SignInPages.methods : SignInPages.userName };
  if (user.userType === 'OTP') return { path: SignInPages.phone, userPhone: user.userPhone };
  if (user.userType === 'EL') return { path: SignInPages.userName, currentLoggedInUser: user.currentUser };
  return { path: SignInPages.methods };
}

/** What the events of a sign-out say of it. */
export function logoutFields({ sessionExpired, userDeleted }: SessionEnd): Properties {
  const method = sessionExpired ? 'session expiration' : userDeleted ? 'user deletion' : 'logout clicked';
  return { logout_method: method, journey: 'login' };
}
