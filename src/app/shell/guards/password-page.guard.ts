import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { TokensService } from '@core/session/tokens.service';

/**
 * Replaces the page for a new password in countries that use Auth0. Auth0 changes passwords by mail, so the page that
 * requests this mail opens instead.
 */
export const PasswordPageGuard: CanActivateFn = () =>
  !inject(TokensService).validateAuth0UnaraCountries() || inject(Router).createUrlTree([RouteNames.resetPassword]);
