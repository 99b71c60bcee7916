/*
 * Pays bills in full or in part with stored cards, and follows the amount from the billing tab
 * through the check step and the summary to the sandbox's charges. Afterwards the bill must show
 * what is left to pay, or that it is paid. Other tests cover automatic payment chosen along with a
 * bill, a window that changes its width, and a bill settled elsewhere while the page is open.
 */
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

// Each row holds the country, the amount as the page formats it, the number that the sandbox must
// record, and a tag. In CO, '$ 120.000' is 120,000, because the point separates thousands there,
// while in PA 'B/. 30.00' is 30.
for (const [country, amount, paid, tag] of [
  ['PA', 'B/. 30.00', 30, undefined],
  ['CO', '$ 120.000', 120_000, '@phone'],
  ['GT', 'Q 240.00', 240, '@desktop'],
] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test('pays a bill with a stored card, and then shows it as paid', { tag }, async ({ page, sandbox }) => {
      await startAs(page, 'bruno@kelda.test');
      await openTab(page, 'Facturación');
      await expect(inView(page, '#billAmount')).toHaveText(amount);
      await inView(page, '#payBill').click();
      await choosePaymentMethod(page, 'Tarjeta');
      await chooseCard(page, '1111');
      await expect(checkStep(page)).toContainText(amount);
      await expect(checkStep(page)).toContainText('**** 1111');
      await pay(page);

      await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
      await expect(summaryStep(page)).toContainText(amount);
      expect(sandbox.state.charges).toMatchObject([{ kind: 'invoices', amount: paid, paidWith: 'VISA **** 1111' }]);
      await goBackToStart(page);
      await expect(inView(page, 'kelda-billing-card')).toContainText('Tu factura está pagada.');
      await expect(inView(page, '#payBill')).toHaveCount(0);
    });
  });
}

test('pays a part of a bill, and explains its limits', { tag: '@phone' }, async ({ page, sandbox }) => {
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  await inView(page, '#payPartial').check();
  const amount = inView(page, '#partialAmount');
  const problem = inView(page, '#partialAmountError');
  await expect(inView(page, '#partialAmountLimits')).toHaveText('Entre B/. 2.00 y B/. 30.00');
  // 1.99 and 30.01 lie one hundredth outside the limits of 2.00 and 30.00, so they test both
  // edges.
  await amount.fill('1.99');
  await expect(problem).toContainText('mayor a B/. 2.00');
  await amount.fill('30.01');
  await expect(problem).toContainText('menor a B/. 30.00');
  await expect(inView(page, '#payBill')).toHaveAttribute('aria-disabled', 'true');
  await amount.fill('12.50');
  await expect(problem).toBeHidden();
  await inView(page, '#payBill').click();
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await expect(checkStep(page)).toContainText('B/. 12.50');
  await pay(page);

  await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
  expect(sandbox.state.charges).toMatchObject([{ kind: 'invoices', amount: 12.5 }]);
  await goBackToStart(page);
  // The bill was 30.00 and 12.50 of it is paid, so 17.50 is left.
  await expect(inView(page, '#billAmount')).toHaveText('B/. 17.50');
});

test('keeps a typed amount when the window becomes narrower', { tag: '@desktop' }, async ({ page }) => {
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  await inView(page, '#payPartial').check();
  await inView(page, '#partialAmount').fill('12.50');
  // Gives the left edge of a heading. Different edges mean that the two sections stand side by
  // side, equal ones that they are stacked.
  const leftOf = async (heading: string) => (await page.getByRole('heading', { name: heading }).boundingBox())?.x;
  // Without this check, the equality awaited below could hold from the start and the resize would
  // prove nothing.
  expect(await leftOf('Pago automático')).not.toBe(await leftOf('Tu factura'));

  await page.setViewportSize({ width: 1200, height: 800 });
  await expect.poll(async () => (await leftOf('Pago automático')) === (await leftOf('Tu factura'))).toBe(true);
  await expect(inView(page, '#payPartial')).toBeChecked();
  await expect(inView(page, '#partialAmount')).toHaveValue('12.50');
  // Filling the field gave it the focus. If the new layout created the form again, the focus and
  // the typed amount would be lost.
  await expect(inView(page, '#partialAmount')).toBeFocused();
});

test('offers automatic payment with the bill of a home account', { tag: '@desktop' }, async ({ page, sandbox }) => {
  await startAs(page, 'diego@kelda.test');
  await inView(page, '#payTotal').check();
  await inView(page, '#payBill').click();
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await page.locator('#enableAutoPayment').click();
  await expect(checkStep(page)).toContainText('Tus próximas facturas también se cobrarán a esta tarjeta.');
  await pay(page);

  await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
  expect(sandbox.state.charges).toMatchObject([{ kind: 'invoices', amount: 45 }]);
  expect(sandbox.state.customer('diego')?.lines[0]).toMatchObject({ automaticPaymentCard: { id: 'diego-card-1' } });
  await goBackToStart(page);
  await expect(page.getByText('ha sido activada exitosamente')).toBeVisible();
});

test('shows a bill as paid if the customer has paid it elsewhere', { tag: '@phone' }, async ({ page, sandbox }) => {
  await startAs(page, 'bruno');
  await openTab(page, 'Facturación');
  await expect(inView(page, '#payBill')).toBeVisible();
  const bill = sandbox.state.customer('bruno')?.lines[0].bill;
  // Settle the bill behind the open page, which still offers the pay button. Pressing it must
  // discover this and show the bill as paid.
  if (bill) bill.paid = bill.total;
  await inView(page, '#payBill').click();
  await expect(page.getByText('No tienes facturas pendientes de pago.')).toBeVisible();
  await expect(inView(page, 'kelda-billing-card')).toContainText('Tu factura está pagada.');
});
