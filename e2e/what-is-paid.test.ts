/*
 * Checks that the amount, product and payment method that a customer sees are those that the
 * sandbox then charges. Most tests first set a form of answer in the sandbox, such as an order for
 * another amount, then go through a purchase with the shared helpers, and compare the page with
 * the recorded charges at the end. The form must be set before the step that requests the order or
 * the bill. Two tests instead hold back scripts, to let a dialog arrive after the customer has
 * moved on.
 */
import type { Page } from '@playwright/test';
import { signInByLine, expect, startAs, test } from './app';
import {
  checkStep,
  chooseCard,
  choosePackage,
  inView,
  openTab,
  pay,
  startBillPaymentWith,
  choosePaymentMethod,
  summaryStep,
} from './purchases';

/** Holds back all scripts that the page requests from now on. The returned function releases them. */
async function holdScripts(page: Page): Promise<() => void> {
  // The promise runs its function at once, so this placeholder has been replaced by the real
  // resolver before the function returns.
  let free: () => void = () => undefined;
  const held = new Promise<void>((resolve) => (free = resolve));
  // The requests wait for one shared promise. Once it is resolved, the route stays in place but
  // lets later scripts pass without delay.
  await page.route(/\.js$/, async (route) => {
    await held;
    // Continuing fails if the page has dropped the request in the meantime, for example by
    // navigating. That doesn't matter to the test, so the error is swallowed.
    await route.continue().catch(() => undefined);
  });
  return free;
}

test.describe('in Bolivia', () => {
  test.use({ country: 'BO' });

  test('doesn’t ask for the wallet’s PIN above another purchase if the dialog loads late', async ({
    page,
    sandbox,
  }) => {
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Norvo Money');
    await expect(checkStep(page)).toContainText('Bs. 7.00');
    // Holding starts only when the check is complete. Earlier, it could stop the scripts that the
    // steps up to here need, and the test would hang before it reaches the dialog.
    const free = await holdScripts(page);
    await pay(page);
    // Leaves the check while the dialog's script is still held, and opens the check again with
    // another method. The late dialog would now belong to a purchase that the customer has given
    // up.
    await page.goBack();
    await choosePaymentMethod(page, 'Saldo');
    await expect(checkStep(page)).toContainText('Saldo de recargas');
    free();
    // Gives the released script time to arrive and run. Without this wait, the dialog would be
    // absent simply because it hadn't loaded yet, and the next check would prove nothing.
    await page.waitForLoadState('networkidle');
    await expect(page.locator('#verifyCodeSubmit')).toHaveCount(0);
    await pay(page);
    await expect(summaryStep(page)).toContainText('¡');
    expect(sandbox.state.charges).toMatchObject([{ paidWith: 'balance' }]);
  });
});

test('doesn’t offer a recommended package above the check if the dialog loads late', async ({ page, sandbox }) => {
  sandbox.faults.add({ path: '/packets/orderdetails', delay: 500, times: 1 });
  await startAs(page, 'ana@kelda.test');
  await openTab(page, 'Compras');
  await inView(page, 'kelda-recharge-type').getByText('Minutos', { exact: false }).first().click();
  const offered = page.getByRole('button', { name: /^100 minutos/ });
  await offered.waitFor();
  // The offer is already visible, so the scripts held from here on are those that the tap on it
  // requests. The customer reaches the check before they arrive.
  const free = await holdScripts(page);
  await offered.click();
  await choosePaymentMethod(page, 'Saldo');
  await expect(checkStep(page)).toContainText('100 minutos');
  free();
  await page.waitForLoadState('networkidle');
  // Checked after the network has become quiet, when a late dialog would have had its chance to
  // open. Paying afterwards shows that nothing covers the check either.
  await expect(page.locator('#acquireRecommendedOffer')).toHaveCount(0);
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  expect(sandbox.state.charges).toMatchObject([{ product: '100 minutos + 50 SMS' }]);
});

/** Matches an amount as pages show it: with a non-breaking space. */
const sumOf = (text: string): RegExp => new RegExp(text.replace(/[.$]/g, '\\$&').replace(' ', '\\s'));

test('shows old and new amount of a changed bill, and charges the new one', async ({ page, sandbox }) => {
  sandbox.state.answerForm = 'debt that changes';
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  await expect(inView(page, '#billAmount')).toHaveText(/B\/\.\s30\.\d0/);
  // Lines without a bill add nothing to the list, so this takes the first bill that any of the
  // customer's lines has.
  const [bill] = sandbox.state.customer('bruno')?.lines.flatMap((line) => line.bill ?? []) ?? [];
  const shown = await inView(page, '#billAmount').innerText();
  await inView(page, '#payBill').click();
  // The expected debt comes from the sandbox's own record and not from the page, so a wrong amount
  // on the page can't confirm itself.
  const debt = `B/. ${(bill.total - bill.paid).toFixed(2)}`;
  const choice = inView(page, 'kelda-choose-payment-method');
  await expect(choice).toContainText(sumOf(debt));
  await expect(choice).toContainText(`antes ${shown}`);
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await expect(checkStep(page)).toContainText(sumOf(debt));
  await expect(checkStep(page)).toContainText('El monto cambió');
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
  // Cuts off the four characters of the currency sign and its space: "B/. 30.50" gives 30.5.
  expect(sandbox.state.charges).toMatchObject([{ amount: Number(debt.slice(4)) }]);
});

test('shows at the check that the order has another amount than the package', async ({ page, sandbox }) => {
  sandbox.state.answerForm = 'order for another amount';
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await expect(checkStep(page)).toContainText(sumOf('antes B/. 1.00'));
  await expect(checkStep(page)).toContainText(sumOf('B/. 1.50'));
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  // The order's amount counts, not the package's price of 1.00 that the customer saw first.
  expect(sandbox.state.charges).toMatchObject([{ amount: 1.5 }]);
});

test('shows package, line and price of a renewal, even if the order lacks them', async ({ page, sandbox }) => {
  sandbox.state.answerForm = 'no data';
  await startAs(page, 'carla@kelda.test');
  await openTab(page, 'Servicios');
  await page.getByRole('button', { name: /^Internet 40 GB/ }).click();
  await inView(page, '#editAutoPackEnrollment').click();
  await chooseCard(page, '1111');
  // Texts and patterns can stand in one list because toContainText takes both. The price needs a
  // pattern for its non-breaking space.
  for (const text of [
    'Internet 40 GB',
    sandbox.state.customer('carla')?.lines[0].account.displayId ?? '',
    sumOf('B/. 25.00'),
  ])
    await expect(checkStep(page)).toContainText(text);
  await pay(page);
  await expect(summaryStep(page)).toBeVisible();
  expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 40 GB', amount: 25 }]);
});

test.describe('in El Salvador', () => {
  test.use({ country: 'SV' });

  test('shows the amount of the order at the check after the wallet’s page', async ({ page, sandbox }) => {
    sandbox.state.wallet = 'nothing';
    sandbox.state.answerForm = 'order for another amount';
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Norvo Money');
    await page.getByText('Autorizar el pago').click();
    // Limits the search to the head of the step, so the amounts can't be found by chance in
    // another part of it.
    const head = checkStep(page).locator('kelda-receiver');
    await expect(head).toContainText(sumOf('$ 1.50'));
    await expect(head).toContainText(sumOf('antes $ 1.00'));
    await pay(page);
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toMatchObject([{ amount: 1.5 }]);
  });
});

test.describe('in Colombia', () => {
  test.use({ country: 'CO' });

  test('the step for choosing a paying account shows the amount that is then charged', async ({ page, sandbox }) => {
    sandbox.state.answerForm = 'debt that changes';
    await startAs(page, 'bruno@kelda.test');
    await openTab(page, 'Facturación');
    await inView(page, '#payBill').click();
    await choosePaymentMethod(page, 'Bancolombia');
    const account = inView(page, 'kelda-choose-nequi-payment');
    await expect(account).toContainText('Pago de factura');
    // Takes the digits and dots after the dollar sign. The dot groups thousands here, so "$
    // 85.900" is read as "85.900" and compared below as 85900.
    const shown = /\$\s([\d.]+)/.exec(await account.locator('kelda-receiver strong').innerText())?.[1] ?? '';
    await inView(page, '#showVerifySection').click();
    await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
    expect(sandbox.state.charges).toMatchObject([{ amount: Number(shown.replace('.', '')) }]);
  });
});

test.describe('in Colombia, in a session without a password', () => {
  test.use({ country: 'CO' });

  test('requests a second order for the bill’s amount after a sign-in, and shows the second order’s amount', async ({
    page,
    sandbox,
  }) => {
    // Triples the time limit, because this journey includes a sign-in by line, a password, a code
    // and two orders.
    test.slow();
    sandbox.state.answerForm = 'order for another amount';
    await signInByLine(page, sandbox, 'bruno');
    await startBillPaymentWith(page, 'Tarjeta');
    await inView(page, '#useSavedCard').click();
    await inView(page, '#heLoginPassword').fill('Kelda123!');
    await inView(page, '#heLoginContinue').click();
    await page.locator('#codeInput').fill('123456');
    await page.locator('#verifyCodeSubmit').click();
    // The button appears once the sign-in is complete. Reading the amount before that could catch
    // the one of the first order.
    await inView(page, '#continueToPayBill').waitFor();
    const shown = await inView(page, 'kelda-bill-pay').locator('strong.sum').innerText();
    await chooseCard(page, '1111');
    await pay(page);
    await expect(summaryStep(page)).toBeVisible();
    expect(sandbox.state.charges).toMatchObject([{ amount: amountIn(shown) }]);
    const orders = sandbox.requests
      .all()
      .filter(({ method, url }) => method === 'POST' && url.includes('/purchaseorders'));
    // Both orders must ask for the same amount. If the app took over the changed amount from the
    // first answer, the second request would differ from the first.
    const [first, second] = orders.map(({ body }) => JSON.parse(String(body)).amount);
    expect(second).toBe(first);
  });
});

test.describe('in Paraguay', () => {
  test.use({ country: 'PY' });

  test('shows a changed amount before the processor’s window opens', async ({ page, sandbox }) => {
    sandbox.state.answerForm = 'order for another amount';
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Pago en Bancard');
    // Counts the windows before the first press, so that the test can tell whether that press
    // opened one. Reading the message waits for it to appear, so the count after it isn't taken
    // too early.
    const opened = page.context().pages().length;
    const news = await page.getByText(/El monto cambió: antes Gs\..*, ahora Gs\./).innerText();
    expect(page.context().pages()).toHaveLength(opened);
    // The page shows the new amount now, so the next press opens the card processor's window.
    const shown = await inView(page, 'kelda-choose-payment-method kelda-receiver strong').innerText();
    expect(news).toContain(`ahora ${shown}`);
    await choosePaymentMethod(page, 'Pago en Bancard');
    // The window opens some time after the press, so the count is polled instead of read once.
    await expect.poll(() => page.context().pages()).toHaveLength(opened + 1);
  });

  test('drops the fee of an order when the customer chooses another method', async ({ page, sandbox }) => {
    sandbox.state.answerForm = 'order for another amount';
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    const head = inView(page, 'kelda-receiver');
    const price = await head.locator('strong').innerText();
    await choosePaymentMethod(page, 'Pago en Bancard');
    // Waits until the order's amount has replaced the price. Without this, the next choice could
    // come before there is a changed amount to drop.
    await expect(head.locator('strong')).not.toHaveText(price);
    await choosePaymentMethod(page, 'Saldo');
    await expect(checkStep(page).locator('kelda-receiver')).toContainText(price);
    await expect(checkStep(page)).not.toContainText('El monto cambió');
    // Going back must show the plain price too, which it wouldn't if the amount of the dropped
    // order were still remembered.
    await page.goBack();
    await expect(inView(page, 'kelda-choose-payment-method').locator('strong.sum')).toHaveText(price);
    await choosePaymentMethod(page, 'Saldo');
    await pay(page);
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toMatchObject([{ amount: amountIn(price) }]);
  });
});

/**
 * Drops everything but digits, so "Gs. 12.500" gives 12500. This suits only currencies shown
 * without decimals: "1.50" would become 150. The tests above can use it because their bodies run
 * after the file has loaded.
 */
const amountIn = (text: string): number => Number(text.replace(/\D/g, ''));
