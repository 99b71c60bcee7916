/*
 * Pays bills and a package in Colombia through DaviPlata, PSE and Nequi, and compares the summary
 * with the sandbox's orders and charges. DaviPlata asks for a code inside the app, while the PSE
 * and Nequi tests press a separate pay button after the payer's data. Expiry, refusals, a lost
 * answer and double presses get in the way, and the payment must still be charged once.
 */
import { expect, startAs, test } from './app';
import {
  chooseBank,
  choosePackage,
  choosePaymentMethod,
  goBackToStart,
  inView,
  startBillPaymentWith,
  summaryStep,
  typeCode,
} from './purchases';
import { tracesContaining, recordTraces } from './traces';

test.use({ country: 'CO' });

test(
  'replaces an expired code, and charges once though the answer to the new one is lost',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    const traces = await recordTraces(page);
    // Install the fake clock before the app starts, so that its countdown runs on it and can be
    // moved forward later.
    await page.clock.install();
    await startAs(page, 'bruno@kelda.test');
    await startBillPaymentWith(page, 'DaviPlata');
    await inView(page, '#continueWithSavingsAccount').click();
    await expect(page.locator('#reSendOTP')).toBeDisabled();
    // Five minutes and one second: the first code has expired by then, so the app takes the submit
    // button away and allows a new code.
    await page.clock.fastForward('05:01');
    await expect(page.locator('#verifyCodeSubmit')).toHaveCount(0);
    await page.locator('#reSendOTP').click();
    await expect(page.locator('#verifyCodeSubmit')).toBeVisible();
    // A Map keeps its keys in insertion order, so the first order belongs to the expired code and
    // the second to the new one.
    const [expired, renewed] = sandbox.state.orders.keys();

    sandbox.faults.add({ path: '/purchaseordersasync/', method: 'PUT', drop: 'answer', times: 1 });
    await page.locator('#codeInput').fill('123456');
    await page.locator('#verifyCodeSubmit').dblclick();
    await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
    // The expired order must stay open: the code went to the renewed one.
    expect(sandbox.state.orders.get(expired)?.state).toBe('open');
    expect(sandbox.state.charges).toMatchObject([{ order: renewed, amount: 120_000, paidWith: 'Async_Daviplata' }]);
    // The code may appear in one recorded trace, the request that confirms the renewed order, and
    // nowhere else.
    expect(tracesContaining(traces, '123456')).toEqual([expect.stringContaining(`/purchaseordersasync/${renewed}`)]);
  },
);

test(
  'shows an error beside a wrong code, and charges once after the right one',
  { tag: '@desktop' },
  async ({ page, sandbox }) => {
    await startAs(page, 'bruno@kelda.test');
    await startBillPaymentWith(page, 'DaviPlata');
    await inView(page, '#continueWithSavingsAccount').click();
    await page.locator('#codeInput').fill('654321');
    await page.locator('#verifyCodeSubmit').click();
    await expect(page.locator('kelda-verify-code').getByRole('alert')).toContainText('El código no es correcto.');
    await typeCode(page, '123456');
    await page.locator('#verifyCodeSubmit').click();
    await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
    expect(sandbox.state.charges).toHaveLength(1);
  },
);

test(
  'sends the payer’s data again after a refusal, and charges once on the bank’s page',
  { tag: '@desktop' },
  async ({ page, sandbox }) => {
    await startAs(page, 'bruno@kelda.test');
    await startBillPaymentWith(page, 'PSE');
    await chooseBank(page, 'BANCO ANDINO');
    await inView(page, '#customerType').selectOption('Natural');
    const refusal = { success: false, message: 'El banco no responde' };
    // The refusal comes once, so the double press below gets the sandbox's own answer, and could
    // pay twice if the app let both presses through.
    sandbox.faults.add({ path: '/purchaseordersasync/', method: 'PUT', body: refusal, times: 1 });
    await inView(page, '#continueWithSavingsAccount').click();
    await expect(page.getByText(refusal.message)).toBeVisible();
    await inView(page, '#continueWithSavingsAccount').dblclick();
    await page.getByRole('button', { name: 'Pagar' }).click();

    await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
    expect(sandbox.state.charges).toMatchObject([{ kind: 'invoices', amount: 120_000, paidWith: 'Async_PSE' }]);
    await goBackToStart(page);
    await expect(inView(page, 'kelda-billing-card')).toContainText('Tu factura está pagada.');
  },
);

test(
  'lets a customer without an e-mail address type one to pay with Nequi',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    await startAs(page, 'pablo');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Nequi');
    await inView(page, '#email').fill('pablo@kelda.test');
    await inView(page, '#continueWithSavingsAccount').click();
    await page.getByRole('button', { name: 'Pagar' }).click();
    await expect(summaryStep(page)).toContainText('Orden:');
    expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 1 GB', amount: 4000, paidWith: 'Async_Nequi' }]);
  },
);
