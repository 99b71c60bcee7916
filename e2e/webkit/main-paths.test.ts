/*
 * Walks through whole journeys of the app in WebKit, the engine of iPhones, by means of the phone
 * fixture. A test opens a path, taps elements by selector or by their first words, and then waits
 * for a text or an address. Taps, typing and these checks retry by themselves for up to a minute,
 * so the steps need no waits between them, but their order matters. Tests that pay end by
 * comparing the sandbox's list of charges with what was chosen on the page.
 */
import { expect } from '@playwright/test';
import { type Phone, test } from './phone';

test('signs in, opens the tabs, and signs out', async ({ phone }) => {
  await phone.open('/ingresar');
  await phone.tap('#goToLogin');
  await phone.type('#user-text-field', 'bruno@kelda.test');
  await phone.tap('#enterEmailPassButton');
  await phone.type('#password-input-field', 'Kelda123!');
  await phone.tap('#enterOk');
  // Waiting for a text of the tab's content before the next tap shows that the tab really opened,
  // and not just that its button took the tap.
  for (const [tab, text] of [
    ['Consumos', 'Consumo de Internet'],
    ['Servicios', 'Pospago Plus 20 GB'],
    ['Más', 'Mis tarjetas'],
    ['Facturación', 'Pagar el total'],
  ]) {
    await phone.tap(tab);
    await phone.sees(text);
  }
  await phone.tap('#openDrawer');
  await phone.tap('CERRAR SESIÓN');
  await phone.isAt(/\/ingresar$/);
});

test('loads the settings only once before the texts', async ({ phone }) => {
  await phone.open('/ingresar');
  await phone.sees('Ingresa');
  // The browser lists resources in the order in which their loading started. With the texts second
  // among the JSON files, the settings can't have been loaded twice before them.
  const loaded = await phone.driver.executeScript<string[]>(
    "return performance.getEntriesByType('resource').map(({ name }) => name).filter((name) => name.endsWith('.json'))",
  );
  expect(loaded[0]).toContain('settings.json');
  expect(loaded[1]).toContain('i18n/pa.json');
});

/**
 * Stops where the cards are offered, so that the callers can go on with a stored card or a new
 * one.
 */
async function choosePackage(phone: Phone): Promise<void> {
  await phone.open('/sandbox/enter?user=ana');
  await phone.tap('Compras');
  await phone.tap('Internet 1 GB');
  await phone.tap('Tarjeta');
}

test('buys a package with a stored card', async ({ phone, sandbox }) => {
  await choosePackage(phone);
  await phone.tap('Mastercard **** 4444');
  await phone.type('#cvvCode', '739');
  await phone.tap('#continueToPayBill');
  await phone.tap('#showPaymentSummary');
  await phone.sees('¡Compra exitosa!');
  // An array in toMatchObject must also match in length, so a second charge for the same purchase
  // fails here.
  expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 1 GB', paidWith: 'Mastercard **** 4444' }]);
});

test('buys a package with a new card', async ({ phone, sandbox }) => {
  await choosePackage(phone);
  await phone.tap('#addNewCard');
  await phone.type('#cardNumber', '4111111111111111');
  await phone.type('#expDate', '1235');
  await phone.type('#cvc', '123');
  await phone.type('#nameOnCard', 'Ana Morales');
  await phone.tap('#showVerifySection');
  await phone.tap('#showPaymentSummary');
  await phone.sees('¡Compra exitosa!');
  expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 1 GB' }]);
});

test('copies the link of an offer', async ({ phone }) => {
  await phone.open('/sandbox/enter?user=ana');
  await phone.tap('Compras');
  await phone.tap('Paquetes semanales y mensuales');
  await phone.tap('Compartir');
  await phone.sees('Copiamos el enlace de la oferta.');
});

test('shows a bill’s file in place of the app, and returns to the app', async ({ phone }) => {
  await phone.open('/sandbox/enter?user=bruno');
  await phone.tap('Descargar PDF');
  // A blob address means that the file has replaced the app in this window. After the step back, a
  // tap on a tab shows that the app still reacts.
  await phone.isAt(/^blob:/);
  await phone.driver.navigate().back();
  await phone.tap('Consumos');
  await phone.sees('Consumo de Internet');
});

test.describe('in Colombia', () => {
  test.use({ country: 'CO' });

  test('pays a bill on a bank’s page, also after a step back to the app', async ({ phone, sandbox }) => {
    await phone.open('/sandbox/enter?user=bruno');
    await phone.tap('#payBill');
    await phone.tap('PSE');
    await phone.type('[role=combobox]', 'andino');
    await phone.tap('BANCO ANDINO');
    // An option in a closed list isn't drawn by itself, so the lookup checks whether the select
    // around it is visible.
    await phone.tap('#customerType option:nth-child(2)');
    await phone.tap('#continueWithSavingsAccount');
    await phone.sees('Dejar en proceso');
    // Leaves the bank's page before paying, sees the app report a pending transaction, and returns
    // to pay. One charge must result in spite of the detour.
    await phone.driver.navigate().back();
    await phone.sees('Transacción en proceso');
    await phone.driver.navigate().forward();
    await phone.tap('Pagar');
    await phone.sees('¡Pago realizado con éxito!');
    expect(sandbox.state.charges).toMatchObject([{ kind: 'invoices', paidWith: 'Async_PSE' }]);
  });
});

test.describe('in Guatemala', () => {
  test.use({ country: 'GT' });

  test('opens the shop in a window without access to the app', async ({ phone, sandbox }) => {
    sandbox.state.prepaidInShop = true;
    await phone.open('/sandbox/enter?user=ana');
    await phone.tap('IR A NORVO EN LÍNEA');
    // The driver stays in the app's window until it is told to switch, so the next two checks
    // would otherwise examine the app instead of the shop.
    await phone.goToNewWindow();
    await phone.sees('Cuenta 50255512101');
    expect(await phone.driver.executeScript('return opener')).toBeNull();
  });
});
