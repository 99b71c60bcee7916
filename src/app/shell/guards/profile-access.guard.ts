import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { injectLater } from '@core/inject-later';
import { RouteNames } from '@core/names/routes';
import { TokensService } from '@core/session/tokens.service';

/** The dashboard has its own say first. */
const ALERT_DELAY = 5000;

/** Whoever signed in without a password changes no profile. */
export const ProfileAccessGuard: CanActivateFn = () => {
  const tokens = inject(TokensService);
  if (!tokens.isHEOTPUserLoggedIn()) return true;
  const sessionEnd = injectLater(async () => (await import('@core/session/session-end.service')).SessionEndService);
  setTimeout(async () => {
    // Whoever has signed out meanwhile is asked nothing.
    if (tokens.isHEOTPUserLoggedIn()) await (await sessionEnd()).restrictModifyProfileFeature();
  }, ALERT_DELAY);
  return inject(Router).createUrlTree([RouteNames.dashboard]);
};
