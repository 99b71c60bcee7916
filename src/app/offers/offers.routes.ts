import { inject } from '@angular/core';
import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { otherNumberHandOver } from '@core/payment-flow/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { opensWith } from '@core/ui/page-entry';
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
  // Two pages share this address: adding a favourite number, and buying for another line. The data that the previous
  // page hands over decide which of them opens.
  {
    path: RouteNames.thirdParty,
    title: PageTitles.thirdParty,
    canMatch: [() => inject(NavigatorService).received(freeSlotHandOver) !== undefined],
    loadComponent: () => import('./favorites/add-favorite.component').then((m) => m.AddFavoriteComponent),
  },
  {
    path: RouteNames.thirdParty,
    title: PageTitles.thirdParty,
    canActivate: [opensWith(otherNumberHandOver)],
    loadComponent: () =>
      import('./other-number/third-party-recharge.component').then((m) => m.ThirdPartyRechargeComponent),
  },
  {
    path: RouteNames.offers,
    title: PageTitles.offers,
    loadComponent: () => import('./offers-page/offers.component').then((m) => m.OffersComponent),
  },
];
