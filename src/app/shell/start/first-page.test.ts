/*
 * Checks `firstPage` with one table of addresses for each situation that changes its answer:
 * signed out, line selected, no account selected, device build, desktop or phone. The function
 * depends only on its argument, so the rows need no setup and can run in any order.
 */
import { expect, test } from 'vitest';
import { firstPage } from './first-page';

// The path is compared in decoded form, but the address is returned as it came, with its query and
// `%C3%B1`.
test.each([
  ['/ingresar?code=1', '/ingresar?code=1'],
  ['/ingresar/correo-contrase%C3%B1a', '/ingresar/correo-contrase%C3%B1a'],
  ['/reiniciar-contrasena', '/ingresar/correo'],
  ['/movil/consumos', '/ingresar'],
  ['/', '/ingresar'],
])('%s opens %s when nobody is signed in', (address, page) => {
  expect(firstPage({ address, isSignedIn: false, onWeb: true, isDesktop: true })).toBe(page);
});

// A flow's step is cut off with all that follows: `/movil/compras/paquete-verificar/detalles`
// becomes `/movil/compras`. For `/biometrics-verification` nothing remains, so the dashboard
// opens.
test.each([
  ['/', '/mis-servicios'],
  ['/movil/consumos', '/movil/consumos'],
  ['/movil/consumos/datos?tipo=4g', '/movil/consumos/datos?tipo=4g'],
  ['/movil/facturacion/pago-verificar', '/movil/facturacion'],
  ['/movil/compras/paquete-verificar/detalles', '/movil/compras'],
  ['/agregar-servicios/verificacion', '/mis-servicios'],
  ['/biometrics-verification', '/mis-servicios'],
  ['/perfil/verificar-telefono', '/perfil'],
  ['/residencial/facturacion', '/mis-servicios'],
])('%s opens %s when a line is selected', (address, page) => {
  expect(firstPage({ address, isSignedIn: true, accountRoot: 'movil', onWeb: true, isDesktop: true })).toBe(page);
});

// Without `accountRoot`, no tab address can match the account, while pages outside the tabs stay
// reachable.
test.each([
  ['/perfil/correo', '/perfil/correo'],
  ['/movil/consumos', '/mis-servicios'],
])('%s opens %s when no account is selected', (address, page) => {
  expect(firstPage({ address, isSignedIn: true, onWeb: true, isDesktop: true })).toBe(page);
});

// Device builds ignore the address.
test.each([
  [true, '/mis-servicios'],
  [false, '/ingresar'],
])('a device build (signed in: %s) opens %s', (isSignedIn, page) => {
  expect(firstPage({ address: '/perfil', isSignedIn, onWeb: false, isDesktop: false })).toBe(page);
});

// Only the exact purchases address is switched between `compras` and `Compras`, so
// `/movil/compras/detalles` stays.
test.each([
  ['/movil/compras/paquete-tarjeta', true, '/movil/compras'],
  ['/movil/compras/paquete-tarjeta', false, '/movil/Compras'],
  ['/movil/Compras/recarga-inicio', true, '/movil/compras'],
  ['/movil/Compras', false, '/movil/Compras'],
  ['/movil/compras/detalles', false, '/movil/compras/detalles'],
])('the address %s on a desktop (%s) opens the purchases at %s', (address, isDesktop, page) => {
  expect(firstPage({ address, isSignedIn: true, accountRoot: 'movil', onWeb: true, isDesktop })).toBe(page);
});
