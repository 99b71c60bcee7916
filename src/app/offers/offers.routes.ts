import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { isHanded } from '@core/ui/from-within';
import { PageTitles } from '@core/ui/page-titles';
import { freeSlotHandOver } from './favorites/free-slot';

/** Pages that open below a tab or the purchases page. */
export const OffersRoutes: Routes = [
  {
    path: RouteNames.favoriteNumber,
    title: PageTitles.favoriteNumber,
    loadComponent: () =>
      import('./favorites/favorite-number-page.component').then((m) => m.FavoriteNumberPageComponent),
  },
  // One address asks for the number of another line, whatever it is for.
  {
    path: RouteNames.thirdParty,
    title: PageTitles.thirdParty,
    canMatch: [isHanded(freeSlotHandOver)],
    loadComponent: () => import('./favorites/add-favorite.component').then((m) => m.AddFavoriteComponent),
  },
  {
    path: RouteNames.thirdParty,
    title: PageTitles.thirdParty,
    loadComponent: () =>
      import('./other-number/third-party-recharge.component').then((m) => m.ThirdPartyRechargeComponent),
  },
  {
    path: RouteNames.offers,
    title: PageTitles.offers,
    loadComponent: () => import('./offers-page/offers.component').then((m) => m.OffersComponent),
  },
];
