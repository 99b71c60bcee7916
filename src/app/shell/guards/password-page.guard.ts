import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { TokensService } from '@core/session/tokens.service';

/** Auth0 changes its passwords by a mail, which another page has sent. */
export const PasswordPageGuard: CanActivateFn = () =>
  !inject(TokensService).validateAuth0UnaraCountries() || inject(Router).createUrlTree([RouteNames.resetPassword]);
