import type { Page } from '@playwright/test';
import type { SimulatedDevice } from '@platform/simulated/simulated-device';
import { expect, signIn, test } from './app';

test.use({ device: 'android' });

type Script = Partial<Pick<SimulatedDevice, 'biometricKind' | 'biometricRefusal' | 'socialAccount'>>;

const script = async (page: Page, facts: Script) => {
  const device = await page.waitForFunction(() => window.keldaDevice);
  await device.evaluate((found, given) => void Object.assign(found ?? {}, given), facts);
};
const calls = (page: Page, facility: string) =>
  page.evaluate(
    (name) =>
      window.keldaDevice?.calls.filter((call) => call.facility === name).map(({ call, args }) => [call, args[0]]),
    facility,
  );
const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key);
const google = (page: Page) => page.getByRole('button', { name: 'google' });
const activate = (page: Page) => page.locator('#biometricVerificationActivateButton');

test('a Google user gets in, unlocks the app with a finger from then on, and leaves Google with the app', async ({
  page,
}) => {
  await page.goto('/ingresar');
  await google(page).click();
  await expect(page.getByText('Accede ahora con tu huella dactilar')).toBeVisible();

  await script(page, { biometricRefusal: -108 });
  await activate(page).click();
  await expect.poll(() => stored(page, 'isFromBiometrics')).toBe('true');
  expect(await stored(page, 'isBiometricsEnabled')).toBeNull();
  await expect(activate(page)).toBeVisible();

  await page.evaluate(() => delete window.keldaDevice?.biometricRefusal);
  await activate(page).click();
  await expect(page).toHaveURL(/\/movil\/consumos|\/mis-servicios/);
  expect(await stored(page, 'isBiometricsEnabled')).toBe('true');

  await page.locator('kelda-tabheader').getByRole('button', { name: 'Mi perfil' }).click();
  await page.getByRole('button', { name: 'CERRAR SESIÓN' }).click();
  await expect(page).toHaveURL('/ingresar');
  expect(await calls(page, 'social accounts')).toEqual([
    ['signIn', 'google'],
    ['signOut', 'google'],
  ]);
});

test('who has not set up biometrics is led to the settings, and finds them on coming back', async ({ page }) => {
  await page.goto('/ingresar');
  await script(page, { biometricKind: 'notSetUp' });
  await google(page).click();
  await expect(page.getByText('Accede ahora por biométricos')).toBeVisible();
  await activate(page).click();
  await page.getByRole('button', { name: 'Configurar' }).click();
  await expect.poll(() => calls(page, 'settings')).toEqual([['open', 'security']]);

  await page.evaluate(() => window.keldaDevice?.resume());
  await expect(page.getByRole('button', { name: 'Saltar' })).toBeVisible();
  await script(page, { biometricKind: 'face' });
  await page.evaluate(() => window.keldaDevice?.resume());
  await expect(page.getByText('Accede ahora por reconocimiento facial')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Saltar' })).toBeHidden();
  await page.locator('#biometricVerificationSkipButton').click();
  await expect(page).toHaveURL(/\/movil\/consumos|\/mis-servicios/);
  expect(await stored(page, 'isBiometricsEnabled')).toBe('false');
});

test('a Google user whom nobody knows reads why, is forgotten, and signs in with a password', async ({ page }) => {
  await page.goto('/ingresar');
  await script(page, { socialAccount: { email: 'nadie@kelda.test', token: 't' } });
  await google(page).click();
  await expect(page.getByText('No pudimos iniciar sesión con Google. Por favor')).toBeVisible();
  expect(await calls(page, 'social accounts')).toEqual([
    ['signIn', 'google'],
    ['signOut', 'google'],
  ]);
  expect(await stored(page, 'userType')).toBeNull();
  await signIn(page, 'ana@kelda.test');
  await expect(page).toHaveURL(/\/movil\/consumos|\/mis-servicios/);
});
