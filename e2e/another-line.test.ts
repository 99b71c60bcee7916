/*
 * Buys packages for the line of another customer, and checks that the app names that line during
 * the purchase and forgets it afterwards. The helpers open the other line's offers and recognise
 * the customer's own. The tests finish or leave the purchase in several ways, then expect the own
 * offers again.
 */
import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/server';
import { expect, startAs, test } from './app';
import {
  chooseCard,
  checkStep,
  goBackToStart,
  inView,
  openTab,
  pay,
  choosePaymentMethod,
  summaryStep,
} from './purchases';

/** Opens the offers that the signed-in customer can buy for carla's line. Returns the number of that line. */
async function buyForCarla(page: Page, sandbox: Sandbox): Promise<string> {
  const number = sandbox.state.customer('carla')?.lines[0].account.displayId ?? '';
  await inView(page, '#thirdPartyStartBtn').click();
  await inView(page, '#phoneNo').fill(number);
  await inView(page, '#thirdPartyContinueBtn').click();
  // Wait until the page names the receiver, so that the caller doesn't choose from offers of the
  // customer's own line.
  await expect(inView(page, 'kelda-receiver')).toContainText(number);
  return number;
}

/** Opens the purchases page, and expects the offers of the customer's own line. Only these include roaming. */
async function expectOwnOffers(page: Page): Promise<void> {
  await openTab(page, 'Compras');
  // Find the list of offers by its text, because the lists for both lines are visible during a page transition.
  const offers = (text: string) => inView(page, 'kelda-recharge-type').filter({ hasText: text });
  // Both expectations are needed: the own offers must have appeared, and those for the other line
  // must be gone once the transition is over.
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

    test('names the other line at every step of a purchase for it', { tag }, async ({ page, sandbox }) => {
      await startAs(page, 'ana@kelda.test');
      const number = await buyForCarla(page, sandbox);
      await page.getByRole('button', { name: /^Internet 1 GB/ }).click();
      await expect(inView(page, 'kelda-choose-payment-method')).toContainText(number);
      await choosePaymentMethod(page, 'Tarjeta');
      await expect(inView(page, 'kelda-bill-pay')).toContainText(number);
      await chooseCard(page, '1111');
      await expect(checkStep(page)).toContainText(number);
      await pay(page);
      await expect(summaryStep(page)).toContainText(number);
      // The pages show the displayId of the line, but a charge records its msisdn, so the two
      // checks use different fields.
      const receiver = sandbox.state.customer('carla')?.lines[0].account.msisdn;
      // The receiver is carla's line while the customer is still ana, who pays.
      expect(sandbox.state.charges).toMatchObject([{ receiver, amount, customer: 'ana@kelda.test' }]);
      await goBackToStart(page);
      await expectOwnOffers(page);
    });
  });
}

const waysOut: [name: string, tag: string, leave: (page: Page) => Promise<unknown>][] = [
  [
    'the browser’s back button',
    '@phone',
    async (page) => {
      // Going back takes two steps, first to the field for the number and then out of the
      // purchase. Waiting in between keeps the second step from overtaking the first.
      await page.goBack();
      await expect(inView(page, '#phoneNo')).toBeVisible();
      await page.goBack();
    },
  ],
  ['the close button', '@phone', (page) => page.getByRole('button', { name: 'Cerrar compras' }).click()],
  ['a change of tab', '@desktop', (page) => openTab(page, 'Consumos')],
];
for (const [name, tag, leave] of waysOut) {
  test(
    `shows the customer’s own offers again after ${name} has closed another line’s`,
    { tag },
    async ({ page, sandbox }) => {
      await startAs(page, 'ana@kelda.test');
      await buyForCarla(page, sandbox);
      await leave(page);
      await expectOwnOffers(page);
    },
  );
}

test.describe('in Nicaragua', { tag: '@phone' }, () => {
  test.use({ country: 'NI' });

  test('offers to top up the customer’s own line if its balance is too small', async ({ page, sandbox }) => {
    const [line] = sandbox.state.customer('ana')?.lines ?? [];
    // Change the balance before the sign-in, so that the app loads the small amount from the
    // start.
    line.balance = 0.5;
    await startAs(page, 'ana@kelda.test');
    await buyForCarla(page, sandbox);
    await page.getByRole('button', { name: /^Internet 1 GB/ }).click();
    await choosePaymentMethod(page, 'Saldo');
    await page.getByRole('button', { name: 'RECARGAR' }).click();
    // The top-up must be for ana's line, which pays, and not for carla's, which receives the
    // package.
    await expect(inView(page, 'kelda-recargas')).toContainText(line.account.displayId);
  });
});

test('shows the offers of the new account after a switch', { tag: '@desktop' }, async ({ page, sandbox }) => {
  // The gap skips elena's second line, which this test doesn't need.
  const [prepaid, , hybrid] = sandbox.state.customer('elena')?.lines ?? [];
  // The number can be visible in several places, so the first one is pressed.
  const openLine = (number: string) => page.getByText(number).locator('visible=true').first().click();
  await startAs(page, 'elena@kelda.test');
  await openLine(prepaid.account.displayId);
  await buyForCarla(page, sandbox);
  // Press the number of the open line first, which gives access to the other accounts, and then
  // choose the new one. The purchase for carla is still open at this point, and the switch has to
  // end it.
  await openLine(prepaid.account.displayId);
  await openLine(hybrid.account.displayId);
  await expect(page).toHaveURL(/facturacion$/);
  await expectOwnOffers(page);
});
