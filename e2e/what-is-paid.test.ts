import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';
import { check, choosePackage, inView, openTab, pay, payWith, result } from './purchases';

/** Holds back the scripts that are asked for from now on, until what it gives is called. */
async function holdScripts(page: Page): Promise<() => void> {
  let free: () => void = () => undefined;
  const held = new Promise<void>((resolve) => (free = resolve));
  await page.route(/\.js$/, async (route) => {
    await held;
    await route.continue().catch(() => undefined);
  });
  return free;
}

test.describe('in Bolivia', () => {
  test.use({ country: 'BO' });

  test('a question for a PIN that comes late is not asked above another purchase', async ({ page, sandbox }) => {
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    await payWith(page, 'Norvo Money');
    await expect(check(page)).toContainText('Bs. 7.00');
    const free = await holdScripts(page);
    await pay(page);
    await page.goBack();
    await payWith(page, 'Saldo');
    await expect(check(page)).toContainText('Saldo de recargas');
    free();
    await page.waitForLoadState('networkidle');
    await expect(page.locator('#verifyCodeSubmit')).toHaveCount(0);
    await pay(page);
    await expect(result(page)).toContainText('¡');
    expect(sandbox.state.charges).toMatchObject([{ paidWith: 'balance' }]);
  });
});

test('a recommended package that comes late is not offered above the check', async ({ page, sandbox }) => {
  sandbox.faults.add({ path: '/packets/orderdetails', delay: 500, times: 1 });
  await startAs(page, 'ana@kelda.test');
  await openTab(page, 'Compras');
  await inView(page, 'kelda-recharge-type').getByText('Minutos', { exact: false }).first().click();
  const offered = page.getByRole('button', { name: /^100 minutos/ });
  await offered.waitFor();
  const free = await holdScripts(page);
  await offered.click();
  await payWith(page, 'Saldo');
  await expect(check(page)).toContainText('100 minutos');
  free();
  await page.waitForLoadState('networkidle');
  await expect(page.locator('#acquireRecommendedOffer')).toHaveCount(0);
  await pay(page);
  await expect(result(page)).toContainText('¡Compra exitosa!');
  expect(sandbox.state.charges).toMatchObject([{ product: '100 minutos + 50 SMS' }]);
});
