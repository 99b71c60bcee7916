/*
 * Takes one phone customer through consent to network measurements and on to a speed test. The
 * consent box is compared with what the simulated device does, while injected faults make the back
 * end's answers differ from what the app expects. The steps build on each other: the refused
 * withdrawal leaves the consent in place, and the speed test starts from there.
 */
import { expect, startAs, test } from './app';
import { inView, openTab } from './purchases';
import { hasMeasured, isMeasuring, setDevice } from './simulated-device';

test.use({ country: 'CO', device: 'android' });

test(
  'measures the network only with consent, even if an answer about it is lost',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    // The script can run before the simulated device exists, so a 1 ms timer looks for it, then
    // stops itself and sets the permission.
    await page.addInitScript(() => {
      const told = setInterval(() => {
        if (!window.keldaDevice) return;
        clearInterval(told);
        window.keldaDevice.locationPermission = 'PROMPT';
      }, 1);
    });
    await startAs(page, 'elena@kelda.test');
    await page.getByRole('button', { name: 'No Permitir' }).click();
    await page.locator('[id^=openAccounts]').first().click();
    await openTab(page, 'Consumos');
    const consent = page.locator('#networkTerms');
    const start = page.locator('#speedTestBtn');
    await expect(consent).not.toBeChecked();
    expect(await hasMeasured(page)).toBe(false);

    // Lose the answer after the back end has stored the consent to measurements: the app must still show the consent.
    sandbox.faults.add({ method: 'POST', path: '/api/v2.0/app/user/permission', drop: 'answer', times: 1 });
    await consent.click();
    await expect(consent).toBeChecked();
    await expect.poll(() => isMeasuring(page)).toBe(true);
    await consent.click();
    await expect(consent).not.toBeChecked();
    await expect.poll(() => isMeasuring(page)).toBe(false);
    // Restores the consent for the refusal below. The fault that dropped an answer had `times: 1`,
    // so the first click used it up.
    await consent.click();

    // The back end refuses to withdraw the consent, though with the status 200: the device must go on measuring.
    const refusal = { data: { success: false } };
    sandbox.faults.add({ method: 'DELETE', path: '/api/v2.0/app/user/permission', body: refusal, times: 1 });
    await consent.click();
    await expect(page.getByRole('alert')).toBeVisible();
    await expect(consent).toBeChecked();
    await expect.poll(() => isMeasuring(page)).toBe(true);
    await start.click();
    await expect(page.getByText('45.68 Mbps')).toBeVisible({ timeout: 20_000 });

    // Changes the device's result after one successful test, so the same button now leads to the
    // advice about wifi.
    await setDevice(page, { speedTest: 'ISP mismatch' });
    await page.goBack();
    await start.click();
    await expect(page.getByText('desconecta el wifi y activa datos móviles')).toBeVisible();
    await inView(page, 'ion-alert button').click();
    await expect(start).toBeVisible();
  },
);
