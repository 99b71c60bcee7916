import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { PageTitles } from '@core/ui/page-titles';

/** Routes of the list of linked accounts and of the page that links another one. `TopLevelRoutes` adds their guard. */
export const AccountsRoutes: Routes = [
  {
    path: RouteNames.dashboard,
    title: PageTitles.dashboard,
    loadComponent: () => import('./dashboard/dashboard.component').then((m) => m.DashboardComponent),
  },
  {
    path: RouteNames.addServices,
    title: PageTitles.addServices,
    loadComponent: () => import('./add-services/add-services.component').then((m) => m.AddServicesComponent),
  },
];
