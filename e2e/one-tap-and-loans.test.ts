/*
 * Checks that a purchase by loan, for free or with a stored payment method creates exactly one
 * charge, with the amount that the customer was shown. The tests prepare the sandbox's state or
 * faults where needed, buy through the app, wait for the summary and then compare the sandbox's
 * list of charges. Waiting first matters, because the list is read once and not polled. Double
 * clicks stand for impatient customers.
 */
import { expect, startAs, test } from './app';
import { checkStep, choosePackage, inView, openTab, pay, choosePaymentMethod, summaryStep } from './purchases';

test('offers a loan for a package that costs more than the balance, and charges what the check shows', async ({
  page,
  sandbox,
}) => {
  // If the customer were missing, `line` would be undefined and the next statement would stop the
  // test. The balance is set before the start, so that the app loads 0.
  const [line] = sandbox.state.customer('ana')?.lines ?? [];
  line.balance = 0;
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Saldo');
  await expect(checkStep(page)).toContainText('Tu saldo no es suficiente.');
  await expect(checkStep(page)).toContainText('Internet 1 GB');
  // `\s` also matches a non-breaking space between currency and amount. The fee of 0.10 is part of
  // the total: 1.00 for the package makes 1.10, which is also the amount charged below.
  await expect(checkStep(page)).toContainText(/Comisión:\s*B\/\.\s0\.10/);
  await expect(checkStep(page)).toContainText('1.10');
  await expect(checkStep(page)).toContainText('Estás pidiendo un préstamo.');
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Listo!');
  expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 1 GB', amount: 1.1, paidWith: 'loan' }]);
});

test('takes a loan once, despite a double press', async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  await inView(page, '#solicitarPrestamo0').click();
  await expect(inView(page, 'kelda-loan-package')).toBeVisible();
  await inView(page, '#buyPackage1').click();
  await expect(checkStep(page)).toContainText('Saldo de');
  // The second click follows without a wait. `toMatchObject` also compares the length of an array,
  // so a second loan would fail the check at the end.
  await inView(page, '#showPaymentSummary').dblclick();
  await expect(summaryStep(page)).toContainText('¡Listo!');
  // The debt is higher than the loan, because it includes a fee. The summary shows the debt only in its list of
  // details, with a label of its own.
  await expect(summaryStep(page).locator('.result')).not.toContainText('5.50');
  await expect(summaryStep(page)).toContainText(/Total del préstamo:\s*B\/\.\s5\.50/);
  expect(sandbox.state.charges).toMatchObject([{ product: 'Recarga', amount: 5.5, paidWith: 'loan' }]);
});

test('buys a free package at one tap', async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Regalo 500 MB');
  await inView(page, '#choosePayment0').dblclick();
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  // A free package is recorded as a charge of 0, so a double order would show up here as a second
  // entry.
  expect(sandbox.state.charges).toMatchObject([{ product: 'Regalo 500 MB', amount: 0 }]);
});

test('charges the recommended package if the customer chooses it in place of the first one', async ({
  page,
  sandbox,
}) => {
  // Delay the details of the chosen package, because the app recommends another package only if the recommendation
  // arrives before them.
  sandbox.faults.add({ path: '/packets/orderdetails', delay: 500, times: 1 });
  await startAs(page, 'ana@kelda.test');
  await openTab(page, 'Compras');
  await inView(page, 'kelda-recharge-type').getByText('Minutos', { exact: false }).first().click();
  await page.getByRole('button', { name: /^100 minutos/ }).click();
  await page.locator('#acquireRecommendedOffer').click();
  await expect(inView(page, 'kelda-choose-payment-method')).toContainText('Internet 5 GB');
  await choosePaymentMethod(page, 'Saldo');
  await expect(checkStep(page)).toContainText('Internet 5 GB');
  await pay(page);
  await expect(summaryStep(page)).toBeVisible();
  // The screens are searched for a part of the name, while the charge has to carry the full name
  // and the price of the recommended package, not those of the 100 minutes chosen first.
  expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 5 GB + redes', amount: 4 }]);
});

test('charges a stored card once at one tap, after its code was typed', async ({ page, sandbox }) => {
  // Chooses the stored payment method before the app starts, so that the app finds it when it
  // offers the payment.
  sandbox.state.oneClick = 'card with code';
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await expect(inView(page, '#oneClickPay')).toBeVisible();
  // The code has to be filled in before the press, since this kind of stored card asks for it.
  await inView(page, '#cvc').fill('123');
  await inView(page, '#oneClickPay').dblclick();
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  expect(sandbox.state.charges).toHaveLength(1);
});

test.describe('in Colombia', () => {
  test.use({ country: 'CO' });

  test('charges a stored payment account once at one tap, even if the answer is lost', async ({ page, sandbox }) => {
    sandbox.state.oneClick = 'account';
    await startAs(page, 'bruno@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    // Drops one answer to the PUT request, after the sandbox has handled it. The charge exists,
    // but the app doesn't know, so it has to find out the result without charging again.
    sandbox.faults.add({ path: '/purchaseordersasync/', method: 'PUT', drop: 'answer', times: 1 });
    await inView(page, '#oneClickPay').dblclick();
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    // Covers two risks at once: the second click and a repeated request after the lost answer
    // could each have added a charge.
    expect(sandbox.state.charges).toHaveLength(1);
  });
});
