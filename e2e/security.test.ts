import type { Page } from '@playwright/test';
import { enterByLine, expect, openSession, signIn, test } from './app';
import { inView } from './purchases';
import { isMeasuring, setDevice } from './simulated-device';

const newPassword = 'Nueva123!';

async function changePassword(page: Page, old: string): Promise<void> {
  await inView(page, '#oldPassword').fill(old);
  await inView(page, '#newPassword').fill(newPassword);
  await inView(page, 'kelda-change-password').getByRole('button', { name: 'GUARDAR CONTRASEÑA' }).click();
}

test('a changed password signs in, and the old one no longer', async ({ page }) => {
  await signIn(page, 'ana@kelda.test');
  await expect(page).toHaveURL(openSession);
  await page.goto('/seguridad');
  await inView(page, '#onChangePassword').click();
  await changePassword(page, 'Otra1234!');
  await expect(page.getByRole('alert').filter({ hasText: 'Revise su contraseña actual' })).toBeVisible();
  await changePassword(page, 'Kelda123!');
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(page).toHaveURL('/ingresar/correo');

  await signIn(page, 'ana@kelda.test');
  await expect(page.locator('#errorMessageNotEmailPhone:visible')).not.toBeEmpty();
  await signIn(page, 'ana@kelda.test', newPassword);
  await expect(page).toHaveURL(openSession);
});

test('a global sign-out ends the renewal of other sessions; this one goes on until its token ends', async ({
  page,
  browser,
  baseURL,
  sandbox,
}) => {
  const elsewhere = await (await browser.newContext({ baseURL, locale: 'es-CO' })).newPage();
  for (const one of [page, elsewhere]) {
    await signIn(one, 'ana@kelda.test');
    await expect(one).toHaveURL(openSession);
  }
  await page.goto('/seguridad/sesiones');
  await inView(page, '#globalLogoutButtonClick').click();
  await expect(page.getByText('Hemos cerrado todas tus sesiones')).toBeVisible();
  await page.goto('/mis-servicios');
  await expect(page.getByText('Saldo principal')).toBeVisible();

  sandbox.expireTokens();
  await elsewhere.goto('/mis-servicios');
  await elsewhere.locator('ion-alert button').last().click();
  await expect(elsewhere).toHaveURL(/ingresar/);
  await elsewhere.context().close();
});

test.describe('who came in by the line alone', () => {
  test.use({ country: 'CO' });

  for (const door of ['/seguridad/cambiar-contrasena', '/change-password'])
    test(`changes no password by ${door}, and reads why`, { tag: '@phone' }, async ({ page, sandbox }) => {
      await enterByLine(page, sandbox, 'elena');
      await page.goto(door);
      await expect(page).toHaveURL(openSession);
      await expect(page.getByText('¿Modificar perfil?')).toBeVisible();
      await expect(inView(page, 'kelda-change-password')).toHaveCount(0);
    });
});

test.describe('on a device', { tag: '@phone' }, () => {
  test.use({ device: 'android' });

  const prompts = (page: Page) =>
    page.evaluate(() => window.keldaDevice?.calls.filter(({ facility }) => facility === 'biometrics').length);
  /** The user comes back to the app after ten minutes. */
  const stayAway = (page: Page) =>
    page.evaluate(() => {
      const device = window.keldaDevice;
      if (!device) return;
      device.clockSetBy = 600_000;
      device.pause();
      device.clockSetBy = 0;
      device.resume();
    });

  test('the switch of the biometrics tells what the app does, and can always be turned off', async ({ page }) => {
    await signIn(page, 'ana@kelda.test');
    await expect(page).toHaveURL(openSession);
    await page.locator('kelda-profile-button:visible').click();
    await page.locator('#onGlobalLogout').click();
    await inView(page, '#onBiometricsChange').click();
    const toggle = inView(page, '#biometricsToggle');
    await expect(toggle).not.toBeChecked();

    await setDevice(page, { biometricRefusal: -108 });
    await toggle.click();
    await expect.poll(() => prompts(page)).toBe(1);
    await expect(toggle).not.toBeChecked();
    await setDevice(page, { biometricRefusal: undefined });
    await toggle.click();
    await expect(toggle).toBeChecked();
    await stayAway(page);
    await expect.poll(() => prompts(page)).toBe(3);

    // The device's owner has taken them off: the app would go on asking.
    await setDevice(page, { biometricKind: undefined, biometricRefusal: -100 });
    await page.goBack();
    await inView(page, '#onBiometricsChange').click();
    await expect(toggle).toBeChecked();
    await toggle.click();
    await expect(toggle).not.toBeChecked();
    await toggle.click();
    await expect(toggle).not.toBeChecked();
    await stayAway(page);
    await page.waitForTimeout(500);
    await expect(toggle).toBeVisible();
    expect(await prompts(page)).toBe(3);
  });
});

test.describe('in Colombia', { tag: '@phone' }, () => {
  test.use({ country: 'CO', device: 'android' });

  test('consent, back end, network card and measuring agree after each answer', async ({ page, sandbox }) => {
    const permission = '/api/v2.0/app/user/permission';
    const consent = inView(page, '#authToggleID');
    const expectAll = async (isGiven: boolean) => {
      await expect(page.locator('ion-loading')).toHaveCount(0);
      await expect(consent).toBeChecked({ checked: isGiven });
      expect(sandbox.state.measuredUsers.size).toBe(Number(isGiven));
      await expect.poll(() => isMeasuring(page)).toBe(isGiven);
    };
    await signIn(page, 'ana@kelda.test');
    const speedTest = inView(page, '#speedTestBtn');
    await expect(speedTest).toHaveAttribute('aria-disabled', 'true');
    await page.locator('kelda-profile-button:visible').click();
    await page.locator('#privacy').click();
    await expectAll(false);
    await consent.click();
    await expectAll(true);

    // Refused, and what is on record isn't told: it stays as it was.
    sandbox.faults.add({ method: 'DELETE', path: permission, body: { data: { success: false } }, times: 1 });
    sandbox.faults.add({ path: '/network/measurement', body: { config: { form: {} } }, times: 1 });
    await consent.click();
    await expect(page.getByRole('alert')).toBeVisible();
    await expectAll(true);
    sandbox.faults.add({ method: 'DELETE', path: permission, drop: 'answer', times: 1 });
    await consent.click();
    await expectAll(false);
    sandbox.faults.add({ method: 'POST', path: permission, drop: true, times: 1 });
    await consent.click();
    await expect(page.getByRole('alert')).toBeVisible();
    await expectAll(false);

    await consent.click();
    await expectAll(true);
    await page.goBack();
    await expect(speedTest).not.toHaveAttribute('aria-disabled');

    // Withdrawn on another device.
    sandbox.state.measuredUsers.clear();
    await page.locator('kelda-profile-button:visible').click();
    await page.locator('#privacy').click();
    await expectAll(false);
  });
});
