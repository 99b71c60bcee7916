import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';

const path = `${RouteNames.viewDocument}/${RouteNames.document_verification_method}`;

export const VerificationRoutes: Routes = [
  {
    path,
    loadComponent: () =>
      import('./method/document-verification-method.component').then((m) => m.DocumentVerificationMethodComponent),
  },
  {
    path: `${path}/${RouteNames.document_verification_security_question}`,
    loadComponent: () =>
      import('./questions/document-verification-security-question.component').then(
        (m) => m.DocumentVerificationSecurityQuestionComponent,
      ),
  },
  {
    path: `${path}/${RouteNames.document_verification_preperation}`,
    loadComponent: () =>
      import('./preparation/document-verification-preparation.component').then(
        (m) => m.DocumentVerificationPreparationComponent,
      ),
  },
];
