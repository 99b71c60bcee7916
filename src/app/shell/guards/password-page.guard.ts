import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { TokensService } from '@core/session/tokens.service';

/** Auth0 changes passwords by mail, so the page that requests this mail opens instead of the one for a new password. */
export const PasswordPageGuard: CanActivateFn = () =>
  !inject(TokensService).validateAuth0UnaraCountries() || inject(Router).createUrlTree([RouteNames.resetPassword]);
