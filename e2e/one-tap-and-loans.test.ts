import { expect, startAs, test } from './app';
import { check, choosePackage, inView, openTab, pay, payWith, result } from './purchases';

test('a package that costs more than the balance is lent: check, order and line agree', async ({ page, sandbox }) => {
  const [line] = sandbox.state.customer('ana')?.lines ?? [];
  line.balance = 0;
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await payWith(page, 'Saldo');
  await expect(check(page)).toContainText('Tu saldo no es suficiente.');
  await expect(check(page)).toContainText('Internet 1 GB');
  await expect(check(page)).toContainText(/Comisión:\s*B\/\.\s0\.10/);
  await expect(check(page)).toContainText('1.10');
  await expect(check(page)).toContainText('Estás pidiendo un préstamo.');
  await pay(page);
  await expect(result(page)).toContainText('¡Listo!');
  expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 1 GB', amount: 1.1, paidWith: 'loan' }]);
});

test('a loan is chosen from the card of loans, and a double press takes it once', async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  await inView(page, '#solicitarPrestamo0').click();
  await expect(inView(page, 'kelda-loan-package')).toBeVisible();
  await inView(page, '#buyPackage1').click();
  await expect(check(page)).toContainText('Saldo de');
  await inView(page, '#showPaymentSummary').dblclick();
  await expect(result(page)).toContainText('¡Listo!');
  // What is owed isn't what the line got: it stands among the details, with its name.
  await expect(result(page).locator('.result')).not.toContainText('5.50');
  await expect(result(page)).toContainText(/Total del préstamo:\s*B\/\.\s5\.50/);
  expect(sandbox.state.charges).toMatchObject([{ product: 'Recarga', amount: 5.5, paidWith: 'loan' }]);
});

test('a package that costs nothing needs one tap', async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Regalo 500 MB');
  await inView(page, '#choosePayment0').dblclick();
  await expect(result(page)).toContainText('¡Compra exitosa!');
  expect(sandbox.state.charges).toMatchObject([{ product: 'Regalo 500 MB', amount: 0 }]);
});

test('the package taken in place of another is the one that is paid', async ({ page, sandbox }) => {
  // An offer that comes later than what the package costs isn't shown.
  sandbox.faults.add({ path: '/packets/orderdetails', delay: 500, times: 1 });
  await startAs(page, 'ana@kelda.test');
  await openTab(page, 'Compras');
  await inView(page, 'kelda-recharge-type').getByText('Minutos', { exact: false }).first().click();
  await page.getByRole('button', { name: /^100 minutos/ }).click();
  await page.locator('#acquireRecommendedOffer').click();
  await expect(inView(page, 'kelda-choose-payment-method')).toContainText('Internet 5 GB');
  await payWith(page, 'Saldo');
  await expect(check(page)).toContainText('Internet 5 GB');
  await pay(page);
  await expect(result(page)).toBeVisible();
  expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 5 GB + redes', amount: 4 }]);
});

test('a stored card pays at one tap, with its code, once', async ({ page, sandbox }) => {
  sandbox.state.oneClick = 'card with code';
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await expect(inView(page, '#oneClickPay')).toBeVisible();
  await inView(page, '#cvc').fill('123');
  await inView(page, '#oneClickPay').dblclick();
  await expect(result(page)).toContainText('¡Compra exitosa!');
  expect(sandbox.state.charges).toHaveLength(1);
});

test.describe('in Colombia', () => {
  test.use({ country: 'CO' });

  test('a stored account pays at one tap, once, though its answer is lost', async ({ page, sandbox }) => {
    sandbox.state.oneClick = 'account';
    await startAs(page, 'bruno@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    sandbox.faults.add({ path: '/purchaseordersasync/', method: 'PUT', drop: 'answer', times: 1 });
    await inView(page, '#oneClickPay').dblclick();
    await expect(result(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toHaveLength(1);
  });
});
