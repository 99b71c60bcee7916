/*
 * Checks what protects an account: the password, the sign-out of all sessions, the lock by
 * biometrics and the consent to network measurement. The tests change a setting on its page and
 * then look for the effect elsewhere, such as in a second session, in the calls to the simulated
 * device or in the state of the back end. The order of steps matters, since counts of prompts and
 * stored consents carry over from one step to the next.
 */
import type { Page } from '@playwright/test';
import { signInByLine, expect, signedInUrl, signIn, test } from './app';
import { inView } from './purchases';
import { isMeasuring, setDevice } from './simulated-device';

const newPassword = 'Nueva123!';

async function changePassword(page: Page, old: string): Promise<void> {
  await inView(page, '#oldPassword').fill(old);
  await inView(page, '#newPassword').fill(newPassword);
  await inView(page, 'kelda-change-password').getByRole('button', { name: 'GUARDAR CONTRASEÑA' }).click();
}

// The first attempt gives a wrong current password and has to leave the form open for the second.
test('accepts only the new password after a change', async ({ page }) => {
  await signIn(page, 'ana@kelda.test');
  await expect(page).toHaveURL(signedInUrl);
  await page.goto('/seguridad');
  await inView(page, '#onChangePassword').click();
  await changePassword(page, 'Otra1234!');
  await expect(page.getByRole('alert').filter({ hasText: 'Revise su contraseña actual' })).toBeVisible();
  await changePassword(page, 'Kelda123!');
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(page).toHaveURL('/ingresar/correo');

  // Without a third argument `signIn` uses the old password, which has to be refused now.
  await signIn(page, 'ana@kelda.test');
  await expect(page.locator('#errorMessageNotEmailPhone:visible')).not.toBeEmpty();
  await signIn(page, 'ana@kelda.test', newPassword);
  await expect(page).toHaveURL(signedInUrl);
});

test('a global sign-out ends other sessions, and keeps this one until its token expires', async ({
  page,
  browser,
  baseURL,
  sandbox,
}) => {
  // A context of its own has separate cookies and storage, so this page counts as another session
  // of the same user.
  const elsewhere = await (await browser.newContext({ baseURL, locale: 'es-CO' })).newPage();
  for (const one of [page, elsewhere]) {
    await signIn(one, 'ana@kelda.test');
    await expect(one).toHaveURL(signedInUrl);
  }
  await page.goto('/seguridad/sesiones');
  await inView(page, '#globalLogoutButtonClick').click();
  await expect(page.getByText('Hemos cerrado todas tus sesiones')).toBeVisible();
  // Loads the page anew to show that this session still gets data: its token hasn't expired yet.
  await page.goto('/mis-servicios');
  await expect(page.getByText('Saldo principal')).toBeVisible();

  // Once the tokens have expired, the other session would have to renew itself. The global
  // sign-out has made that impossible, so it ends at the sign-in page.
  sandbox.expireTokens();
  await elsewhere.goto('/mis-servicios');
  await elsewhere.locator('ion-alert button').last().click();
  await expect(elsewhere).toHaveURL(/ingresar/);
  await elsewhere.context().close();
});

test.describe('in a session without a password', () => {
  test.use({ country: 'CO' });

  // Both addresses lead to the same form, and both have to be refused. The path in the title keeps
  // the two tests apart.
  for (const path of ['/seguridad/cambiar-contrasena', '/change-password'])
    test(
      `refuses to change the password at ${path}, and explains why`,
      { tag: '@phone' },
      async ({ page, sandbox }) => {
        await signInByLine(page, sandbox, 'elena');
        await page.goto(path);
        await expect(page).toHaveURL(signedInUrl);
        await expect(page.getByText('¿Modificar perfil?')).toBeVisible();
        await expect(inView(page, 'kelda-change-password')).toHaveCount(0);
      },
    );
});

test.describe('on a device', { tag: '@phone' }, () => {
  test.use({ device: 'android' });

  // Counts the prompts since the page was loaded. Without a simulated device the result is
  // `undefined`, which fails any comparison with a number.
  const prompts = (page: Page) =>
    page.evaluate(() => window.keldaDevice?.calls.filter(({ facility }) => facility === 'biometrics').length);
  /** Sends the app to the background for ten minutes, and opens it again. */
  const stayAway = (page: Page) =>
    page.evaluate(() => {
      const device = window.keldaDevice;
      if (!device) return;
      device.clockSetBy = 600_000;
      device.pause();
      device.clockSetBy = 0;
      device.resume();
    });

  test('the switch for biometrics shows whether the lock is on, and can always be turned off', async ({ page }) => {
    await signIn(page, 'ana@kelda.test');
    await expect(page).toHaveURL(signedInUrl);
    await page.locator('kelda-profile-button:visible').click();
    await page.locator('#onGlobalLogout').click();
    await inView(page, '#onBiometricsChange').click();
    const toggle = inView(page, '#biometricsToggle');
    await expect(toggle).not.toBeChecked();

    await setDevice(page, { biometricRefusal: -108 });
    await toggle.click();
    // Waits for the prompt, because the switch is off beforehand too and the next check alone
    // would prove nothing.
    await expect.poll(() => prompts(page)).toBe(1);
    await expect(toggle).not.toBeChecked();
    await setDevice(page, { biometricRefusal: undefined });
    await toggle.click();
    await expect(toggle).toBeChecked();
    await stayAway(page);
    // One refused prompt, one that turned the lock on, and one after the return to the app make
    // three.
    await expect.poll(() => prompts(page)).toBe(3);

    // The user has removed biometrics from the device, but the app's lock is still on.
    await setDevice(page, { biometricKind: undefined, biometricRefusal: -100 });
    // Leaves the page and opens it again, so that the switch is set from the changed state of the
    // device.
    await page.goBack();
    await inView(page, '#onBiometricsChange').click();
    await expect(toggle).toBeChecked();
    await toggle.click();
    await expect(toggle).not.toBeChecked();
    await toggle.click();
    await expect(toggle).not.toBeChecked();
    await stayAway(page);
    // A prompt that doesn't come can't be awaited, so the test gives it half a second to appear.
    await page.waitForTimeout(500);
    await expect(toggle).toBeVisible();
    // Still three: neither turning the lock off, nor the failed attempt to turn it on, nor the
    // return to the app has asked for biometrics.
    expect(await prompts(page)).toBe(3);
  });
});

test.describe('in Colombia', { tag: '@phone' }, () => {
  test.use({ country: 'CO', device: 'android' });

  test('measures the network only while the back end stores the user’s consent', async ({ page, sandbox }) => {
    const permission = '/api/v2.0/app/user/permission';
    const consent = inView(page, '#authToggleID');
    // Compares the three places that have to agree: the switch, the back end's record and the
    // measurement itself. It waits for the overlay first, because a request may still be under
    // way. One user at most gives consent here, so the record holds 1 or 0 entries.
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

    // The back end refuses to withdraw the consent to network measurement, and doesn't say whether it is still stored:
    // the app must keep showing the consent as given.
    sandbox.faults.add({ method: 'DELETE', path: permission, body: { data: { success: false } }, times: 1 });
    sandbox.faults.add({ path: '/network/measurement', body: { config: { form: {} } }, times: 1 });
    await consent.click();
    await expect(page.getByRole('alert')).toBeVisible();
    await expectAll(true);
    // Here the back end does withdraw the consent and just its answer is lost, so the app has to
    // find out that the consent is gone.
    sandbox.faults.add({ method: 'DELETE', path: permission, drop: 'answer', times: 1 });
    await consent.click();
    await expectAll(false);
    // Here the request itself is lost. Nothing gets stored, and the switch has to go back to off.
    sandbox.faults.add({ method: 'POST', path: permission, drop: true, times: 1 });
    await consent.click();
    await expect(page.getByRole('alert')).toBeVisible();
    await expectAll(false);

    await consent.click();
    await expectAll(true);
    await page.goBack();
    await expect(speedTest).not.toHaveAttribute('aria-disabled');

    // Simulate that the user withdraws the consent to network measurement on another device.
    sandbox.state.measuredUsers.clear();
    // Opening the page again makes the app learn of the withdrawal, and the measurement has to
    // stop without any press on the switch.
    await page.locator('kelda-profile-button:visible').click();
    await page.locator('#privacy').click();
    await expectAll(false);
  });
});
