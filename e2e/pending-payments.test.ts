/*
 * Checks what the app tells a customer about a payment whose outcome it doesn't know yet, in
 * several countries and with several methods. The tests bring a payment into that state by
 * delaying or dropping answers in the sandbox, by reloading, or by leaving a bank's page, and then
 * let the outcome arrive. The app reports in two ways: a toast, found by `notice`, and a warning
 * on the pages of a later payment, found by `warning`. `sandbox.state` shows independently of the
 * page which orders exist and what was charged.
 */
import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/server';
import { expect, openSecondTab, signIn, signOut, startAs, test } from './app';
import {
  chooseBank,
  chooseCard,
  choosePackage,
  inView,
  pay,
  startBillPayment,
  startBillPaymentWith,
  choosePaymentMethod,
  summaryStep,
} from './purchases';

const notice = (page: Page) => page.locator('ion-toast');

test.describe('a payment whose outcome is unknown', { tag: '@phone' }, () => {
  // Returns while the card is already charged but the answer about the order's status is still
  // held back. `late` says for how long and, if given, for how many requests. The fault has to be
  // added before the press, since the app may ask for the status right after it.
  const payFor = async (page: Page, sandbox: Sandbox, late: { delay: number; times?: number }): Promise<void> => {
    await startAs(page, 'ana');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Tarjeta');
    await chooseCard(page, '1111');
    sandbox.faults.add({ path: '/status?', ...late });
    await pay(page);
    await expect.poll(() => sandbox.state.charges).toHaveLength(1);
  };

  test('isn’t mentioned in another browser tab', async ({ page, context, sandbox }) => {
    // Keep this delay shorter than the time for which a toast is visible: if the other browser tab shows one by
    // mistake, the test must still find it.
    await payFor(page, sandbox, { delay: 2000, times: 1 });
    const other = await openSecondTab(context);
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    // Count once, without waiting. `toHaveCount(0)` would try again until a wrongly shown toast
    // had disappeared, and would then pass.
    expect(await notice(other).count()).toBe(0);
    // The customer has seen the outcome on the summary, so a new start must not report it again.
    await page.reload();
    await expect(inView(page, 'kelda-recharge-type')).toBeVisible();
    await expect(notice(page)).toHaveCount(0);
  });

  test('is reported to its own customer at their next sign-in if another browser tab signs out', async ({
    page,
    context,
    sandbox,
  }) => {
    // The long delay keeps the outcome unknown until the other tab has signed out.
    await payFor(page, sandbox, { delay: 20_000 });
    await signOut(await openSecondTab(context));
    await expect(page.locator('#goToLogin')).toBeVisible();
    await signIn(page, 'bruno@kelda.test');
    // Wait until Bruno's page is ready; before that, the lack of a toast would prove nothing.
    await expect(page.getByRole('button', { name: 'Facturación', exact: true })).toBeVisible();
    await expect(notice(page)).toHaveCount(0);
    const found = await page.evaluate(() => JSON.stringify(localStorage));
    // The payment has to be kept for Ana across Bruno's session, but her identifier must not be
    // readable in the storage that both share.
    expect(found).toContain('untoldPayments');
    expect(found).not.toContain(sandbox.state.charges[0].payer);
    await signOut(page);
    // Without this, the answer that Ana now waits for would be delayed as well.
    sandbox.faults.clear();
    await signIn(page, 'ana@kelda.test');
    await expect(page.getByText('¡Compra realizada con éxito!')).toBeVisible();
  });
});

test.describe('a payment that the customer accepts in another app and confirms in Kelda', { tag: '@phone' }, () => {
  test.use({ country: 'CO' });

  test('can be confirmed after a reload', async ({ page, sandbox }) => {
    await startAs(page, 'bruno');
    await startBillPaymentWith(page, 'Nequi');
    await inView(page, '#addNewNumber').check();
    await inView(page, '#phoneNumber').fill('300 555 7009');
    // Lose the answer after Nequi has received the request: at the next press, the app must send the same order again.
    sandbox.faults.add({ path: '/purchaseordersasync/', method: 'PUT', drop: 'answer' });
    await inView(page, '#showVerifySection').click();
    await expect(page.getByRole('alert').filter({ visible: true })).toContainText('error');
    sandbox.faults.clear();
    // The form is still filled in, so a second press is enough to try again.
    await inView(page, '#showVerifySection').click();
    const confirm = inView(page, '#confirmAccount');
    await expect(confirm).toBeVisible();
    await page.reload();
    await expect(confirm).toBeVisible();
    // Sending the request to Nequi must not charge anything; that happens after the customer
    // confirms.
    expect(sandbox.state.charges).toEqual([]);
    // The button is visible earlier with another text. Wait for this one before the press, because
    // it says that the payment can now be confirmed.
    await expect(confirm).toHaveText('YA ACEPTÉ, PAGAR', { timeout: 15_000 });
    await confirm.click();
    await expect(summaryStep(page)).toContainText('$ 120.000');
    // The array must have exactly one element to match, so this also rules out a second charge for
    // the order that was sent twice.
    expect(sandbox.state.charges).toMatchObject([{ amount: 120_000, paidWith: 'Async_Nequi' }]);
  });

  test('can be confirmed after the next sign-in if the session has ended', async ({ page, sandbox }) => {
    await startAs(page, 'bruno');
    await startBillPaymentWith(page, 'Nequi');
    await inView(page, '#addNewNumber').check();
    await inView(page, '#phoneNumber').fill('300 555 7009');
    await inView(page, '#showVerifySection').click();
    const confirm = inView(page, '#confirmAccount');
    await expect(confirm).toHaveText('YA ACEPTÉ, PAGAR', { timeout: 15_000 });
    // The session ends between the customer's acceptance and the confirmation, so the press below
    // leads to a dialog and the sign-in instead of the summary.
    sandbox.expireTokens({ sessions: true });
    await confirm.click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'CERRAR' }).click();
    await page.locator('#enterEmailPassButton').click();
    await page.locator('#password-input-field').fill('Kelda123!');
    await page.locator('#enterOk').click();
    // After the sign-in, the app has to come back to the same confirmation without a new order.
    await expect(confirm).toHaveText('YA ACEPTÉ, PAGAR', { timeout: 15_000 });
    await confirm.click();
    await expect(summaryStep(page)).toContainText('$ 120.000');
    // The press with the ended session must not have charged anything, so the second press makes
    // the only charge.
    expect(sandbox.state.charges).toHaveLength(1);
  });
});

test.describe('a package paid in the card processor’s window during a reload of the app', { tag: '@desktop' }, () => {
  test.use({ country: 'PY' });

  test('is shown as pending at the next start, and as bought at the one after it', async ({ page, sandbox }) => {
    await startAs(page, 'ana');
    await choosePackage(page, 'Internet 1 GB');
    // Start to wait for the window before the press that opens it, or the event could be missed.
    const opened = page.waitForEvent('popup');
    await choosePaymentMethod(page, 'Pago en Bancard');
    const processor = await opened;
    // The processor's window is a page of its own and survives the reload, but the app loses
    // whatever it held in memory about it.
    await page.reload();
    await expect(page.getByText('¡Tu compra está en proceso!')).toBeVisible();
    await processor.frameLocator('iframe').getByRole('button', { name: 'Registrar' }).click();
    // The second reload has to come after the charge, or the app could still find the payment
    // pending.
    await expect.poll(() => sandbox.state.charges).toHaveLength(1);
    await page.reload();
    await expect(page.getByText('¡Compra realizada con éxito!')).toBeVisible();
  });
});

test.describe('a bill paid by QR code', { tag: '@phone' }, () => {
  test.use({ country: 'BO' });

  test('is shown as paid, even if the customer leaves the code by the back button', async ({ page, sandbox }) => {
    await startAs(page, 'bruno');
    await startBillPaymentWith(page, 'Código QR');
    await expect(inView(page, '#finishQr')).toBeVisible();
    // A map keeps the order of insertion, so this takes the first order, the one that was just
    // opened.
    const [order] = sandbox.state.orders.keys();
    // Pay as the bank would, without touching the customer's page. `maxRedirects: 0` keeps the
    // request from following a redirect.
    await page.request.post('/backend/processor/bank', { form: { order, choice: 'pay' }, maxRedirects: 0 });
    await page.goBack();
    await page.goBack();
    await expect(inView(page, 'kelda-billing-card')).toContainText('Tu factura está pagada.');
  });
});

/** Finds the warning about a pending payment at the head of a payment's page. */
const warning = (page: Page, step = 'kelda-choose-payment-method') =>
  inView(page, `${step} kelda-pending-warnings [role=alert]`);
const ifPaidAtBank = 'Si terminaste el pago en la página de tu banco, puede tardar unos minutos.';
const atBank = (page: Page, choice: string) => page.getByRole('button', { name: choice });

test.describe('a bill that a bank is still processing', { tag: '@phone' }, () => {
  test.use({ country: 'CO' });

  test('causes a warning at each step of another payment for it, before the back end answers', async ({
    page,
    sandbox,
  }) => {
    await startAs(page, 'bruno');
    await startBillPaymentWith(page, 'PSE');
    await chooseBank(page, 'BANCO ANDINO');
    await inView(page, '#customerType').selectOption('Natural');
    await inView(page, '#continueWithSavingsAccount').click();
    await atBank(page, 'Dejar en proceso').click();
    await inView(page, '#redirectBackToCompras').click();
    // Hold back the status, so that the three warnings below have to come from what the app
    // already knows.
    sandbox.faults.add({ path: '/status?', delay: 30_000 });
    await startBillPayment(page);
    await expect(warning(page)).toContainText(`$ 120.000: ${ifPaidAtBank}`);
    await choosePaymentMethod(page, 'Tarjeta');
    await expect(warning(page, 'kelda-bill-pay')).toContainText(ifPaidAtBank);
    await chooseCard(page, '1111');
    await expect(warning(page, 'kelda-verify-detail')).toContainText(ifPaidAtBank);
  });

  test('causes no warning any more once the back end reports its outcome', async ({ page, sandbox }) => {
    await startAs(page, 'bruno');
    await startBillPaymentWith(page, 'PSE');
    await chooseBank(page, 'BANCO ANDINO');
    await inView(page, '#customerType').selectOption('Natural');
    await inView(page, '#continueWithSavingsAccount').click();
    // Wait for the bank's page before reading the orders: by then the order exists.
    await expect(atBank(page, 'Rechazar')).toBeVisible();
    const [order] = sandbox.state.orders.keys();
    await atBank(page, 'Volver al comercio').click();
    await inView(page, '#redirectBackToCompras').click();
    // The customer has returned without a choice, and the bank refuses only now. The app can't
    // learn this from the return and has to ask the back end.
    await page.request.post('/backend/processor/bank', { form: { order, choice: 'refuse' }, maxRedirects: 0 });
    // The delay leaves time to see the warning before the answer removes it. Without it, the next
    // check could come too late.
    sandbox.faults.add({ path: '/status?', delay: 1500 });
    await startBillPayment(page);
    await expect(warning(page)).toBeVisible();
    await expect(warning(page)).toHaveCount(0);
    await expect(notice(page)).toContainText('Tu transacción no ha finalizado con éxito.');
  });
});

test.describe('an order that was opened but not paid', { tag: '@phone' }, () => {
  const open = async (page: Page, method: string) => {
    await startAs(page, 'ana');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, method);
  };
  // Loads the app anew and stops at the choice of the method. The last two lines wait for the
  // package and for a button that can be pressed, because a check that there is no warning would
  // also pass on a page that is still loading.
  const buyAgain = async (page: Page) => {
    await page.goto('/');
    await choosePackage(page, 'Internet 1 GB');
    await expect(inView(page, 'kelda-receiver').first()).toContainText('Internet 1 GB');
    await expect(inView(page, 'kelda-choose-payment-method button').first()).toBeEnabled();
  };

  test.describe('in Bolivia', () => {
    test.use({ country: 'BO' });

    test('causes no warning for a QR code until the customer saves it', async ({ page }) => {
      await open(page, 'Código QR');
      await pay(page);
      await expect(inView(page, '#qrImage')).toBeVisible();
      await buyAgain(page);
      // A code that was merely shown can hardly have been paid, whereas a saved one can be paid
      // later from the bank's app. The second half of the test saves it and expects the warning.
      await expect(warning(page)).toHaveCount(0);
      await choosePaymentMethod(page, 'Código QR');
      await pay(page);
      await inView(page, '#saveQr').click();
      await expect(page.getByText('Tu código quedó guardado')).toBeVisible();
      await buyAgain(page);
      await expect(warning(page)).toContainText('Internet 1 GB, Bs. ');
    });
  });

  test.describe('in El Salvador', () => {
    test.use({ country: 'SV' });

    test('causes no warning after a visit to the wallet’s page', async ({ page }) => {
      await open(page, 'Norvo Money');
      // Make sure that the wallet's page was really reached before leaving it.
      await expect(page.getByText('Autorizar el pago')).toBeVisible();
      await buyAgain(page);
      await expect(warning(page)).toHaveCount(0);
    });

    test('causes a warning after a return from PayPal’s page that is also true if nothing was paid', async ({
      page,
    }) => {
      await open(page, 'PayPal');
      await pay(page);
      await atBank(page, 'Volver al comercio').click();
      await inView(page, '#redirectBackToCompras').click();
      await buyAgain(page);
      // The sentence begins with “if”, because the app can't tell from the return whether the
      // customer paid.
      await expect(warning(page)).toContainText('Si terminaste el pago en PayPal, puede tardar unos minutos.');
    });
  });
});

test.describe('a payment that the browser repeats by itself', { tag: '@phone' }, () => {
  test('is shown as successful if the back end refuses the second copy', async ({ page, sandbox }) => {
    await startAs(page, 'ana');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Tarjeta');
    await chooseCard(page, '1111');
    const repeated = { status: 409, body: { message: 'La orden ya está en proceso' } };
    // The answer to the payment is lost, and the refusal says that the order is already being
    // processed. The app must not take this 409 for a failed payment, but find out the order's
    // real outcome.
    sandbox.faults.add({ path: '/purchaseorders/', method: 'PUT', drop: 'answer', ...repeated, times: 1 });
    await pay(page);
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toHaveLength(1);
  });
});
