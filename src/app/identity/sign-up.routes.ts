import { inject } from '@angular/core';
import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { SETTINGS } from '@core/settings';
import { addDocumentHandOver } from '@core/ui/hand-overs';
import { opensWith } from '@core/ui/page-entry';
import { PageTitles } from '@core/ui/page-titles';

const lacksForm = () => !inject(SETTINGS).documentWebComponentScriptUrl;

/**
 * Route of the page that links an identity document: the last step of a sign-up, also offered to users without
 * accounts.
 */
export const SignUpDocumentRoutes: Routes = [
  {
    path: RouteNames.addDocument,
    title: PageTitles.addDocument,
    canActivate: [opensWith(addDocumentHandOver, { otherwise: RouteNames.dashboard, unless: lacksForm })],
    loadComponent: () =>
      import('./documents/add-document-id/add-document-id.component').then((m) => m.AddDocumentIdComponent),
  },
];
