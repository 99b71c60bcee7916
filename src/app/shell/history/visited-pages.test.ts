/*
 * Checks the two pure functions that keep the record of visited pages, without a router or a
 * browser. One table passes a list of pages and a newly opened page to `addVisit`; the other
 * passes a record and a button press to `decideMove`. Both tables write pages as plain addresses,
 * which small helpers turn into records and back.
 */
import { expect, test } from 'vitest';
import { addVisit, decideMove } from './visited-pages';

/**
 * The name defaults to the address, which `addVisit` takes as a page that shares no tab. Only a
 * different name, such as `tab1`, makes it look for an earlier page with that name and cut the
 * list there.
 */
const page = (url: string, name = url) => ({ url, title: '', name });
const pages = (...urls: string[]) => urls.map((url) => page(url));
/**
 * Reduces results to addresses, because the list of accounts that `decideMove` may insert has a
 * title of its own, unlike the pages built here.
 */
const urls = (list: readonly { url: string }[]) => list.map(({ url }) => url);

test.each([
  ['another page', pages('/mis-servicios'), page('/perfil'), ['/mis-servicios', '/perfil']],
  ['a page that was visited before', pages('/a', '/b', '/c'), page('/b'), ['/a', '/b']],
  [
    "another account's first tab",
    [page('/mis-servicios'), page('/movil/consumos', 'tab1'), page('/movil/consumos/datos')],
    page('/residencial/facturacion', 'tab1'),
    ['/mis-servicios', '/residencial/facturacion'],
  ],
])('records the visited pages when the app opens %s', (_, past, opened, expected) => {
  expect(urls(addVisit(past, opened))).toEqual(expected);
});

/**
 * These two addresses must match an entry in `BackNavigationRules`, which isn't mocked. Otherwise
 * the move back counts as a normal one and drops the summary.
 */
const summary = '/movil/compras/paquete-confirmacion';
const verification = '/movil/compras/paquete-verificar';

const moves = [
  {
    name: 'the back button leads to the previous page',
    past: ['/mis-servicios', '/movil/consumos', '/perfil'],
    target: '/movil/consumos',
    leaves: { past: ['/mis-servicios', '/movil/consumos'], left: ['/perfil'] },
  },
  {
    name: 'the forward button stays on the open page',
    past: ['/mis-servicios', '/movil/consumos'],
    left: ['/perfil'],
    target: '/perfil',
    isForward: true,
    leaves: { past: ['/mis-servicios', '/movil/consumos'], left: [], redirectTo: '/movil/consumos' },
  },
  {
    name: 'the back button skips a second entry of the same page',
    past: ['/mis-servicios', '/movil/consumos'],
    left: ['/movil/consumos'],
    target: '/movil/consumos',
    leaves: { past: ['/mis-servicios'], left: [], redirectTo: '/mis-servicios' },
  },
  {
    name: 'the back button stays on the summary of a purchase that has ended',
    past: ['/mis-servicios', '/movil/compras', verification, summary],
    target: verification,
    leaves: { past: ['/mis-servicios', '/movil/compras', verification, summary], left: [], redirectTo: summary },
  },
  {
    name: 'the back button skips a page that only the browser has recorded',
    past: ['/mis-servicios', '/movil/consumos'],
    target: '/ingresar/correo',
    leaves: { past: ['/mis-servicios'], left: [], redirectTo: '/mis-servicios' },
  },
  {
    name: 'the back button leads from the first page to the list of accounts',
    past: ['/movil/consumos'],
    target: '/elsewhere',
    leaves: { past: ['/mis-servicios'], left: [], redirectTo: '/mis-servicios' },
  },
  {
    name: 'the back button leads from the first page to the sign-in methods when nobody is signed in',
    past: ['/ingresar/correo'],
    target: '/elsewhere',
    hasAccount: false,
    leaves: { past: ['/ingresar/correo'], left: [], redirectTo: '/ingresar' },
  },
].map(({ name, ...move }) => [name, move] as const);

test.each(moves)('%s', (_, { past, left = [], leaves, ...move }) => {
  const visits = { past: pages(...past), left: pages(...left) };
  // The defaults come before the spread, so a case overrides them. With an account,
  // `/movil/consumos` alone first becomes `/mis-servicios`, `/movil/consumos`, and going back then
  // leaves `/mis-servicios`.
  const result = decideMove(visits, { isForward: false, hasAccount: true, ...move });
  // A case that names no `redirectTo` expects none: the browser's own move stands.
  expect({ ...result, past: urls(result.past), left: urls(result.left) }).toEqual({ redirectTo: undefined, ...leaves });
});
