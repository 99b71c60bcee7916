/*
 * Checks that the amounts and states of invoices follow the payments, and that their files open,
 * are saved or are reported as unavailable. The tests choose an amount on the page of the bill and
 * hand over to payBill, which goes through the payment and returns to the start. They then compare
 * the statement with the history, two components that show the same invoices.
 */
import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';
import { chooseCard, goBackToStart, inView, openTab, pay, choosePaymentMethod, summaryStep } from './purchases';

/**
 * Both components use the same ids, such as #onRecordClick0, so rows must be looked up inside one
 * of them.
 */
const statement = (page: Page) => inView(page, 'kelda-account-statement');
const history = (page: Page) => inView(page, 'kelda-invoice-history');

/**
 * The caller must have chosen the partial or the total amount before. For a home account the app
 * asks one more question between the choice of the card and the payment.
 */
async function payBill(page: Page, { isHome = false } = {}): Promise<void> {
  await inView(page, '#payBill').click();
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  if (isHome) await page.getByRole('button', { name: 'Ahora no' }).click();
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
  await goBackToStart(page);
}

test('shows the same open amount everywhere after a partial payment', { tag: '@phone' }, async ({ page }) => {
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  await statement(page).getByRole('button', { name: 'Ver todas' }).click();
  await history(page).locator('#onRecordClick0').click();
  await expect(history(page).locator('#dueAmountValue0')).toHaveText('B/. 30.00');
  await page.goBack();

  await inView(page, '#payPartial').check();
  await inView(page, '#partialAmount').fill('12.50');
  await payBill(page);
  // 30.00 less the 12.50 just paid leaves 17.50, which the bill, the statement and the history
  // must all show.
  await expect(inView(page, '#billAmount')).toHaveText('B/. 17.50');
  await statement(page).locator('#onRecordClick0').click();
  await expect(statement(page).locator('#dueAmountValue0')).toHaveText('B/. 17.50');
  await statement(page).getByRole('button', { name: 'Ver todas' }).click();
  await history(page).locator('#onRecordClick0').click();
  await expect(history(page).locator('#dueAmountValue0')).toHaveText('B/. 17.50');
});

test('opens or saves the files of an invoice, or explains why it can’t', { tag: '@desktop' }, async ({ page }) => {
  await startAs(page, 'diego@kelda.test');
  await statement(page).locator('#onRecordClick1').click();
  await expect(statement(page).locator('#hasPaymentValue1')).toHaveText('Pendiente');
  // Listen before the click and await afterwards: the new window could otherwise open before
  // anyone waits for it.
  const shown = page.waitForEvent('popup');
  await statement(page).getByRole('button', { name: 'Ver PDF' }).click();
  await shown;

  await statement(page).getByRole('button', { name: 'Más archivos' }).click();
  await history(page).locator('#onRecordClick5').click();
  await history(page).getByRole('button', { name: 'Ver PDF' }).click();
  await expect(page.getByRole('alert')).toHaveText(/ya no está disponible/);

  // The filter leaves two invoices, and rows are numbered within the filtered list, so row 0 is
  // now the first of these two.
  await history(page).getByLabel('Desde').selectOption({ index: 4 });
  await expect(history(page).getByRole('listitem')).toHaveCount(2);
  await history(page).locator('#onRecordClick0').click();
  const saved = page.waitForEvent('download');
  await history(page).getByRole('button', { name: 'Guardar XML' }).click();
  expect((await saved).suggestedFilename()).toMatch(/^F-\d+-0912_XML_\d+\.xml$/);
  await expect(page.getByRole('alert')).toContainText('descargada con éxito');
});

for (const country of ['CO', 'GT'] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test('marks all invoices as paid after an overdue bill is paid in full', { tag: '@phone' }, async ({ page }) => {
      await startAs(page, 'diego@kelda.test');
      // Two open invoices at the start prove that the payment below changes something.
      await expect(statement(page).getByText('Pendiente')).toHaveCount(2);
      await inView(page, '#payTotal').check();
      await payBill(page, { isHome: true });
      await expect(statement(page).getByText('Pagada')).toHaveCount(6);
      await statement(page).locator('#onRecordClick5').click();
      await statement(page).getByRole('button', { name: 'Descargar PDF' }).click();
      await expect(page.getByRole('alert')).toHaveText(/ya no está disponible/);
    });
  });
}
