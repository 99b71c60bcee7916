import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { RouteNames } from '@core/names/routes';
import { idToken } from '@core/storage/stored-keys';

/** Pages of a session open with one only. */
export const LoggedInGuard: CanActivateFn = () => {
  if (idToken.get()) return true;
  inject(NavController).setDirection('root');
  return inject(Router).createUrlTree([RouteNames.loginMethod]);
};
