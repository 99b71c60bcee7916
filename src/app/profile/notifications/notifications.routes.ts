import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';

export const NotificationsRoutes: Routes = [
  {
    path: RouteNames.notifications,
    loadComponent: () => import('./notifications.component').then((m) => m.NotificationsComponent),
  },
];
