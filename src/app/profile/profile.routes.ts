import type { Routes } from '@angular/router';

/** Below "/perfil". The caller guards them. */
export const ProfileRoutes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./profile-page/profile.component').then((m) => m.ProfileComponent),
  },
];
