import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';

/** Pages that open below a tab or the purchases page. */
export const OffersRoutes: Routes = [
  {
    path: RouteNames.thirdParty,
    loadComponent: () =>
      import('./other-number/third-party-recharge.component').then((m) => m.ThirdPartyRechargeComponent),
  },
];
