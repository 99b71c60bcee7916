/*
 * Pays with a wallet and by QR code in a real browser page, then compares what the page shows with
 * what the sandbox recorded as charges and requests. Each test signs a customer in, walks to the
 * payment method and confirms, while `sandbox.state` and `sandbox.faults` decide how the back end
 * behaves. The wallet mode has to be set before the payment reaches the wallet. The helpers at the
 * top serve both countries, since one code field takes the PIN, the account number and the code
 * that was sent.
 */
import type { Page } from '@playwright/test';
import { expect, signedInUrl, startAs, test } from './app';
import {
  checkStep,
  choosePackage,
  inView,
  openTab,
  pay,
  choosePaymentMethod,
  summaryStep,
  typeCode,
} from './purchases';
import { tracesContaining, recordTraces } from './traces';

async function confirmWith(page: Page, code: string): Promise<void> {
  await typeCode(page, code);
  // The double click imitates an impatient customer. Tests that expect a single charge or a single
  // code request therefore also prove that the second click has no effect of its own.
  await page.locator('#verifyCodeSubmit').dblclick();
}

/** Starts to pay a bill with the wallet. `account` is the number of the paying wallet account. */
async function openWalletFor(page: Page, account = ''): Promise<void> {
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  await inView(page, '#payBill').click();
  await choosePaymentMethod(page, 'Norvo Money');
  await confirmWith(page, account);
}

test.describe('in Bolivia', () => {
  test.use({ country: 'BO' });

  test(
    'charges the wallet once after PIN and code, and stores neither, even if the answer is lost',
    { tag: '@phone' },
    async ({ page, sandbox }) => {
      sandbox.state.wallet = 'both';
      const traces = await recordTraces(page);
      await startAs(page, 'ana@kelda.test');
      await choosePackage(page, 'Internet 1 GB');
      await choosePaymentMethod(page, 'Norvo Money');
      await expect(checkStep(page)).toContainText('Bs. 7.00');
      await pay(page);
      await page.locator('#otpInput').fill('123456');
      await confirmWith(page, '9999');
      await expect(page.getByText('El PIN no es correcto.')).toBeVisible();
      expect(sandbox.state.charges).toEqual([]);

      // Added only after the wrong PIN, because that attempt goes to the same address and could
      // use up the one fault. The back end handles this request and charges 7, but the app gets no
      // answer and still has to report success.
      sandbox.faults.add({ path: '/norvomoney/purchaseorders/', method: 'PUT', drop: 'answer', times: 1 });
      // Only the PIN is typed again. The code 123456 stays in its field, so it goes out with both
      // attempts.
      await confirmWith(page, '1234');
      await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
      expect(sandbox.state.charges).toMatchObject([{ amount: 7, paidWith: 'norvoMoney' }]);
      const confirmation = expect.stringContaining('/norvomoney/purchaseorders/');
      // The code appears in two confirmations, one with PIN 9999 and one with PIN 1234, and the
      // right PIN in one. Any further trace, such as a stored copy or a repeated request, makes
      // these lists longer and fails the test.
      expect(tracesContaining(traces, '123456')).toEqual([confirmation, confirmation]);
      expect(tracesContaining(traces, '1234')).toEqual([confirmation]);
    },
  );

  for (const [what, tag, choose] of [
    ['a package', '@phone', (page: Page) => choosePackage(page, 'Internet 1 GB')],
    [
      'a bill',
      '@desktop',
      async (page: Page) => {
        await openTab(page, 'Facturación');
        await inView(page, '#payBill').click();
      },
    ],
  ] as const) {
    test(`pays ${what} by the QR code that the app shows`, { tag }, async ({ page, sandbox }) => {
      const isBill = what === 'a bill';
      await startAs(page, isBill ? 'bruno@kelda.test' : 'ana@kelda.test');
      await choose(page);
      await choosePaymentMethod(page, 'Código QR');
      if (!isBill) await pay(page);
      // Starts to listen before the click, as a quick download could otherwise be missed.
      const saved = page.waitForEvent('download');
      await inView(page, '#saveQr').click();
      expect((await saved).suggestedFilename()).toMatch(/\.svg$/);
      await expect(page.getByText('Tu código quedó guardado en tus descargas')).toBeVisible();

      const [order] = sandbox.state.orders.keys();
      // Plays the bank's part outside the page, so the app stays on the QR code. The redirect in
      // the answer isn't followed.
      await page.request.post('/backend/processor/bank', { form: { order, choice: 'pay' }, maxRedirects: 0 });
      await inView(page, '#finishQr').dblclick();
      await expect(summaryStep(page)).toContainText(isBill ? '¡Pago realizado con éxito!' : '¡Compra exitosa!');
      expect(sandbox.state.charges).toMatchObject([{ order, paidWith: 'qrPayment' }]);
    });
  }
});

test.describe('in El Salvador', () => {
  test.use({ country: 'SV' });

  test('keeps a refused wallet account in its field for correction', { tag: '@phone' }, async ({ page }) => {
    await openWalletFor(page, '61999999');
    await expect(page.getByText('El número ingresado no pertenece a Norvo.')).toBeVisible();
    await choosePaymentMethod(page, 'Norvo Money');
    await expect(inView(page, '#codeInput')).toHaveValue('61999999');
    // The kept number counts as input, so the customer can submit again after a small correction.
    await expect(page.locator('#verifyCodeSubmit')).toBeEnabled();
  });

  test('pays a bill after an authorisation on the wallet’s page and a code sent to the paying account', async ({
    page,
    sandbox,
  }) => {
    sandbox.state.wallet = 'code';
    // Bruno owes the bill, but the wallet account is Ana's. The code must therefore be requested
    // for her line, which the request path below checks.
    const payer = sandbox.state.customer('ana')?.lines[0].account;
    await openWalletFor(page, payer?.displayId);
    await page.getByText('Autorizar el pago').click();

    await expect(checkStep(page)).toContainText('$ 30.00');
    await pay(page);
    await confirmWith(page, '123456');
    await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
    expect(sandbox.requests.to(`/otp/subscribers/${payer?.msisdn}/code`)).toHaveLength(1);
    expect(sandbox.state.charges).toMatchObject([{ amount: 30, paidWith: 'Async_NorvoMoney_Inv' }]);
  });

  const elsewhere = 'continues a payment in another browser if the wallet returns the customer there';
  test(elsewhere, { tag: '@phone' }, async ({ page, sandbox }) => {
    sandbox.state.wallet = 'code';
    const payer = sandbox.state.customer('ana')?.lines[0].account;
    await openWalletFor(page, payer?.displayId);
    // The address is read only once the wallet's page is open, because it is what carries the
    // payment over to the new session.
    await page.waitForURL('**/processor/wallet?*');
    const walletPage = page.url();
    // Start a new session to simulate another browser: this deletes the order's data from the browser's storage.
    await startAs(page, 'bruno@kelda.test');
    await page.waitForURL(signedInUrl);
    await page.goto(walletPage);
    await page.getByText('Autorizar el pago').click();

    await expect(checkStep(page)).toContainText('$ 30.00');
    await pay(page);
    await confirmWith(page, '123456');
    await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
    expect(sandbox.requests.to(`/otp/subscribers/${payer?.msisdn}/code`)).toHaveLength(1);
  });
});
