import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { PageTitles } from '@core/ui/page-titles';

/** The last step of a sign-up. */
export const SignUpDocumentRoutes: Routes = [
  {
    path: RouteNames.addDocument,
    title: PageTitles.addDocument,
    loadComponent: () =>
      import('./documents/add-document-id/add-document-id.component').then((m) => m.AddDocumentIdComponent),
  },
];
