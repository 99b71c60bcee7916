/*
 * Buys additional internet packages from the balance and compares what the app shows with the
 * charges in the sandbox. The first tests press every button twice and expect one charge for each
 * confirmed purchase. The others lose the answer to a purchase, then stay, reload or go back, and
 * expect the app to mention the unfinished purchase.
 */
import { expect, startAs, test } from './app';
import { inView, openTab } from './purchases';

for (const [country, dollar] of [
  ['CO', 4000],
  ['GT', 8],
] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test('charges an additional package once for each confirmation', async ({ page, sandbox }) => {
      await startAs(page, 'ana@kelda.test');
      await expect(page).toHaveURL(/consumos$/);
      const offer = inView(page, 'kelda-internet-packages').getByRole('button', { name: /^Internet adicional 1 GB/ });
      // Open the page again if it shows no offers, because the app may not have stored yet which account is open.
      await expect(async () => {
        await page.goto('/movil/consumos/ofertas');
        await offer.waitFor({ timeout: 5000 });
      }).toPass();
      // The second round proves that the guard against double presses doesn't block a later,
      // intended purchase.
      for (const times of [1, 2]) {
        await offer.dblclick();
        // Two quick presses must open one dialog, not two on top of each other.
        await expect(page.locator('ion-alert')).toHaveCount(1);
        await page.locator('#CONTINUARBtn').dblclick();
        await expect(page.getByText('ya está activo')).toBeVisible();
        await expect(page.locator('ion-loading')).toHaveCount(0);
        // The total grows by one in each round: 1 after the first and 2 after the second, although
        // each confirmation was pressed twice.
        expect(sandbox.state.charges).toHaveLength(times);
        await page.getByRole('button', { name: 'Cerrar mensaje' }).click();
      }
      const receiver = sandbox.state.customer('ana')?.lines[0].account.msisdn;
      expect(sandbox.state.charges[0]).toMatchObject({ kind: 'addons', receiver, amount: dollar, paidWith: 'balance' });
    });
  });
}

test.describe('a purchase of an additional package whose answer is lost', () => {
  test.use({ country: 'CO' });

  test.beforeEach(async ({ page, sandbox }) => {
    await startAs(page, 'carla@kelda.test');
    await openTab(page, 'Consumos');
    await openTab(page, 'Servicios');
    await inView(page, 'kelda-internet-packages')
      .getByRole('button', { name: /adicional 1 GB/ })
      .click();
    // The delay leaves 1.5 seconds in which a test can reload or go back while the purchase is
    // still under way. The answer is then lost, but the charge is made.
    sandbox.faults.add({ path: '/nol/addons/', delay: 1500, drop: 'answer', times: 1 });
    await page.locator('#CONTINUARBtn').click();
    // The overlay shows that the purchase has begun, so the tests act in the middle of it.
    await expect(page.locator('ion-loading')).toBeVisible();
  });

  test('is shown as pending', { tag: '@phone' }, async ({ page, sandbox }) => {
    await expect(page.getByText('¡Tu compra está en proceso!')).toBeVisible();
    expect(sandbox.state.charges).toHaveLength(1);
  });

  test('is mentioned after a reload', async ({ page, sandbox }) => {
    await page.reload();
    await expect(page.getByText('Antes de comprar de nuevo, revisa si ya está activa.')).toBeVisible();
    // Wait for the charge, because the page may reload before the back end has charged the purchase.
    await expect.poll(() => sandbox.state.charges).toHaveLength(1);
  });

  test('is mentioned on the page that the customer has gone to', { tag: '@desktop' }, async ({ page, sandbox }) => {
    // Leave while the answer is still awaited. The message must follow the customer to the
    // previous page.
    await page.goBack();
    await expect(page.getByText('revisa si ya está activa')).toBeVisible();
    expect(sandbox.state.charges).toHaveLength(1);
  });
});
