/*
 * Checks that a payment which continues outside the page, at a wallet, a bank, a card processor or
 * on the phone, keeps its own state and ends with the right message. Where a second browser tab
 * takes part, it opens only after the first one has reached the outside page, so that its payment
 * is the newer one in the storage they share. The tests then return to the older payment, or start
 * the app anew. What the pages show is compared with the charges and requests that the sandbox has
 * recorded.
 */
import type { Page } from '@playwright/test';
import { expect, openSecondTab, startAs, test } from './app';
import {
  checkStep,
  chooseBank,
  choosePackage,
  enterCode,
  inView,
  pay,
  startBillPaymentWith,
  choosePaymentMethod,
  summaryStep,
} from './purchases';

/**
 * The name matches any part of a button's label, regardless of case. Nothing here checks that the
 * page is the bank's, so callers have to be there already.
 */
const atBank = (page: Page, choice: string) => page.getByRole('button', { name: choice });

test.describe('while the customer authorises a payment on the wallet’s page', () => {
  test.use({ country: 'SV' });

  test('another browser tab can use another payment method, and the first one keeps its payment', async ({
    page,
    context,
    sandbox,
  }) => {
    await startAs(page, 'ana');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Norvo Money');
    await expect(page.getByText('Autorizar el pago')).toBeVisible();
    const other = await openSecondTab(context);
    await choosePackage(other, 'Internet 1 GB');
    await choosePaymentMethod(other, 'Saldo');
    await expect(checkStep(other)).toBeVisible();
    // Authorise only now, when the other tab has stored its own choice. The first tab must still
    // find its own payment on return.
    await page.getByText('Autorizar el pago').click();
    await expect(checkStep(page)).toContainText('Internet 1 GB');
    // Both tabs stop at the step before paying, so authorising the wallet alone must not charge
    // anything.
    expect(sandbox.state.charges).toEqual([]);
  });

  test('sends the one-time code to this payment’s paying account, even if another browser tab names another one', async ({
    page,
    context,
    sandbox,
  }) => {
    sandbox.state.wallet = 'code';
    // Neither account belongs to bruno, who is signed in, so the number in the code request
    // reveals which tab's entry the app has used.
    const [own, foreign] = ['ana', 'carla'].map((user) => sandbox.state.customer(user)?.lines[0].account);
    await startAs(page, 'bruno');
    await startBillPaymentWith(page, 'Norvo Money');
    await enterCode(page, own?.displayId ?? '');
    await expect(page.getByText('Autorizar el pago')).toBeVisible();
    const other = await openSecondTab(context);
    await startBillPaymentWith(other, 'Norvo Money');
    await enterCode(other, foreign?.displayId ?? '');
    await expect(other.getByText('Autorizar el pago')).toBeVisible();
    await page.getByText('Autorizar el pago').click();
    await pay(page);
    await expect(page.locator('#codeInput')).toBeVisible();
    // Comparing the whole list also rejects a second code request. The form took the displayId,
    // but the address contains the msisdn of the same account.
    expect(sandbox.requests.to('/otp/subscribers/').map(({ url }) => url)).toEqual([
      expect.stringContaining(`/${own?.msisdn}/code`),
    ]);
  });
});

test.describe('while a bank processes a payment', () => {
  test.use({ country: 'CO' });

  test('another browser tab can start a payment with DaviPlata, and the order at the bank stays open', async ({
    page,
    context,
    sandbox,
  }) => {
    // Install the clock before the app loads, so that the app's timers use it and twenty seconds
    // can pass at once further down.
    await page.clock.install();
    await startAs(page, 'bruno');
    await startBillPaymentWith(page, 'PSE');
    await chooseBank(page, 'BANCO ANDINO');
    await inView(page, '#customerType').selectOption('Natural');
    await inView(page, '#continueWithSavingsAccount').click();
    await expect(atBank(page, 'Pagar')).toBeVisible();
    const other = await openSecondTab(context);
    await startBillPaymentWith(other, 'DaviPlata');
    await expect(inView(other, '#continueWithSavingsAccount')).toBeVisible();
    // Return without having pressed "Pagar": the order is undecided, so the app has to show it as
    // in progress.
    await atBank(page, 'Volver al comercio').click();
    await expect(inView(page, 'kelda-transaction-progress')).toContainText('Transacción en proceso');
    // Give the app time to send a status request that closes the order. It would do so if it confused the payments of
    // the two browser tabs.
    await page.clock.runFor(20_000);
    await inView(page, '#redirectBackToCompras').click();
    await expect(inView(page, '#payBill')).toBeVisible();
    // Ordinary status requests are fine here. Only those with "force" in their address count as
    // closing the order.
    expect(sandbox.requests.to('/status?').filter(({ url }) => url.includes('force'))).toEqual([]);
  });
});

test.describe('with the card processor’s window open', { tag: '@desktop' }, () => {
  test.use({ country: 'PY' });

  test('closes the window when the customer goes back in the app, and says that nothing was paid', async ({ page }) => {
    await startAs(page, 'ana');
    await choosePackage(page, 'Internet 1 GB');
    // Listen before the click, because the window may open while the payment method is still being
    // chosen. The same goes for the close event and going back.
    const opened = page.waitForEvent('popup');
    await choosePaymentMethod(page, 'Pago en Bancard');
    const processor = await opened;
    const closed = processor.waitForEvent('close');
    await page.goBack();
    await closed;
    // On a busy machine, the page that waits for the outcome opens before the customer has left the payment.
    const told = page.getByText('Tu compra no ha finalizado con éxito.').or(page.getByText('No recibimos tu pago'));
    // Both texts may be visible at once, and an expectation on two matches would fail without
    // first().
    await expect(told.first()).toBeVisible({ timeout: 40_000 });
    await expect(page.locator('ion-loading')).toHaveCount(0);
  });
});

test.describe('payments that are open on the bank’s page', () => {
  test.use({ country: 'SV' });

  // Leaves the tab on the bank's page. The address is read only once "Pagar" is visible, because
  // its order parameter exists only after the app has led there.
  const openBank = async (page: Page, offer: string): Promise<URLSearchParams> => {
    await choosePackage(page, offer);
    await choosePaymentMethod(page, 'PayPal');
    await pay(page);
    await expect(atBank(page, 'Pagar')).toBeVisible();
    return new URL(page.url()).searchParams;
  };

  test('are shown as pending in another browser tab, and with their outcomes at the next start', async ({
    page,
    context,
    sandbox,
  }) => {
    await startAs(page, 'bruno');
    const first = await openBank(page, 'Internet 1 GB');
    const other = await openSecondTab(context);
    await expect(other.getByText('Si terminaste el pago en PayPal')).toBeVisible();
    const second = await openBank(other, 'Internet 1 GB');
    // Let the bank accept one order and refuse the other. Both are still open, because no status request has closed
    // them.
    const decide = (bank: URLSearchParams, choice: string) =>
      page.request.post('/backend/processor/bank', {
        form: { order: bank.get('order') ?? '', choice },
        maxRedirects: 0,
      });
    await decide(first, 'pay');
    await decide(second, 'refuse');
    // With both tabs closed, only the newly started app can tell the outcomes.
    await Promise.all([page.close(), other.close()]);
    const later = await context.newPage();
    await later.goto('/movil/facturacion');
    const toast = later.locator('ion-toast');
    // The locator has to match a single toast, so both outcomes must be in the same one.
    await expect(toast).toContainText('¡Compra realizada con éxito!');
    await expect(toast).toContainText('Tu compra no ha finalizado con éxito.');
    await expect(later).toHaveURL(/facturacion$/);
    // Poll, because the entry may disappear a little after the toast appears. An empty list would
    // not pass: the entry itself has to be gone.
    await expect.poll(() => later.evaluate(() => localStorage.getItem('untoldPayments'))).toBeNull();
    expect(sandbox.state.charges).toHaveLength(1);
  });
});

test.describe('a payment that the customer accepts on the phone alone', () => {
  test.use({ country: 'CO' });

  test('shows its outcome when the customer returns to the browser tab', async ({ page, sandbox }) => {
    sandbox.state.answerForm = 'no redirectUrl';
    await startAs(page, 'ana');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Nequi');
    // Only the third status request reports that the customer has accepted the payment.
    for (const asked of [1, 2, 3]) {
      await expect(page.getByText('Acepta la afirmación de Nequi')).toBeVisible();
      // Simulates the return to the tab by sending the event by hand. Each return must lead to
      // exactly one more status request: 1, 2, then 3.
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
      await expect.poll(() => sandbox.requests.to('/status?')).toHaveLength(asked);
    }
    await expect(summaryStep(page)).toContainText('$ 4.000');
    expect(sandbox.state.charges).toHaveLength(1);
    expect(sandbox.requests.to('/status?').filter(({ url }) => url.includes('force'))).toEqual([]);
  });
});

test.describe('a payment that the customer has yet to accept in Nequi', () => {
  test.use({ country: 'CO' });

  for (const [when, days] of [
    ['soon afterwards', 0],
    ['weeks later', 21],
  ] as const) {
    test(`${days ? 'isn’t mentioned' : 'opens again'} when the app starts ${when}`, async ({ page, context }) => {
      await startAs(page, 'bruno');
      await startBillPaymentWith(page, 'Nequi');
      await inView(page, '#addNewNumber').check();
      await inView(page, '#phoneNumber').fill('300 555 7009');
      await inView(page, '#showVerifySection').click();
      await expect(inView(page, '#confirmAccount')).toBeVisible();
      // Makes the payment older in localStorage and in IndexedDB alike, because a copy with the
      // recent time in either could still bring it back. For 21 days, `at` drops by 1,814,400,000
      // ms; for 0 days, the same steps run but leave the time unchanged.
      await page.evaluate(async (age) => {
        const stored: { id: string; at: number }[] = JSON.parse(localStorage.getItem('untoldPayments') ?? '[]');
        const aged = stored.map((payment) => ({ ...payment, at: payment.at - age }));
        localStorage.setItem('untoldPayments', JSON.stringify(aged));
        // Opening without a version keeps the database at its current one, so no upgrade is
        // triggered.
        const opening = indexedDB.open('kelda-payments');
        await new Promise((done) => (opening.onsuccess = done));
        const change = opening.result.transaction('payments', 'readwrite');
        for (const payment of aged) change.objectStore('payments').put(payment, payment.id);
        // Wait for the transaction to complete, or the page could close before the changes are
        // saved.
        await new Promise((done) => (change.oncomplete = done));
      }, days * 86_400_000);
      await page.close();
      const later = await context.newPage();
      await later.goto('/');
      if (!days) return expect(inView(later, '#confirmAccount')).toBeVisible();
      // Wait for the start page first: the two checks for absence below would pass at once on a
      // page that is still empty.
      await expect(inView(later, '#payBill')).toBeVisible();
      await expect(later.getByText('en proceso')).toHaveCount(0);
      await expect(later.locator('#confirmAccount')).toHaveCount(0);
    });
  }
});
