/*
 * Opens addresses from outside the app, for signed-out users, signed-in users and an app that is
 * already running, and checks which page appears. `goto` loads the address and so starts the app
 * anew, while `openLink` hands it to the running page, which keeps its state. Where a link needs a
 * sign-in first, the tests use `signInHere` on the open page, because the link must outlast the
 * sign-in. The payment links are followed only up to a choice or a check by the user.
 */
import type { Page } from '@playwright/test';
import { expect, signInHere, startAs, test } from './app';
import { chooseCard, checkStep, inView, openTab, shareOffer } from './purchases';

test.describe('in Bolivia, where a prepaid line opens on its balance', () => {
  test.use({ country: 'BO' });

  test('opens the tab of a deep link after the sign-in', async ({ page }) => {
    await page.goto('/mobile/consumptions');
    await expect(page).toHaveURL('/ingresar');
    await signInHere(page, 'ana@kelda.test');
    await expect(page).toHaveURL('/movil/consumos');
    await expect(page.locator('.kelda-deeplink-overlay')).toHaveCount(0);
  });
});

test('opens the account that a deep link is about', async ({ page }) => {
  await startAs(page, 'elena@kelda.test');
  await expect(page).toHaveURL('/mis-servicios');
  await page.goto('/home/billing');
  await expect(page).toHaveURL('/residencial/facturacion');
  await expect(page.locator('kelda-billing-card').first()).toBeVisible();

  // Open the app again: the deep link was already used, so the list of accounts must open instead of the bill.
  await page.goto('/mis-servicios');
  await expect(page.locator('#openAccounts0')).toBeVisible();
});

test('a deep link to a bill opens its payment, but charges nothing', async ({ page, sandbox }) => {
  await page.goto('/mobile/billing/pay?amount=partial&enteredAmount=12&paymentmethod=creditCard');
  await signInHere(page, 'bruno@kelda.test');
  await chooseCard(page, '1111');
  await expect(checkStep(page)).toContainText('B/. 12.00');
  // The link supplies the amount of 12 and the user picks the card, yet the sandbox has no charge
  // while the check step is still unconfirmed.
  expect(sandbox.state.charges).toEqual([]);
});

test.describe('in El Salvador, where the wallet pays bills', () => {
  test.use({ country: 'SV' });

  test('a deep link to a payment by wallet asks which wallet account pays', async ({ page }) => {
    await startAs(page, 'bruno@kelda.test');
    await expect(page).toHaveURL('/movil/facturacion');
    await page.goto('/mobile/billing/pay?amount=total&paymentmethod=Async_NorvoMoney_Inv');
    await expect(page.getByRole('dialog', { name: '¿Qué cuenta Norvo Money paga?' })).toBeVisible();
  });
});

test('a deep link to automatic payment opens the account that has a bill', async ({ page }) => {
  await startAs(page, 'elena@kelda.test');
  await expect(page).toHaveURL('/mis-servicios');
  await page.goto('/home/billing/autopay');
  await expect(page).toHaveURL('/residencial/facturacion/autopago-inicio');
  await expect(page.locator('.kelda-deeplink-overlay')).toHaveCount(0);
});

test(
  'opens an offer that another customer has shared, for the user’s own line',
  { tag: '@phone' },
  async ({ page, sandbox, browser }) => {
    await startAs(page, 'bruno@kelda.test');
    await openTab(page, 'Compras');
    await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
    await shareOffer(page);
    await expect(page.getByText('Copiamos el enlace de la oferta.')).toBeVisible();
    const link = await page.evaluate(() => navigator.clipboard.readText());

    // A new browser context has its own storage, so the link opens without the first customer's
    // session. Its `baseURL` lets the relative address in the check below resolve to the same
    // server.
    const other = await (await browser.newContext({ baseURL: new URL(page.url()).origin })).newPage();
    await other.goto(link);
    await signInHere(other, 'carla@kelda.test');
    await expect(other).toHaveURL(/paquete-inicio$/);
    await expect(inView(other, 'kelda-choose-payment-method')).toContainText('301');

    // Asks for product 0 instead: `productId=A1&x=2` would become `productId=0&x=2`, as `\w+`
    // stops at the `&`. The app must then fall back on the bill page.
    await other.goto(link.replace(/productId=\w+/, 'productId=0'));
    await expect(other).toHaveURL('/movil/facturacion');
    expect(sandbox.state.charges).toEqual([]);
  },
);

test.describe('on a device', { tag: '@phone' }, () => {
  test.use({ device: 'android' });

  // The address is passed as an argument because the function runs in the page, where the
  // variables of the test don't exist.
  const openLink = (page: Page, url: string) => page.evaluate((link) => window.keldaDevice?.openLink(link), url);

  test('opens deep links after the sign-in, and while the app is running', async ({ page }) => {
    await page.goto('/mobile/services?utm_source=mail');
    await expect(page).toHaveURL('/ingresar');
    await expect.poll(() => page.evaluate(() => localStorage.getItem('UTMParams'))).toContain('mail');
    // Sign in on the page that is already open, because opening another address would restart the app.
    await signInHere(page, 'elena@kelda.test');
    await expect(page).toHaveURL('/movil/consumos');

    await openLink(page, 'kelda://home/billing');
    await expect(page).toHaveURL('/residencial/facturacion');
    await openLink(page, 'kelda://home/services');
    await expect(page).toHaveURL('/residencial/servicios');
    // Each page is opened on top of the home services, and the back key must return there. That
    // also restores the starting point for the next link.
    for (const [link, shown] of [
      ['profile', '/perfil'],
      ['privacy', '/privacidad'],
      ['change-password', '/seguridad/cambiar-contrasena'],
    ]) {
      await openLink(page, `kelda://${link}`);
      await expect(page).toHaveURL(shown);
      await page.evaluate(() => window.keldaDevice?.pressBackKey());
      await expect(page).toHaveURL('/residencial/servicios');
    }
    await openLink(page, 'kelda://dashboard');
    await expect(page).toHaveURL('/mis-servicios');
    await expect(inView(page, '#openAccounts0')).toBeVisible();
    await openLink(page, 'kelda://mobile/billing');
    await expect(page).toHaveURL('/movil/facturacion');
    // This link has another scheme and gets no check of its own. The next link must work all the
    // same, and it ends on the list of accounts.
    await openLink(page, 'com.norvo.kelda://tenant.test/callback?code=1&state=2');
    await openLink(page, 'kelda://home/voiceDetails');
    await expect(page).toHaveURL('/mis-servicios');
    await expect(page.locator('.kelda-deeplink-overlay')).toHaveCount(0);
  });

  test('keeps a deep link that arrives during the sign-in, and the typed user name', async ({ page }) => {
    await page.goto('/ingresar');
    await page.locator('#goToLogin').click();
    // The name is typed only once, before the link arrives. The sign-in below therefore succeeds
    // only if the link leaves the form as it was.
    await inView(page, '#user-text-field').fill('elena@kelda.test');
    await openLink(page, 'kelda://home/services');
    // Waits until the link is stored, so that the sign-in can't finish before there is a link to
    // follow.
    await expect.poll(() => page.evaluate(() => localStorage.getItem('deeplinkObject'))).toContain('services');
    await inView(page, '#enterEmailPassButton').click();
    await page.locator('#password-input-field').fill('Kelda123!');
    await page.locator('#enterOk').click();
    await expect(page).toHaveURL('/residencial/servicios');
  });

  test('opens a deep link after the app is unlocked, or after the next sign-in', async ({ page }) => {
    await page.goto('/ingresar');
    await page.getByRole('button', { name: 'google' }).click();
    await page.locator('#biometricVerificationActivateButton').click();
    await expect(page).toHaveURL('/movil/consumos');

    /** Returns to the app through a deep link after some minutes in the background. */
    const comeBack = (link: string, refusal?: number) =>
      page.evaluate(
        ([url, code]) => {
          // Reads the clock before it is replaced. A second return therefore adds another 400,000
          // ms, or 6 min 40 s, to the frozen time of the first.
          const [device, now] = [window.keldaDevice, Date.now() + 400_000];
          Object.assign(device ?? {}, { biometricRefusal: code });
          // The order matters: the app pauses at the old time, the clock jumps, the link arrives,
          // and only then does the app resume, so that it finds both a long absence and a link.
          device?.pause();
          Date.now = () => now;
          device?.openLink(url);
          device?.resume();
        },
        [link, refusal] as const,
      );
    await comeBack('kelda://mobile/other');
    await expect(page).toHaveURL('/movil/mas');
    // The refused unlock ends on the sign-in page, and the link must wait there until the next
    // sign-in opens the purchases.
    await comeBack('kelda://mobile/purchase/topups', -108);
    await expect(page).toHaveURL('/ingresar');
    await page.getByRole('button', { name: 'google' }).click();
    await page.locator('#biometricVerificationSkipButton').click();
    await expect(page).toHaveURL('/movil/Compras');
    await expect(page.locator('.kelda-deeplink-overlay')).toHaveCount(0);
  });
});
