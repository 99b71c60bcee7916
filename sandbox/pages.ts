/*
 * Answers addresses outside the app with a minimal HTML page whose heading comes from the page's
 * name.
 */
import type { BackEnds } from './back-ends';

/** The pages of the operator that the app opens in a browser: help, legal texts, details. */
export function pageRoutes({ outside }: BackEnds): void {
  outside.get('/backend/cms/terminos', () => page('terminos-y-condiciones'));
  outside.get('/backend/cms/datos-personales', () => page('tratamiento-de-datos-personales'));
  outside.get('/backend/cms/acceso-biometrico', () => page('acceso-biometrico'));
  outside.get('/backend/pages/:name', ({ path }) => page(path['name']));
}

function page(name: string): Response {
  // Turns "acceso-biometrico" into "acceso biometrico". Markup characters are dropped because
  // htmlPage inserts its arguments unescaped.
  return htmlPage(name.replaceAll('-', ' ').replace(/[<>&"]/g, ''), 'Página del operador, fuera de la app.');
}

/**
 * Both arguments go into the markup as they are, so callers must remove or escape special
 * characters beforehand.
 */
export function htmlPage(title: string, content: string): Response {
  const text = `<!doctype html><html lang="es"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title><body style="font:16px sans-serif;margin:2rem"><h1>${title}</h1><p>${content}</p>`;
  return new Response(text, { headers: { 'content-type': 'text/html; charset=utf-8' } });
}
