import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { DataService } from '@core/state/data.service';
import { SETTINGS } from '@core/settings';

/** The page opens once for each sign-up, and for who has no accounts yet; without its component never. */
export const SignUpRedirectGuard: CanActivateFn = () => {
  const hasComponent = Boolean(inject(SETTINGS).documentWebComponentScriptUrl);
  if (hasComponent && inject(DataService).isRedirectFromSignUP()) return true;
  return inject(Router).createUrlTree([RouteNames.dashboard]);
};
