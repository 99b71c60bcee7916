import type { Page } from '@playwright/test';
import { enterByLine, expect, startAs, test } from './app';
import { check, chooseCard, choosePackage, inView, openTab, pay, payBillWith, payWith, result } from './purchases';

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

/** As it stands on a page, where money doesn't break at the end of a line. */
const sumOf = (text: string): RegExp => new RegExp(text.replace(/[.$]/g, '\\$&').replace(' ', '\\s'));

test('a debt that changed since its card was read is shown anew, said to have changed, and paid', async ({
  page,
  sandbox,
}) => {
  sandbox.state.answerForm = 'debt that changes';
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  await expect(inView(page, '#billAmount')).toHaveText(/B\/\.\s30\.\d0/);
  const [bill] = sandbox.state.customer('bruno')?.lines.flatMap((line) => line.bill ?? []) ?? [];
  const shown = await inView(page, '#billAmount').innerText();
  await inView(page, '#payBill').click();
  const debt = `B/. ${(bill.total - bill.paid).toFixed(2)}`;
  const choice = inView(page, 'kelda-choose-payment-method');
  await expect(choice).toContainText(sumOf(debt));
  await expect(choice).toContainText(`antes ${shown}`);
  await payWith(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await expect(check(page)).toContainText(sumOf(debt));
  await expect(check(page)).toContainText('El monto cambió');
  await pay(page);
  await expect(result(page)).toContainText('¡Pago realizado con éxito!');
  expect(sandbox.state.charges).toMatchObject([{ amount: Number(debt.slice(4)) }]);
});

test('an order for another amount than was asked for says so before it is paid', async ({ page, sandbox }) => {
  sandbox.state.answerForm = 'order for another amount';
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await payWith(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await expect(check(page)).toContainText(sumOf('antes B/. 1.00'));
  await expect(check(page)).toContainText(sumOf('B/. 1.50'));
  await pay(page);
  await expect(result(page)).toContainText('¡Compra exitosa!');
  expect(sandbox.state.charges).toMatchObject([{ amount: 1.5 }]);
});

test('a renewal of whose order nothing is said shows the package, its line and its price', async ({
  page,
  sandbox,
}) => {
  sandbox.state.answerForm = 'no data';
  await startAs(page, 'carla@kelda.test');
  await openTab(page, 'Servicios');
  await page.getByRole('button', { name: /^Internet 40 GB/ }).click();
  await inView(page, '#editAutoPackEnrollment').click();
  await chooseCard(page, '1111');
  for (const text of [
    'Internet 40 GB',
    sandbox.state.customer('carla')?.lines[0].account.displayId ?? '',
    sumOf('B/. 25.00'),
  ])
    await expect(check(page)).toContainText(text);
  await pay(page);
  await expect(result(page)).toBeVisible();
  expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 40 GB', amount: 25 }]);
});

test.describe('in El Salvador', () => {
  test.use({ country: 'SV' });

  test('what the wallet’s page allowed is checked for as much as its order says', async ({ page, sandbox }) => {
    sandbox.state.wallet = 'nothing';
    sandbox.state.answerForm = 'order for another amount';
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    await payWith(page, 'Norvo Money');
    await page.getByText('Autorizar el pago').click();
    const head = check(page).locator('kelda-receiver');
    await expect(head).toContainText(sumOf('$ 1.50'));
    await expect(head).toContainText(sumOf('antes $ 1.00'));
    await pay(page);
    await expect(result(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toMatchObject([{ amount: 1.5 }]);
  });
});

test.describe('in Colombia', () => {
  test.use({ country: 'CO' });

  test('the page on which an account pays says what it pays, as it is sent', async ({ page, sandbox }) => {
    sandbox.state.answerForm = 'debt that changes';
    await startAs(page, 'bruno@kelda.test');
    await openTab(page, 'Facturación');
    await inView(page, '#payBill').click();
    await payWith(page, 'Bancolombia');
    const account = inView(page, 'kelda-choose-nequi-payment');
    await expect(account).toContainText('Pago de factura');
    const shown = /\$\s([\d.]+)/.exec(await account.locator('kelda-receiver strong').innerText())?.[1] ?? '';
    await inView(page, '#showVerifySection').click();
    await expect(result(page)).toContainText('¡Pago realizado con éxito!');
    expect(sandbox.state.charges).toMatchObject([{ amount: Number(shown.replace('.', '')) }]);
  });
});

test.describe('in Colombia, by the line alone', () => {
  test.use({ country: 'CO' });

  test('an order that is made anew after a sign-in shows its own amount, and asks for the bill alone', async ({
    page,
    sandbox,
  }) => {
    test.slow();
    sandbox.state.answerForm = 'order for another amount';
    await enterByLine(page, sandbox, 'bruno');
    await payBillWith(page, 'Tarjeta');
    await inView(page, '#useSavedCard').click();
    await inView(page, '#heLoginPassword').fill('Kelda123!');
    await inView(page, '#heLoginContinue').click();
    await page.locator('#codeInput').fill('123456');
    await page.locator('#verifyCodeSubmit').click();
    await inView(page, '#continueToPayBill').waitFor();
    const shown = await inView(page, 'kelda-bill-pay').locator('strong.sum').innerText();
    await chooseCard(page, '1111');
    await pay(page);
    await expect(result(page)).toBeVisible();
    expect(sandbox.state.charges).toMatchObject([{ amount: amountIn(shown) }]);
    const orders = sandbox.requests
      .all()
      .filter(({ method, url }) => method === 'POST' && url.includes('/purchaseorders'));
    const [first, second] = orders.map(({ body }) => JSON.parse(String(body)).amount);
    expect(second).toBe(first);
  });
});

test.describe('in Paraguay', () => {
  test.use({ country: 'PY' });

  test('before the processor’s window opens, another amount than was shown is told', async ({ page, sandbox }) => {
    sandbox.state.answerForm = 'order for another amount';
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    await payWith(page, 'Pago en Bancard');
    const opened = page.context().pages().length;
    const news = await page.getByText(/El monto cambió: antes Gs\..*, ahora Gs\./).innerText();
    expect(page.context().pages()).toHaveLength(opened);
    // The page itself says it now, and nothing is left to tell.
    const shown = await inView(page, 'kelda-choose-payment-method kelda-receiver strong').innerText();
    expect(news).toContain(`ahora ${shown}`);
    await payWith(page, 'Pago en Bancard');
    await expect.poll(() => page.context().pages()).toHaveLength(opened + 1);
  });

  test('the fee of an order is gone once another method is taken', async ({ page, sandbox }) => {
    sandbox.state.answerForm = 'order for another amount';
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    const head = inView(page, 'kelda-receiver');
    const price = await head.locator('strong').innerText();
    await payWith(page, 'Pago en Bancard');
    await expect(head.locator('strong')).not.toHaveText(price);
    await payWith(page, 'Saldo');
    await expect(check(page).locator('kelda-receiver')).toContainText(price);
    await expect(check(page)).not.toContainText('El monto cambió');
    await page.goBack();
    await expect(inView(page, 'kelda-choose-payment-method').locator('strong.sum')).toHaveText(price);
    await payWith(page, 'Saldo');
    await pay(page);
    await expect(result(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toMatchObject([{ amount: amountIn(price) }]);
  });
});

const amountIn = (text: string): number => Number(text.replace(/\D/g, ''));
