/*
 * Maps the notifications path to its page, whose component is loaded through a dynamic import when
 * it is needed.
 */
import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { PageTitles } from '@core/ui/page-titles';

export const NotificationsRoutes: Routes = [
  {
    path: RouteNames.notifications,
    title: PageTitles.notificaciones,
    loadComponent: () => import('./notifications.component').then((m) => m.NotificationsComponent),
  },
];
