import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/server';
import { expect, startAs, test } from './app';
import { chooseCard, check, goBackToStart, inView, openTab, pay, payWith, result } from './purchases';

/** From the card on the first tab to the offers for carla's line. */
async function buyForCarla(page: Page, sandbox: Sandbox): Promise<string> {
  const number = sandbox.state.customer('carla')?.lines[0].account.displayId ?? '';
  await inView(page, '#thirdPartyStartBtn').click();
  await inView(page, '#phoneNo').fill(number);
  await inView(page, '#thirdPartyContinueBtn').click();
  await expect(inView(page, 'kelda-receiver')).toContainText(number);
  return number;
}

/** Only the own line is offered roaming. */
async function expectOwnOffers(page: Page): Promise<void> {
  await openTab(page, 'Compras');
  // While the page changes, both are in view.
  const offers = (text: string) => inView(page, 'kelda-recharge-type').filter({ hasText: text });
  await expect(offers('Roaming')).toHaveCount(1);
  await expect(offers('Paquete para otro número')).toHaveCount(0);
}

for (const [country, amount, tag] of [
  ['PA', 1, '@phone'],
  ['GT', 8, '@desktop'],
  ['CO', 4000, '@phone'],
] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test('every step of a package for another line names that line', { tag }, async ({ page, sandbox }) => {
      await startAs(page, 'ana@kelda.test');
      const number = await buyForCarla(page, sandbox);
      await page.getByRole('button', { name: /^Internet 1 GB/ }).click();
      await expect(inView(page, 'kelda-choose-payment-method')).toContainText(number);
      await payWith(page, 'Tarjeta');
      await expect(inView(page, 'kelda-bill-pay')).toContainText(number);
      await chooseCard(page, '1111');
      await expect(check(page)).toContainText(number);
      await pay(page);
      await expect(result(page)).toContainText(number);
      const receiver = sandbox.state.customer('carla')?.lines[0].account.msisdn;
      expect(sandbox.state.charges).toMatchObject([{ receiver, amount, customer: 'ana@kelda.test' }]);
      await goBackToStart(page);
      await expectOwnOffers(page);
    });
  });
}

const waysOut: [name: string, tag: string, leave: (page: Page) => Promise<unknown>][] = [
  [
    'the browser’s way back',
    '@phone',
    async (page) => {
      await page.goBack();
      await expect(inView(page, '#phoneNo')).toBeVisible();
      await page.goBack();
    },
  ],
  ['the button that closes them', '@phone', (page) => page.getByRole('button', { name: 'Cerrar compras' }).click()],
  ['another tab', '@desktop', (page) => openTab(page, 'Consumos')],
];
for (const [name, tag, leave] of waysOut) {
  test(`the offers of another line give way to the own ones after ${name}`, { tag }, async ({ page, sandbox }) => {
    await startAs(page, 'ana@kelda.test');
    await buyForCarla(page, sandbox);
    await leave(page);
    await expectOwnOffers(page);
  });
}

test.describe('in Nicaragua', { tag: '@phone' }, () => {
  test.use({ country: 'NI' });

  test('whose balance is too small for it tops up their own line', async ({ page, sandbox }) => {
    const [line] = sandbox.state.customer('ana')?.lines ?? [];
    line.balance = 0.5;
    await startAs(page, 'ana@kelda.test');
    await buyForCarla(page, sandbox);
    await page.getByRole('button', { name: /^Internet 1 GB/ }).click();
    await payWith(page, 'Saldo');
    await page.getByRole('button', { name: 'RECARGAR' }).click();
    await expect(inView(page, 'kelda-recargas')).toContainText(line.account.displayId);
  });
});

test('who changes the account buys for that one', { tag: '@desktop' }, async ({ page, sandbox }) => {
  const [prepaid, , hybrid] = sandbox.state.customer('elena')?.lines ?? [];
  const openLine = (number: string) => page.getByText(number).locator('visible=true').first().click();
  await startAs(page, 'elena@kelda.test');
  await openLine(prepaid.account.displayId);
  await buyForCarla(page, sandbox);
  await openLine(prepaid.account.displayId);
  await openLine(hybrid.account.displayId);
  await expect(page).toHaveURL(/facturacion$/);
  await expectOwnOffers(page);
});
