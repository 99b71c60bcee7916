/*
 * Maps the document list, the page that adds a document and the verification pages to their paths,
 * and loads the first two components only when they are opened.
 */
import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { opensFromAppOnly } from '@core/ui/page-entry';
import { PageTitles } from '@core/ui/page-titles';
import { VerificationRoutes } from './verification/verification.routes';

const documents = RouteNames.viewDocument;

/** Routes of the user's identity documents, below "/perfil". The parent route has the guards. */
export const IdentityRoutes: Routes = [
  {
    path: documents,
    canActivate: [opensFromAppOnly(RouteNames.profile)],
    loadComponent: () =>
      import('./documents/view-document/view-document.component').then((m) => m.ViewDocumentComponent),
  },
  {
    path: `${documents}/${RouteNames.addDocumentPage}`,
    title: PageTitles.addDocument,
    // A sibling of the list's route, not a child, so the `canActivate` of that route doesn't run
    // for this page.
    loadComponent: () => import('./documents/add-document/add-document.component').then((m) => m.AddDocumentComponent),
  },
  ...VerificationRoutes,
];
