import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { verifyDocumentHandOver } from '@core/ui/hand-overs';
import { opensWith } from '@core/ui/page-entry';
import { preparationHandOver, questionsHandOver } from './hand-overs';

const path = `${RouteNames.viewDocument}/${RouteNames.document_verification_method}`;
const otherwise = RouteNames.profile;

export const VerificationRoutes: Routes = [
  {
    path,
    canActivate: [opensWith(verifyDocumentHandOver, { otherwise })],
    loadComponent: () =>
      import('./method/document-verification-method.component').then((m) => m.DocumentVerificationMethodComponent),
  },
  {
    path: `${path}/${RouteNames.document_verification_security_question}`,
    canActivate: [opensWith(questionsHandOver, { otherwise })],
    loadComponent: () =>
      import('./questions/document-verification-security-question.component').then(
        (m) => m.DocumentVerificationSecurityQuestionComponent,
      ),
  },
  {
    path: `${path}/${RouteNames.document_verification_preperation}`,
    canActivate: [opensWith(preparationHandOver, { otherwise })],
    loadComponent: () =>
      import('./preparation/document-verification-preparation.component').then(
        (m) => m.DocumentVerificationPreparationComponent,
      ),
  },
];
