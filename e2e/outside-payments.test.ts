/*
 * Follows payments that the customer confirms on a bank's page outside the app, and checks that
 * the outcome is found again after the return. In a browser, `openBank` leads to that page and its
 * buttons send the customer back. On a simulated device the app stays open behind it, so helpers
 * read the opened address from `window.keldaDevice`, pay with a direct request, and then resume
 * the app. The order at the sandbox links both halves: it is paid or refused there, and the app
 * asks for its status. The last test covers a related case, where a deep link interrupts a card
 * payment.
 */
import type { Page } from '@playwright/test';
import { expect, signIn, startAs, test } from './app';
import {
  checkStep,
  chooseCard,
  choosePackage,
  inView,
  openTab,
  pay,
  choosePaymentMethod,
  summaryStep,
} from './purchases';
import { setDevice } from './simulated-device';

// Set the country for the whole file. The amounts in dollars and the subscriber numbers in the
// links below belong to it.
test.use({ country: 'SV' });

const progress = (page: Page) => inView(page, 'kelda-transaction-progress');
const atBank = (page: Page, choice: string) => page.getByRole('button', { name: choice });

/**
 * Ends on the bank's page with the order still open. The caller decides the outcome by pressing
 * one of the bank's buttons or by going back.
 */
async function openBank(page: Page): Promise<void> {
  await choosePackage(page, 'Internet 1 GB');
  await inView(page, 'kelda-choose-payment-method').getByRole('button', { name: 'PayPal' }).click();
  await expect(checkStep(page)).toContainText('Internet 1 GB');
  await pay(page);
  await expect(atBank(page, 'Pagar')).toBeVisible();
}

test.describe('after the return from the bank’s page', () => {
  test.beforeEach(({ page }) => startAs(page, 'ana@kelda.test'));

  test('shows that the order is paid', async ({ page, sandbox }) => {
    await openBank(page);
    await atBank(page, 'Pagar').click();
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 1 GB', paidWith: 'Async_Paypal' }]);
    // Reload the page after the outcome was shown: the app must open the purchases page, and not the bank's page again.
    await page.reload();
    await expect(inView(page, 'kelda-recharge-type')).toBeVisible();
  });

  test('shows that the payment was refused', async ({ page, sandbox }) => {
    await openBank(page);
    await atBank(page, 'Rechazar').click();
    await expect(summaryStep(page)).toContainText('Rechazaste el pago');
    expect(sandbox.state.charges).toEqual([]);
  });

  test('shows a pending payment, and its success when the customer asks again', async ({ page, sandbox }) => {
    // Install the clock before the visit to the bank, so that the page loaded on the return takes
    // its time from it. The test can then skip the waiting time between two status requests.
    await page.clock.install();
    await openBank(page);
    await atBank(page, 'Dejar en proceso').click();
    await expect(progress(page)).toContainText('Transacción en proceso');
    await expect(progress(page)).toContainText('$ 1.00Internet 1 GB, 75512101');
    // Ask for the order's status at once: the app refuses, because it has requested the status only a moment ago.
    await inView(page, '#retryPaymentStatus').click();
    await page.getByRole('button', { name: 'OK' }).click();
    expect(sandbox.state.charges).toEqual([]);
    // Eleven seconds are enough for the app to accept another request. The same button was refused
    // a moment ago, so the elapsed time makes the difference.
    await page.clock.fastForward(11_000);
    await inView(page, '#retryPaymentStatus').click();
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toHaveLength(1);
  });

  test('keeps the order open if the customer pressed the back button there', async ({ page, sandbox }) => {
    await openBank(page);
    await page.goBack();
    await expect(progress(page)).toContainText('Transacción en proceso');
    // The order must survive a reload, which discards everything the page held in memory.
    await page.reload();
    await expect(progress(page)).toContainText('Transacción en proceso');
    // Expect no status request with `force`: it would close an order that can still be paid on the bank's page.
    const asked = sandbox.requests.to('/status').map(({ url }) => url);
    expect(asked.filter((address) => address.includes('force'))).toEqual([]);
    await inView(page, '#redirectBackToCompras').click();
    await expect(inView(page, 'kelda-recharge-type')).toBeVisible();
  });
});

test('shows the outcome after the next sign-in if the session has ended on the bank’s page', async ({
  page,
  sandbox,
}) => {
  await startAs(page, 'ana@kelda.test');
  await openBank(page);
  // End the session while the app isn't open, so that it notices this only when the bank sends the
  // customer back with the outcome.
  sandbox.expireTokens({ sessions: true });
  await atBank(page, 'Pagar').click();
  await page.getByRole('button', { name: 'CERRAR' }).click();
  await page.locator('#enterEmailPassButton').click();
  await page.locator('#password-input-field').fill('Kelda123!');
  await page.locator('#enterOk').click();
  // The outcome must outlast the sign-in, although the page to which the bank returned was left in
  // between.
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  expect(sandbox.state.charges).toHaveLength(1);
});

test('a return link shows nothing to another customer, and requests no status without an order', async ({
  page,
  sandbox,
}) => {
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  // The first link carries an order and ana's number, 75512101 after the prefix 503, while bruno
  // is signed in. The second has no order part. Both must end on bruno's own page.
  for (const link of ['50375512101/po/4711', '50375512201']) {
    await page.goto(`/paypal/mobile/packets/subscribers/${link}`);
    await expect(inView(page, '#payBill')).toBeVisible();
  }
  // An empty log shows that the app asked about neither link, and so didn't look up another
  // customer's order.
  expect(sandbox.requests.to('/status')).toEqual([]);
});

test.describe('on a device, where the bank’s page opens outside the app', { tag: '@phone' }, () => {
  test.use({ device: 'android' });

  // Take the latest call, because the app may have opened other pages before. The result is
  // undefined if nothing was opened.
  const opened = (page: Page) =>
    page.evaluate(() => window.keldaDevice?.calls.findLast(({ call }) => call === 'open')?.args);

  // Leaves the app paused with an open order. Pausing comes after the progress page is visible, so
  // the app has finished handing over to the bank by then.
  const leaveForBank = async (page: Page): Promise<void> => {
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'PayPal');
    await pay(page);
    await expect(progress(page)).toContainText('Transacción en proceso');
    await page.evaluate(() => window.keldaDevice?.pause());
  };

  const payThere = async (page: Page): Promise<void> => {
    // The first argument of the call is the bank's address, from which the order's number is read.
    const bank = new URL(String((await opened(page))?.[0]));
    const form = { order: bank.searchParams.get('order') ?? '', choice: 'pay' };
    // Send the bank's form without moving the app's page, as the bank's page runs outside it. Just
    // the path is used, so the request goes to the test's own server. The redirect back isn't
    // followed, because the customer returns by `comeBack` instead.
    await page.request.post(bank.pathname, { form, maxRedirects: 0 });
  };

  const comeBack = (page: Page) => page.evaluate(() => window.keldaDevice?.resume());
  const pressBackKey = (page: Page) => page.evaluate(() => window.keldaDevice?.pressBackKey());

  test('shows the outcome when the customer returns to the app, even after a press of the back key', async ({
    page,
    sandbox,
  }) => {
    await leaveForBank(page);
    expect(await opened(page)).toEqual([
      expect.stringContaining('/processor/bank'),
      expect.objectContaining({ target: '_system' }),
    ]);
    await payThere(page);
    // Slow the status request by 1.5 seconds, so that the loading indicator is still there when
    // the back key is pressed.
    sandbox.faults.add({ path: '/status', delay: 1500, times: 1 });
    await comeBack(page);
    // Several indicators may be in the document for a moment, and an expectation of visibility
    // accepts a single element, hence `last`.
    await expect(page.locator('ion-loading').last()).toBeVisible();
    await pressBackKey(page);
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    await expect(page.locator('ion-loading')).toHaveCount(0);
    // The second press meets the summary instead of the indicator, and must not close it either.
    await pressBackKey(page);
    // Wait before checking that the summary is still open, because the back key could open another page a moment later.
    await page.waitForTimeout(500);
    await expect(summaryStep(page)).toBeVisible();
    expect(sandbox.state.charges).toHaveLength(1);
  });

  test('shows the outcome again after the next sign-in if the lock had covered it', async ({ page }) => {
    await leaveForBank(page);
    await payThere(page);
    // Turn the lock on while the app is paused, so that the return is the first moment at which it
    // can act.
    await page.evaluate(() => localStorage.setItem('isBiometricsEnabled', 'true'));
    await setDevice(page, { starts: 2, biometricRefusal: 'open' });
    await comeBack(page);
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    // Change the device's answer only after the summary was visible. The sign-in page then
    // replaces an outcome that the app has already shown once, and the app must not count it as
    // read.
    await setDevice(page, { biometricRefusal: -102 });
    await expect(page.locator('#enterEmailPassButton')).toBeVisible();
    await signIn(page, 'ana@kelda.test');
    await expect(page.getByText('¡Compra realizada con éxito!')).toBeVisible();
  });

  test('shows the outcome in the app if the customer pays after leaving the payment’s page', async ({ page }) => {
    await leaveForBank(page);
    // Return once without having paid. The order is still open when the customer leaves the
    // progress page.
    await comeBack(page);
    await inView(page, '#redirectBackToCompras').click();
    await expect(inView(page, 'kelda-recharge-type')).toBeVisible();
    // The payment still finds its order, since `opened` looks up the address in the recorded calls
    // and doesn't depend on the page that is shown.
    await payThere(page);
    // This second return makes the app look at the order again, now without a progress page to
    // show the outcome.
    await comeBack(page);
    await expect(page.getByText('¡Compra realizada con éxito!')).toBeVisible();
  });
});

test.describe('a deep link that arrives while a card is charged', { tag: '@phone' }, () => {
  test.use({ device: 'android' });

  test('opens its page, which shows the outcome of the payment', async ({ page, sandbox }) => {
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Tarjeta');
    await chooseCard(page, '1111');
    await pay(page);
    // Wait until the card is charged, so that the link arrives between the charge and its outcome.
    // Opened earlier, it could prevent the payment.
    await expect.poll(() => sandbox.state.charges).toHaveLength(1);
    // Open a deep link while the app still waits before it requests the order's status.
    await page.evaluate(() => window.keldaDevice?.openLink('kelda://mobile/balances'));
    await expect(page).toHaveURL(/consumos$/);
    await expect(page.getByText('¡Compra realizada con éxito!')).toBeVisible();
  });
});
