import { inject } from '@angular/core';
import { Router, type Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { VerificationRoutes } from './verification/verification.routes';

const documents = RouteNames.viewDocument;

/** After a reload, or by its address, the user begins at the profile. */
const fromWithin = () => inject(Router).navigated || inject(Router).createUrlTree([RouteNames.profile]);

/** The user's documents, below "/perfil". The caller guards them. */
export const IdentityRoutes: Routes = [
  {
    path: documents,
    canActivate: [fromWithin],
    loadComponent: () =>
      import('./documents/view-document/view-document.component').then((m) => m.ViewDocumentComponent),
  },
  {
    path: `${documents}/${RouteNames.addDocumentPage}`,
    loadComponent: () => import('./documents/add-document/add-document.component').then((m) => m.AddDocumentComponent),
  },
  ...VerificationRoutes,
];
