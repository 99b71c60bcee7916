/*
 * Runs the app in a browser as if it were on a phone, with a bridge that stands in for the native
 * plugins. A test connects the bridge before it opens the first page, because the app looks for
 * its plugins while it starts. From then on the test chooses what a plugin answers, sends events
 * of the device, and reads the list of recorded calls to learn what the app asked of the phone.
 * Calls arrive some time after a click, so most checks of that list poll. Answers have to be set
 * before the press that leads to the call.
 */
import type { Page } from '@playwright/test';
import { expect, signedInUrl, signIn, test } from './app';
import { setNativeAnswers, connectPhone, nativeCalls, sendDeviceEvent } from './device-bridge';
import { inView, openTab, openTopUps, shareOffer } from './purchases';

// Holds for the whole file. The tests that run once per platform override it in their own group.
test.use({ device: 'android' });

const alert = (page: Page) => page.locator('ion-alert');

test('starts on a phone, scans a top-up card and reads a contact', { tag: '@phone' }, async ({ page }) => {
  await connectPhone(page);
  await signIn(page, 'elena@kelda.test');

  await page.getByRole('button', { name: 'Prepago' }).first().click();
  await openTopUps(page);
  const scan = inView(page, '#openBarCodeReader');
  // This rejection has to pass silently: the app may show neither an alert nor a toast for it.
  await setNativeAnswers(page, { 'CapacitorBarcodeScanner.scanBarcode': { reject: { code: 'OS-PLUG-BARC-0006' } } });
  await scan.click();
  // Waits for the recorded call first. The check for messages below would otherwise pass at once,
  // before the app had even asked for a scan.
  await expect.poll(() => nativeCalls(page, 'CapacitorBarcodeScanner.scanBarcode')).toHaveLength(1);
  await expect(page.locator('ion-alert, ion-toast')).toHaveCount(0);
  await setNativeAnswers(page, { 'CapacitorBarcodeScanner.scanBarcode': { ScanResult: '12345678' } });
  await scan.click();
  await expect(inView(page, '#barcodeInput')).toHaveValue('12345678');

  await inView(page, '#thirdPartyRecharge').click();
  // Answer as Android does after the user has refused access to the device's contacts once.
  await setNativeAnswers(page, { 'Contacts.requestPermissions': { contacts: 'prompt-with-rationale' } });
  await page.getByRole('button', { name: 'Elegir de mis contactos' }).click();
  // After this refusal the app explains itself in an alert, whose last button leads to the phone's
  // settings.
  await alert(page).getByRole('button').last().click();
  await expect.poll(() => nativeCalls(page, 'NativeSettings.open')).toHaveLength(1);
  // Needs no polling: the settings have been opened by now, so the app has dealt with the refusal.
  // An empty list shows that it didn't try to pick a contact without permission.
  expect(await nativeCalls(page, 'Contacts.pickContact')).toEqual([]);
  await setNativeAnswers(page, { 'Contacts.requestPermissions': { contacts: 'granted' } });
  await page.getByRole('button', { name: 'Elegir de mis contactos' }).click();
  // The test sets no answer for `Contacts.pickContact`, so this number comes from the answer that
  // the bridge already has.
  await expect(inView(page, '#phoneNo')).toHaveValue('65000201');
});

test(
  'hides the splash screen once the first page opens, even if the back end is slow',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    // The delay has to outlast the poll below. If the splash screen waited for the configuration,
    // the poll would then run out and the test would fail.
    sandbox.faults.add({ path: '/api/app/configuration', delay: 30_000 });
    await connectPhone(page);
    await page.goto('/ingresar');
    await expect.poll(() => nativeCalls(page, 'SplashScreen.hide')).toHaveLength(1);
  },
);

test(
  'deletes opened bills from the phone at the sign-out, even after a restart of the app',
  { tag: '@phone' },
  async ({ page }) => {
    await connectPhone(page);
    const copy = { path: 'bill.pdf', directory: 'CACHE' };
    await page.goto('/ingresar');
    // A start without a session already deletes the copy, before anybody has signed in. The app
    // does so without knowing whether the file exists.
    await expect.poll(() => nativeCalls(page, 'Filesystem.deleteFile')).toEqual([copy]);
    await signIn(page, 'bruno@kelda.test');
    await expect(page).toHaveURL(signedInUrl);
    // Stands for a restart of the app while the session lasts. The recorded calls start afresh
    // with the new page, so the deletion at the first start is no longer in the list.
    await page.reload();
    await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
    // A start with a session must leave the copy alone. The profile button has been pressed by
    // now, so the app is up and the list can be read without polling.
    expect(await nativeCalls(page, 'Filesystem.deleteFile')).toEqual([]);
    await page.getByRole('button', { name: 'CERRAR SESIÓN' }).click();
    await expect.poll(() => nativeCalls(page, 'Filesystem.deleteFile')).toEqual([copy]);
  },
);

// Creates the same test once per platform. The group's title contains the platform, which keeps
// the full titles distinct, as Playwright requires.
for (const platform of ['android', 'ios'] as const) {
  test.describe(`on ${platform}`, { tag: '@phone' }, () => {
    test.use({ device: platform });

    test('opens bills in the phone’s viewer, and shares offers by the phone’s dialog', async ({ page }) => {
      await connectPhone(page, platform);
      await signIn(page, 'bruno@kelda.test');
      await openTab(page, 'Facturación');
      const statement = inView(page, 'kelda-account-statement');
      await statement.locator('#onRecordClick0').click();
      const open = statement.getByRole('button', { name: 'Ver PDF' });
      await open.click();
      // Waits until the viewer has been called, so that the first press still gets the successful
      // answer and not the rejection set next.
      await expect.poll(() => nativeCalls(page, 'FileViewer.openDocumentFromLocalPath')).toHaveLength(1);

      await setNativeAnswers(page, {
        'FileViewer.openDocumentFromLocalPath': { reject: { message: 'No application' } },
      });
      // If no app can open the file, Android stores it among the user's documents, and iOS shows an error.
      const end = platform === 'android' ? 'La factura ha sido descargada' : 'no podemos obtener tu historial';
      await expect(async () => {
        // Press "Ver PDF" until the text `end` appears, because the app ignores a second press within half a second.
        await open.click();
        // The wait of 1000 ms also spaces out the presses: if the text is missing, the next press
        // comes at least a second later, beyond the half second in which the app ignores it.
        await expect(page.getByText(end)).toBeVisible({ timeout: 1000 });
      }).toPass();
      // The number of written files depends on how many presses were needed, so the test looks at
      // the last one instead of counting.
      const last = (await nativeCalls(page, 'Filesystem.writeFile')).at(-1);
      expect(last).toMatchObject({ directory: platform === 'android' ? 'DOCUMENTS' : 'CACHE' });

      await openTab(page, 'Compras');
      await setNativeAnswers(page, { 'Share.share': { reject: { message: 'Share canceled' } } });
      await shareOffer(page);
      await expect(page.getByText('Compártelo con quien quieras.')).toBeVisible();
      // Leaves the host open, but fixes the path and the order of the parameters. An address that
      // ends in `productId=12` matches, and one with a further parameter behind it doesn't.
      const link = expect.stringMatching(/^http.*\/mobile\/purchase\?category=Internet&productId=\d+$/);
      expect(await nativeCalls(page, 'Share.share')).toEqual([expect.objectContaining({ url: link })]);
    });
  });
}

test(
  'starts on a phone that lacks most plugins, and explains what doesn’t work',
  { tag: '@phone' },
  async ({ page }) => {
    // The third argument holds prepared answers, here none, and the fourth names the plugins that
    // the phone lacks.
    await connectPhone(page, 'android', {}, [
      'Device',
      'Network',
      'StatusBar',
      'SplashScreen',
      'Share',
      'Contacts',
      'CapacitorBarcodeScanner',
    ]);
    await signIn(page, 'elena@kelda.test');
    await page.getByRole('button', { name: 'Prepago' }).first().click();
    await openTab(page, 'Compras');
    await shareOffer(page);
    // Without the plugin for sharing, the app has to show the link itself on the page.
    await expect(page.getByRole('link', { name: /mobile\/purchase/ })).toBeVisible();
    await inView(page, 'kelda-recharge-type').getByText('Recargas', { exact: true }).click();
    await inView(page, '#openBarCodeReader').click();
    await expect(page.getByText('No pudimos abrir el escáner.')).toBeVisible();
    await inView(page, '#thirdPartyRecharge').click();
    await page.getByRole('button', { name: 'Elegir de mis contactos' }).click();
    await expect(page.getByText('No pudimos abrir tus contactos.')).toBeVisible();
  },
);

test('opens a deep link once, whether the app is running, locked or closed', { tag: '@phone' }, async ({ page }) => {
  const url = 'kelda://home/billing';
  const linked = '/residencial/facturacion';
  await connectPhone(page);
  await signIn(page, 'elena@kelda.test');
  await expect(page).toHaveURL(signedInUrl);
  await sendDeviceEvent(page, 'App.appUrlOpen', { url });
  await expect(page).toHaveURL(linked);

  await openTab(page, 'Más');
  // The function runs in the browser and can't see the test's variables, so the address is handed
  // over as an argument.
  await page.evaluate(async (link) => {
    localStorage.setItem('isBiometricsEnabled', 'true');
    document.dispatchEvent(new Event('pause'));
    // Lets work that the pause has put off finish before the clock's answer changes. Otherwise the
    // app could take the later time for the start of its pause.
    await new Promise((done) => setTimeout(done));
    Object.assign(window.deviceBridge?.answers ?? {}, { 'Uptime.now': { start: '7', time: 460_000 } });
    // Send the deep link before the app resumes, as Android does.
    window.deviceBridge?.sendEvent('App.appUrlOpen', { url: link });
    document.dispatchEvent(new Event('resume'));
  }, url);
  await expect(page).toHaveURL(linked);
  // The link must open after a single unlocking: neither without one, nor with a second one caused
  // by the link itself.
  expect(await nativeCalls(page, 'BiometricAuthNative.internalAuthenticate')).toHaveLength(1);

  // Now the closed app: the address is no event but the answer to the app's question how it was
  // launched.
  await connectPhone(page, 'android', { 'App.getLaunchUrl': { url } });
  await page.goto('/');
  await expect(page).toHaveURL(linked);
  // The phone still gives the same launch address after a reload. The app must remember that it
  // has followed it, and open the start page instead.
  await page.reload();
  await expect(page).toHaveURL('/mis-servicios');
  await expect(inView(page, '#openAccounts0')).toBeVisible();
});

test(
  'signs in and keeps the session on a phone without keystore, biometrics and Google',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    await connectPhone(page, 'android', {}, ['SecureStorage', 'BiometricAuthNative', 'SocialLogin']);
    await page.goto('/ingresar');
    await page.getByRole('button', { name: 'google' }).click();
    await expect(alert(page)).toContainText('no se puede ingresar con Google');
    await signIn(page, 'elena@kelda.test');
    await expect(page).toHaveURL(signedInUrl);
    // With expired tokens the app has to renew the session from what it stored, although the phone
    // has no keystore.
    sandbox.expireTokens();
    await page.goto('/');
    await expect(inView(page, '#openAccounts0')).toBeVisible();
  },
);

test.describe('in a country that uses Auth0', () => {
  test.use({ auth0: true, country: 'SV' });

  // Waits until the browser has been opened `count` times since the page was loaded, and returns
  // the latest address. The count is exact, so an unexpected extra opening fails here. Steps added
  // in between shift the later numbers.
  const lastPage = async (page: Page, count: number): Promise<string> => {
    await expect.poll(() => nativeCalls(page, 'Browser.open')).toHaveLength(count);
    return ((await nativeCalls(page, 'Browser.open')).at(-1) as { url: string }).url;
  };

  const form = { username: 'elena@kelda.test', password: 'Kelda123!' };
  // Signs in at Auth0's page without showing it. The redirect isn't followed, because it leads to
  // an address of the app that an HTTP client can't open. The request shares its cookies with the
  // page's browser context, so Auth0's session lasts beyond the call.
  const wayBack = async (page: Page, address: string): Promise<string> =>
    (await page.request.post(address, { form, maxRedirects: 0 })).headers()['location'];

  test(
    'lets the user close Auth0’s page, and accepts only the answer to its own sign-in',
    { tag: '@phone' },
    async ({ page, sandbox }) => {
      await connectPhone(page);
      await page.goto('/ingresar');
      await page.locator('#goToLogin').click();
      await lastPage(page, 1);
      await sendDeviceEvent(page, 'Browser.browserFinished');
      await expect.poll(() => nativeCalls(page, 'Browser.close')).toHaveLength(1);
      await expect(page.getByRole('alert')).toHaveCount(0);

      // Lose the connection when the user returns from Auth0's page, so that the app gets no tokens.
      sandbox.faults.add({ path: '/oauth/token', drop: true });
      await page.locator('#goToLogin').click();
      await sendDeviceEvent(page, 'App.appUrlOpen', { url: await wayBack(page, await lastPage(page, 2)) });
      await expect(page.getByRole('alert')).toContainText('Tu ingreso no ha sido posible');
      // The fault has no limit of times, so it would also break the next sign-in.
      sandbox.faults.clear();

      await page.locator('#goToLogin').click();
      const back = await wayBack(page, await lastPage(page, 3));
      expect(back).toMatch(/^com\.norvo\.kelda:/);
      // First send an answer from Auth0 with another `state`. The app must ignore it, because it belongs to a sign-in
      // that the user never started.
      await sendDeviceEvent(page, 'App.appUrlOpen', { url: back.replace(/state=[^&]*/, 'state=foreign') });
      // The foreign answer must not use up the sign-in that is under way: the genuine answer still
      // has to succeed after it.
      await sendDeviceEvent(page, 'App.appUrlOpen', { url: back });
      await expect(page).toHaveURL('/mis-servicios');
      await expect(page.getByRole('button', { name: 'Pospago' })).toBeVisible();

      // Close the browser window before it has loaded the page that ends the session at Auth0.
      await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
      await page.getByRole('button', { name: 'CERRAR SESIÓN' }).click();
      await lastPage(page, 4);
      await sendDeviceEvent(page, 'Browser.browserFinished');
      await page.locator('#goToLogin').click();
      // Asks for the sign-in page with the same cookies. A form with a password field shows that
      // the session at Auth0 has ended, although the window was closed early.
      const next = await page.request.get(await lastPage(page, 5), { maxRedirects: 0 });
      expect(await next.text()).toContain('Contraseña');
    },
  );
});
