/*
 * Checks the payment of several bills at once, from the choice of the bills to the charges that
 * the sandbox records. Both tests open the same list through `openBills`, and follow the total as
 * bills drop out of it. The first pays two of three bills despite double clicks and a lost answer,
 * and then looks at each account. The second has a bill paid behind the page's back, which the
 * page must notice before it takes money.
 */
import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';
import { chooseCard, checkStep, goBackToStart, inView, openTab, choosePaymentMethod, summaryStep } from './purchases';

test.use({ country: 'CO' });

const bill = (page: Page) => inView(page, 'kelda-billing-card');
const total = (page: Page) => inView(page, '#totalAmount');

async function openBills(page: Page): Promise<void> {
  await startAs(page, 'elena@kelda.test');
  await page.getByRole('button', { name: 'Pospago Plus' }).click();
  await openTab(page, 'Facturación');
  await inView(page, '#openMultiplePayment').click();
}

async function changeTo(page: Page, account: string): Promise<void> {
  await page.locator('#openAccountsNoHeaderTitle:visible').click();
  await page.locator('ion-modal').getByRole('button', { name: account }).click();
  // Wait until the dialog is gone, or the next step could still find its buttons or be covered by
  // it.
  await expect(page.locator('ion-modal')).toHaveCount(0);
}

test('pays the bills of several accounts at once, and then shows each of them as paid', async ({ page, sandbox }) => {
  await openBills(page);
  await expect(total(page)).toHaveText('$ 372.000');
  // The customer can't deselect an overdue bill.
  await expect(inView(page, '#homePayment0')).toBeDisabled();
  await expect(page.getByText('Está vencida: siempre se incluye en el pago.')).toHaveCount(1);
  // Takes out the bill of 72,000: 372,000 − 72,000 = 300,000. The remaining sum is made up of the
  // charges of 180,000 and 120,000 checked below.
  await inView(page, '#mobilePayment1').uncheck();
  await expect(total(page)).toHaveText('$ 300.000');
  // The second click of an impatient customer must not disturb the step that follows.
  await inView(page, '#payBills').dblclick();

  await expect(inView(page, 'kelda-choose-payment-method')).toContainText('$ 300.000');
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await expect(checkStep(page)).toContainText('$ 300.000');
  // Loses one answer to the payment, which the customer's second click makes harder still.
  // Whatever the page repeats, the charges below must contain each bill just once.
  sandbox.faults.add({ path: '/purchaseorders/', method: 'PUT', drop: 'answer', times: 1 });
  await inView(page, '#showPaymentSummary').dblclick();

  await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
  await expect(summaryStep(page)).toContainText('$ 300.000');
  expect(sandbox.state.charges.map(({ receiver, amount }) => [receiver, amount])).toEqual([
    ['85044417', 180_000],
    ['573005512502', 120_000],
  ]);
  await goBackToStart(page);
  await expect(bill(page)).toContainText('Tu factura está pagada.');
  await expect(inView(page, '#openMultiplePayment')).toHaveCount(0);
  await changeTo(page, 'Hogar Triple');
  await expect(bill(page)).toContainText('Tu factura está pagada.');
  await changeTo(page, 'Control 10 GB');
  // The bill that was deselected must still be open with its full amount.
  await expect(bill(page)).toContainText('$ 72.000');
});

test('refuses to pay bills again that were paid elsewhere meanwhile', { tag: '@phone' }, async ({ page, sandbox }) => {
  await openBills(page);
  await expect(total(page)).toHaveText('$ 372.000');
  const line = sandbox.state.customer('elena')?.lines[2];
  // Changes the sandbox directly, so the page still shows the old total of 372,000 when the
  // customer goes on to pay.
  if (line?.bill) line.bill.paid = line.bill.total;
  await inView(page, '#payBills').click();
  await expect(page.getByRole('alert')).toHaveText('Una de estas facturas ya está pagada.');
  await page.reload();
  await expect(page).toHaveURL(/\/movil\/facturacion$/);
  await inView(page, '#openMultiplePayment').click();
  await expect(total(page)).toHaveText('$ 300.000');
  await inView(page, '#payBills').click();
  // Going back from the payment must show the reduced total again, and not the one from before the
  // reload.
  await page.goBack();
  await expect(total(page)).toHaveText('$ 300.000');
});
