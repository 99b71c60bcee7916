import type { Routes } from '@angular/router';
import { VerificationRoutes } from './verification/verification.routes';

/** The user's documents, below "/perfil". The caller guards them. */
export const IdentityRoutes: Routes = [...VerificationRoutes];
