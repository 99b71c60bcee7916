/*
 * Plays unusual answers about accounts, profile, identity documents and linked lines. Several rows
 * share one refusal, and the document rows also share the clicks that start a verification. Where
 * `reads` is a pattern, the runner looks for that section in the text; where it is a string, the
 * whole text has to match.
 */
import type { Page } from '@playwright/test';
import { button, shown } from '../../sandbox/back-ends/values';
import type { AnswerFormRow } from './row';

/**
 * Ends at the request for the verification methods. One row replaces that answer, while the row
 * about questions gets the sandbox's usual one and goes on from there.
 */
const verifyDocument = async (page: Page) => {
  await page.locator('#onViewDocument').click();
  await page.getByRole('button', { name: 'VERIFICAR' }).click();
};

/**
 * The rows give no status with this body, so `success: false` is the only sign of the failure. An
 * app that looked at the HTTP status alone would take it for data.
 */
const refusal = { success: false, message: 'Vuelve a intentarlo mañana.' };

/** Forms of answers about the user: their accounts, profile and identity documents. */
export const userRows: AnswerFormRow[] = [
  {
    form: 'the list of accounts is refused with a successful status',
    user: 'elena@kelda.test',
    page: '/mis-servicios',
    answers: { '/accounts?': refusal },
    where: 'kelda-dashboard kelda-alert',
    reads: /no podemos obtener tus cuentas/,
  },
  {
    form: 'the name is only sent in two parts',
    user: 'oscar@kelda.test',
    page: '/perfil',
    answers: {
      'GET /users/me': {
        success: true,
        body: { digitalIdentity: { party: { givenName: 'Óscar', familyName: 'Pineda' } } },
      },
    },
    where: '#onChangeName',
    reads: 'Nombre y Apellidos Óscar Pineda',
  },
  {
    form: 'the texts about deleting a user are refused with a successful status',
    user: 'ana@kelda.test',
    page: '/perfil/borrar-usuario',
    answers: { '/accounts/deletedetails': refusal },
    where: 'kelda-delete-account ion-content',
    reads: 'Vuelve a intentarlo mañana. INTENTAR DE NUEVO',
  },
  {
    form: 'the ways to verify a document are refused with a successful status',
    user: 'oscar@kelda.test',
    page: '/perfil',
    answers: { '/verificationmethods': refusal },
    steps: verifyDocument,
    where: 'kelda-view-document kelda-alert',
    reads: /Vuelve a intentarlo mañana\./,
  },
  {
    form: 'the security questions about a document are refused with a successful status',
    user: 'oscar@kelda.test',
    page: '/perfil',
    answers: { '/verification?': refusal },
    // The question mark in `/verification?` keeps this row from matching `/verificationmethods`,
    // whose normal answer has to offer the choice "Con preguntas".
    steps: async (page) => {
      await verifyDocument(page);
      await page.getByText('Con preguntas').click();
    },
    where: 'kelda-document-verification-method kelda-alert',
    reads: /Vuelve a intentarlo mañana\./,
  },
  {
    form: 'the form for linking a line lacks the texts of its last step',
    user: 'elena@kelda.test',
    page: '/agregar-servicios',
    answers: {
      '/secondary-account-link/configuration': {
        config: { actions: { mobile: button('Móvil') }, forms: [{ mobileForm: { msisdn: shown('Número') } }] },
      },
    },
    // The number typed here returns after the prefix 507 in the expected text. The other words
    // there have to come from the app, since the answer has none for this step.
    steps: async (page) => {
      await page.locator('#onMovilClickBtn').click();
      await page.locator('#lineNumber').fill('61234567');
      await page.locator('#addMobileAccountBtn').click();
    },
    where: 'kelda-mobile-verification form',
    reads: 'Por favor ingresa el código de verificación SMS enviado a 507 61234567 Código de verificación VERIFICAR',
  },
];
