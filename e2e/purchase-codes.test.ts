/*
 * Pays for a package from the balance while the back end demands a one-time code, and checks that
 * nothing is charged before the right code arrives. Setting `sandbox.state.balanceCode` turns the
 * demand on, so it has to come before the payment. `payFromBalance` stops right after the press,
 * and `enter` answers the page that follows. Going back, reloading or a failed download must leave
 * `charges` empty.
 */
import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';
import { checkStep, choosePackage, inView, pay, choosePaymentMethod, summaryStep } from './purchases';

async function payFromBalance(page: Page): Promise<void> {
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Saldo');
  await expect(checkStep(page)).toContainText('Saldo de recargas');
  await pay(page);
}

const enter = async (page: Page, code: string) => {
  await inView(page, '#wcCode').fill(code);
  // The button is searched for by its text in the whole page, so hidden copies have to be left
  // out.
  await page.getByText('VALIDAR').locator('visible=true').click();
};

// Back ends name the component that asks for the code: it is another one in Guatemala.
const sizes = { PA: [], GT: '@phone' };
// The same test runs once per country. An empty list in `sizes` adds no tag.
for (const country of ['PA', 'GT'] as const) {
  test.describe(country, () => {
    test.use({ country });

    test(
      'charges a purchase from the balance once, after the right code',
      { tag: sizes[country] },
      async ({ page, sandbox }) => {
        sandbox.state.balanceCode = true;
        await startAs(page, 'ana@kelda.test');
        await payFromBalance(page);
        await enter(page, '000000');
        await expect(page.getByText('El código no es correcto')).toBeVisible();

        // Go back from the page that asks for the one-time code: the customer must pay nothing, and be able to try again.
        await page.goBack();
        await expect(checkStep(page)).toBeVisible();
        expect(sandbox.state.charges).toEqual([]);
        await pay(page);
        await enter(page, '123456');
        await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
        expect(sandbox.state.charges).toHaveLength(1);
        // Going back from the summary must neither reopen the page for the code nor charge again.
        await page.goBack();
        await expect(summaryStep(page)).toBeVisible();
        expect(sandbox.state.charges).toHaveLength(1);
      },
    );
  });
}

test('charges nothing if the page for the code fails to load, and offers a way back', async ({ page, sandbox }) => {
  sandbox.state.balanceCode = true;
  await startAs(page, 'ana@kelda.test');
  // Only the first download fails, so the second payment below can load the page for the code.
  sandbox.faults.add({ path: '/components/code.js', status: 503, times: 1 });
  await payFromBalance(page);
  await inView(page, '#leaveComponent').click();
  await expect(checkStep(page)).toBeVisible();
  await pay(page);
  await expect(inView(page, '#wcCode')).toBeVisible();
  await page.reload();
  // The reload has to leave the unfinished purchase, and `not.toBeEmpty` makes sure that it
  // doesn't end on a blank page.
  await expect(page).not.toHaveURL(/detalles/);
  await expect(inView(page, 'ion-content')).not.toBeEmpty();
  expect(sandbox.state.charges).toEqual([]);
});
