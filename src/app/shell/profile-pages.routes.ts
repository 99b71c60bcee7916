import type { Routes } from '@angular/router';
import { IdentityRoutes } from '../identity/identity.routes';
import { ProfileRoutes } from '../profile/profile.routes';

export const profilePages: Routes = [...ProfileRoutes, ...IdentityRoutes];
