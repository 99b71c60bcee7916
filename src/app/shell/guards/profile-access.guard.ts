import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { injectLater } from '@core/inject-later';
import { RouteNames } from '@core/names/routes';
import { TokensService } from '@core/session/tokens.service';

/**
 * Milliseconds to wait before an alert explains that the profile requires a password. The list of accounts opens first,
 * and shows its own messages.
 */
const ALERT_DELAY = 5000;

/** Keeps users who signed in without a password out of their profile, and explains that the profile requires one. */
export const ProfileAccessGuard: CanActivateFn = () => {
  const tokens = inject(TokensService);
  if (!tokens.isHEOTPUserLoggedIn()) return true;
  const sessionEnd = injectLater(async () => (await import('@core/session/session-end.service')).SessionEndService);
  setTimeout(async () => {
    // Show no alert about the required password if the user has signed out during the delay.
    if (tokens.isHEOTPUserLoggedIn()) await (await sessionEnd()).restrictModifyProfileFeature();
  }, ALERT_DELAY);
  return inject(Router).createUrlTree([RouteNames.dashboard]);
};
