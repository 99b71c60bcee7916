/*
 * Plays unusual configurations that the app loads before a sign-in. No row has a `user`, so the
 * runner skips `startAs` and opens the address in `page` directly, with the changed answers
 * already in place.
 */
import { link } from '../../sandbox/back-ends/values';
import { inView } from '../purchases';
import type { AnswerFormRow } from './row';

/**
 * The iOS row sends these rules as `version` beside an empty `ios_version`, and still expects the
 * alert about a required update. The empty list must not hide the general rules.
 */
const mandatoryUpdate = { enable: true, minimum: '99.0.0', latest: '99.0.0' };

/** Forms of answers that the app receives before anybody is signed in. */
export const startRows: AnswerFormRow[] = [
  {
    form: 'maintenance has no message',
    page: '/ingresar',
    answers: { '/api/app/configuration': { maintenance: { enable: true } } },
    where: 'kelda-app-under-maintenance',
    reads: 'En estos momento esta sección no está disponible. REINTENTAR',
  },
  {
    form: 'the version rules of iOS are an empty list',
    device: 'ios',
    page: '/ingresar',
    answers: { '/api/app/configuration': { version: mandatoryUpdate, ios_version: [] } },
    where: 'ion-alert',
    reads: 'Actualización requerida Se requiere una actualización de Kelda para continuar. ACTUALIZAR',
  },
  {
    form: 'the notice about new remote components has no labels for its buttons',
    device: 'android',
    page: '/ingresar',
    answers: { '/api/app/configuration': { wc_refresh: { lastUpdate: 13, title: 'Hay novedades' } } },
    // The page is already open here, so `localStorage` is that of the app. The reload starts the
    // app with 12 stored while the answer says 13, which makes the notice due.
    steps: async (page) => {
      await page.evaluate(() => localStorage.setItem('lastUpdate', '12'));
      await page.reload();
    },
    where: 'ion-alert',
    reads: 'Hay novedades AHORA NO ACTUALIZAR',
  },
  {
    form: 'the sign-in template lacks the texts about a sent link',
    page: '/ingresar/correo',
    answers: {
      '/api/login/configuration': {
        config: { actions: { secureLogin: { magicLinkLogin: link('Recibir un enlace') } } },
      },
    },
    // The address typed here has to come back in the expected text. The last click names the
    // captcha component, because its button has the same id as the one that opened it.
    steps: async (page) => {
      await inView(page, '#user-text-field').fill('ana@kelda.test');
      await inView(page, '#enterWithMagicLinkButton').click();
      await inView(page, '#user-captcha-field').fill('123456');
      await page.locator('kelda-passwordless-captcha #enterWithMagicLinkButton').click();
    },
    where: 'kelda-review-email-phone',
    reads: /Te enviaremos un enlace para que ingreses sin contraseña\.\s+ana@kelda\.test/,
  },
];
