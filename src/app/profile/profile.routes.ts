import type { Routes } from '@angular/router';

/** Below "/perfil". The caller guards them. */
export const ProfileRoutes: Routes = [];
