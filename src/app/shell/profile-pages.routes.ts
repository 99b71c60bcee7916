import type { Routes } from '@angular/router';
import { IdentityRoutes } from '../identity/identity.routes';
import { ProfileRoutes } from '../profile/profile.routes';

/** Pages below "/perfil". */
export const profilePages: Routes = [...ProfileRoutes, ...IdentityRoutes];
