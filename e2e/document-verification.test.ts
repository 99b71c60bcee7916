/*
 * Checks how the customer oscar gets an identity document verified, by security questions or by a
 * scan, and where the app leads him after success, refusal, a closed scan or a denied camera. All
 * tests but the one about the remote component start with beginVerification, which signs in and
 * stops where the method is chosen. Faults put into the sandbox break single requests on the way.
 * Results are read from the page and, in places, from the sandbox's state or its log of requests.
 */
import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/server';
import { expect, startAs, test } from './app';
import { inView, openTab } from './purchases';
import { setDevice } from './simulated-device';

/**
 * Reads the sandbox's state, not the page. The result is undefined when every document is
 * verified, but also when the customer doesn't exist, so only a defined result proves something.
 */
const unverifiedOf = (sandbox: Sandbox) =>
  sandbox.state.customer('oscar')?.documents.find((one) => !one.documentVerified);

async function beginVerification(page: Page): Promise<void> {
  await startAs(page, 'oscar@kelda.test');
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
  await press(page, 'Modificar perfil');
  await seen(page, 'PASAPORTE').click();
  await press(page, 'VERIFICAR');
}
/**
 * Matches part of a text, in visible elements only. Clicks and toBeVisible fail if several
 * elements match, so the text passed must be unique on the visible page.
 */
const seen = (page: Page, text: string) => page.getByText(text).locator('visible=true');
const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).locator('visible=true').click();

/**
 * Only the invoice number differs between calls, so it alone decides the outcome: '1' is refused
 * and '123456' is accepted.
 */
async function answer(page: Page, invoice: string): Promise<void> {
  await page.getByLabel('¿Cómo pagas').selectOption('Postpago');
  await page.getByLabel('¿A qué número').fill('82001');
  await page.getByLabel('última factura').fill(invoice);
  await press(page, 'VERIFICAR');
}

// The second element is merged into the fault below: {} leaves a plain drop of the answer, while
// the other adds an empty body to the same fault.
for (const [fate, fault] of [
  ['is lost', {}],
  ['is empty', { body: {} }],
] as const)
  test(`verifies a document by questions, even if the answer ${fate}`, async ({ page, sandbox }) => {
    await beginVerification(page);
    await seen(page, 'Con preguntas').click();
    await answer(page, '1');
    await expect(seen(page, 'Tus respuestas no coinciden')).toBeVisible();
    // Add the fault only now, because the refusal of the first attempt had to reach the page
    // undisturbed.
    sandbox.faults.add({ path: '/verification?', method: 'PUT', drop: 'answer', ...fault });
    await answer(page, '123456');
    await expect(page).toHaveURL('/perfil');
    await expect(seen(page, 'Tu documento y tus servicios asociados han sido verificados')).toBeVisible();
    await expect(seen(page, 'PASAPORTE')).toBeVisible();
    // This check comes after the success message, since a count of zero would also hold on a page
    // that hasn't loaded yet.
    await expect(seen(page, 'No verificado')).toHaveCount(0);
    // The browser's back button must not return to the security questions about the document.
    await page.goBack();
    await expect(page).not.toHaveURL(/documento/);
  });

test('verifies a document by a scan after an earlier one was closed half-way', async ({ page, sandbox }) => {
  // Each fault strikes once. The first breaks the loading of the scanner, the second the first
  // press of "Comenzar", so the next press opens the scanner.
  sandbox.faults.add({ path: '/facetec-sdk.js', status: 503, times: 1 });
  sandbox.faults.add({ path: '/session-tokens', drop: true, times: 1 });
  await beginVerification(page);
  await seen(page, 'Con una foto').click();
  await expect(seen(page, 'No pudimos abrir el escáner')).toBeVisible();
  await press(page, 'Comenzar');
  await expect(seen(page, 'Hubo un error')).toBeVisible();

  await press(page, 'Comenzar');
  await press(page, 'Rostro borroso');
  await press(page, 'Mi rostro');
  await press(page, 'Documento borroso');
  await press(page, 'Cerrar');
  await expect(page.locator('#faceTecSdk')).toHaveCount(0);
  // The state is read once, without retries, so the scanner must be gone before.
  expect(unverifiedOf(sandbox)).toBeDefined();

  // The new scan asks for the face again: nothing from the closed one is reused.
  await press(page, 'Comenzar');
  await press(page, 'Mi rostro');
  await press(page, 'Mi documento');
  await expect(page).toHaveURL('/perfil');
  await expect(seen(page, 'han sido verificados')).toBeVisible();
  await expect(seen(page, 'No verificado')).toHaveCount(0);
});

test('shows a refused scan as a failure in the profile', async ({ page }) => {
  await beginVerification(page);
  await seen(page, 'Con una foto').click();
  await press(page, 'Comenzar');
  await press(page, 'Otra persona');
  await expect(page).toHaveURL('/perfil');
  await expect(seen(page, 'Hubo un error')).toBeVisible();
  await expect(seen(page, 'No verificado')).toBeVisible();
});

test('returns to the remote component that asked for a verification, and from there to its tab', async ({ page }) => {
  await startAs(page, 'oscar@kelda.test');
  const backButton = inView(page, '#onBackPress').or(inView(page, '#backClickedBtn'));
  // Both passes share one sign-in. A refused face and a known face must both lead back to the same
  // tab, once through the browser's history and once through the app's own button.
  for (const { sees, ends, goBack } of [
    { sees: 'Otra persona', ends: 'Aún no sabemos quién eres', goBack: () => page.goBack() },
    { sees: 'Rostro ya conocido', ends: 'Ya sabemos que eres tú', goBack: () => backButton.click() },
  ]) {
    await openTab(page, 'Consumos');
    await press(page, 'Verificar documento');
    await seen(page, 'Con una foto').click();
    await press(page, 'Comenzar');
    await press(page, sees);
    await expect(seen(page, ends)).toBeVisible();
    await goBack();
    await expect(page).toHaveURL('/movil/consumos');
  }
});

test.describe('on a device', { tag: '@phone' }, () => {
  test.use({ device: 'android' });

  test('starts the scan only with access to the camera', async ({ page, sandbox }) => {
    await beginVerification(page);
    await seen(page, 'Con una foto').click();
    // Set the answer before pressing "Comenzar", because that press asks for the camera.
    await setDevice(page, { cameraAnswer: 'CAMERA PERMISSION DENIED' });
    await press(page, 'Comenzar');
    await expect(seen(page, 'Norvo necesita acceso a la cámara')).toBeVisible();
    await press(page, 'OK');
    await setDevice(page, { cameraAnswer: 'CAMERA PERMISSION GRANTED' });
    await press(page, 'Comenzar');
    await press(page, 'Rostro ya conocido');
    await expect(seen(page, 'han sido verificados')).toBeVisible();
    // Wait until the accounts are synchronised, because the back key is ignored while the overlay is shown.
    const synchronisations = () => sandbox.requests.to('/users/me/accounts').filter(({ method }) => method === 'PATCH');
    // The list must hold exactly one PATCH with status 200, so a repeated or failed
    // synchronisation fails the test too.
    await expect.poll(() => synchronisations().map(({ status }) => status)).toEqual([200]);
    await expect(page.locator('ion-loading')).toHaveCount(0);
    await page.evaluate(() => window.keldaDevice?.pressBackKey());
    await expect(page).toHaveURL('/movil/facturacion');
  });
});
