import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';

/** What lies behind the cards. */
export const DashboardRoutes: Routes = [
  {
    path: RouteNames.network_quality_details,
    loadComponent: () =>
      import('./network-quality/network-quality-details.component').then((m) => m.NetworkQualityDetailsComponent),
  },
];
