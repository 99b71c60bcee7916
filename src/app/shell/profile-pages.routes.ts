import type { Routes } from '@angular/router';
import { IdentityRoutes } from '../identity/identity.routes';
import { ProfileRoutes } from '../profile/profile.routes';

/** Routes of the pages below "/perfil", the user's profile. */
export const profilePages: Routes = [...ProfileRoutes, ...IdentityRoutes];
