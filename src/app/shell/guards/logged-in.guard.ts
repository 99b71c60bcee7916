import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { RouteNames } from '@core/names/routes';
import { endPasswordFlow, entersPassword } from '@core/session/password-flow';
import { idToken } from '@core/storage/stored-keys';

/**
 * Opens a page only if a user is signed in. If the app was asking the user for their password, opening another page
 * ends that.
 */
export const LoggedInGuard: CanActivateFn = (_, { url }) => {
  if (!idToken.get()) {
    inject(NavController).setDirection('root');
    return inject(Router).createUrlTree([RouteNames.loginMethod]);
  }
  if (!entersPassword(url)) endPasswordFlow();
  return true;
};
