import type { Page } from '@playwright/test';
import { expect, openSession, signIn, test } from './app';
import { answerWith, connectPhone, nativeCalls, tellApp } from './device-bridge';
import { inView, openTab, openTopUps } from './purchases';

test.use({ device: 'android' });

const alert = (page: Page) => page.locator('ion-alert');

test('the app starts on a phone, scans a top-up card and reads a contact', { tag: '@phone' }, async ({ page }) => {
  await connectPhone(page);
  await signIn(page, 'elena@kelda.test');
  await expect(page).toHaveURL(openSession);
  expect(await nativeCalls(page, 'SplashScreen.hide')).toHaveLength(1);

  await page.getByRole('button', { name: 'Prepago' }).first().click();
  await openTopUps(page);
  const scan = inView(page, '#openBarCodeReader');
  await answerWith(page, { 'CapacitorBarcodeScanner.scanBarcode': { reject: { code: 'OS-PLUG-BARC-0006' } } });
  await scan.click();
  await expect.poll(() => nativeCalls(page, 'CapacitorBarcodeScanner.scanBarcode')).toHaveLength(1);
  await expect(alert(page)).toHaveCount(0);
  await answerWith(page, { 'CapacitorBarcodeScanner.scanBarcode': { ScanResult: '12345678' } });
  await scan.click();
  await expect(inView(page, '#barcodeInput')).toHaveValue('12345678');

  await inView(page, '#thirdPartyRecharge').click();
  await answerWith(page, { 'Contacts.requestPermissions': { contacts: 'denied' } });
  await page.getByRole('button', { name: 'Elegir de mis contactos' }).click();
  await alert(page).getByRole('button').last().click();
  await expect.poll(() => nativeCalls(page, 'NativeSettings.open')).toHaveLength(1);
  await answerWith(page, { 'Contacts.requestPermissions': { contacts: 'granted' } });
  await page.getByRole('button', { name: 'Elegir de mis contactos' }).click();
  await expect(inView(page, '#phoneNo')).toHaveValue('65000201');
});

test(
  'bills are opened by the phone, or kept where it has nothing to show them',
  { tag: '@phone' },
  async ({ page }) => {
    await connectPhone(page);
    await signIn(page, 'bruno@kelda.test');
    await openTab(page, 'Facturación');
    const statement = inView(page, 'kelda-account-statement');
    await statement.locator('#onRecordClick0').click();
    const open = statement.getByRole('button', { name: 'Ver PDF' });
    await open.click();
    await expect.poll(() => nativeCalls(page, 'FileViewer.openDocumentFromLocalPath')).toHaveLength(1);

    await answerWith(page, { 'FileViewer.openDocumentFromLocalPath': { reject: { message: 'No application' } } });
    await expect(async () => {
      // Right after the first press another one does nothing.
      await open.click();
      const written = await nativeCalls(page, 'Filesystem.writeFile');
      expect(written).toContainEqual(expect.objectContaining({ directory: 'DOCUMENTS' }));
    }).toPass();
  },
);

test.describe('in a country that signs in through Auth0', () => {
  test.use({ auth0: true, country: 'SV' });

  const lastPage = async (page: Page, count: number): Promise<string> => {
    await expect.poll(() => nativeCalls(page, 'Browser.open')).toHaveLength(count);
    return ((await nativeCalls(page, 'Browser.open')).at(-1) as { url: string }).url;
  };

  test('the sign-in page can be left, and only its own answer opens a session', { tag: '@phone' }, async ({ page }) => {
    await connectPhone(page);
    await page.goto('/ingresar');
    await page.locator('#goToLogin').click();
    await lastPage(page, 1);
    await tellApp(page, 'Browser.browserFinished');
    await expect.poll(() => nativeCalls(page, 'Browser.close')).toHaveLength(1);
    await expect(page.getByRole('alert')).toHaveCount(0);

    await page.locator('#goToLogin').click();
    const address = await lastPage(page, 2);
    const form = { username: 'elena@kelda.test', password: 'Kelda123!' };
    const answer = await page.request.post(address, { form, maxRedirects: 0 });
    const back = answer.headers()['location'];
    expect(back).toMatch(/^com\.norvo\.kelda:/);
    // Somebody else's sign-in, which the user never asked for.
    await tellApp(page, 'App.appUrlOpen', { url: back.replace(/state=[^&]*/, 'state=foreign') });
    await tellApp(page, 'App.appUrlOpen', { url: back });
    await expect(page).toHaveURL('/mis-servicios');
    await expect(page.getByRole('button', { name: 'Pospago' })).toBeVisible();
  });
});
