import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { PageTitles } from '@core/ui/page-titles';

/** Pages for the list of linked accounts and for linking new ones. The routes that include these guard them. */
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
