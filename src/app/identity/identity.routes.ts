import type { Routes } from '@angular/router';

/** The user's documents, below "/perfil". The caller guards them. */
export const IdentityRoutes: Routes = [];
