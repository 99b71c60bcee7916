import type { BackEnds } from '../back-ends/back-ends';
import { htmlPage } from '../http/html-page';

/** Declares the operator's pages that the app opens in a browser, such as help and legal texts. */
export function pageRoutes({ outside }: BackEnds): void {
  outside.get('/backend/cms/terminos', () => page('terminos-y-condiciones'));
  outside.get('/backend/cms/datos-personales', () => page('tratamiento-de-datos-personales'));
  outside.get('/backend/cms/acceso-biometrico', () => page('acceso-biometrico'));
  outside.get('/backend/pictures/regalo.svg', () => {
    return new Response(gift, { headers: { 'content-type': 'image/svg+xml' } });
  });
  outside.get('/backend/pages/:name', ({ path }) => page(path['name']));
}

const gift = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 600 200"><rect width="600" height="200" fill="#0e6fa3"/>
<circle cx="90" cy="40" r="120" fill="#1b2f5b" opacity=".35"/><circle cx="520" cy="190" r="130" fill="#7cc8f2" opacity=".35"/>
<g fill="#fff"><rect x="250" y="80" width="100" height="80" rx="6"/><rect x="240" y="60" width="120" height="28" rx="6"/></g>
<path d="M300 60v100M300 60c-40-50-70-10 0 0 70-10 40-50 0 0" fill="none" stroke="#1b2f5b" stroke-width="8"/></svg>`;

function page(name: string): Response {
  return htmlPage(name.replaceAll('-', ' ').replace(/[<>&"]/g, ''), 'Página del operador, fuera de la app.');
}
