import { createHash } from 'node:crypto';
import type { Settings } from '@core/settings';
import type { BackEnds } from '../back-ends/back-ends';
import { refuse } from '../http/endpoints';
import { htmlPage } from '../http/html-page';

const salt = 'sandbox-shop';

/**
 * Declares the endpoints for widgets that open the operator's shop or a survey. The shop verifies the signature of the
 * link that opens it.
 */
export function linkCardRoutes({ outside, world }: BackEnds): void {
  outside.get('/backend/shop?businessUnit&accountID&hash&appID&sub&exp&redirect&[email]', ({ query }) => {
    const { businessUnit, accountID, hash, appID, sub, exp, redirect, email = '' } = query;
    const signed = [businessUnit, accountID, exp, appID, email, sub, salt].join('');
    const isKnown = world.customers.some(({ uuid }) => uuid === sub);
    if (!isKnown || hash !== createHash('sha256').update(signed).digest('hex')) throw refuse(403, 'Who are you?');
    if (!(new Date(exp) > new Date())) throw refuse(403, 'The link is too old');
    return htmlPage('Norvo en línea', `Cuenta ${accountID}, página ${redirect}`.replace(/[<>&"]/g, ''));
  });
  outside.get('/backend/survey.js', () => {
    const headers = { 'content-type': 'text/javascript; charset=utf-8' };
    return new Response(survey, { headers });
  });
}

/** Returns the app's settings for the simulated shop and the simulated survey service. */
export const linkCardSettings = (origin: string): Partial<Settings> => ({
  selfLoginBaseUrl: `${origin}/backend/shop?`,
  selfLoginSalt: salt,
  medalliaScriptUrl: `${origin}/backend/survey.js`,
  medalliaSdkEnabled: 'true',
  medalliaWebFormId: 'web-1',
  medalliaAndroidFormId: 'android-1',
  medalliaIosFormId: 'ios-1',
});

/** Script of the survey service. It shows a survey and counts the page views that the app reports. */
const survey = `window.KAMPYLE_ONSITE_SDK = {
  pageViews: 0,
  updatePageView() { this.pageViews++; },
  showForm(id) {
    const dialog = document.createElement('dialog');
    dialog.innerHTML = '<h2>¿Qué opinas de Kelda?</h2><p></p><button>Cerrar</button>';
    dialog.querySelector('p').textContent = 'Encuesta ' + id + ' de ' + window.quorvel.nps.user_email;
    dialog.querySelector('button').onclick = () => dialog.remove();
    document.body.append(dialog);
    dialog.showModal();
  },
};`;
