/*
 * Buys packages and pays a bill under good and bad conditions, and compares what the customer
 * reads with what was really charged. A test first prepares the sandbox, often with a fault that
 * loses or delays an answer, then walks through the purchase with the shared steps, and finally
 * reads the summary. `sandbox.state.charges` is the measure for money: a refused payment must
 * leave it empty, and a repeated or interrupted one must leave exactly one entry. Faults have to
 * be added before the press that pays, because they act on the requests which that press sends.
 */
import type { Page } from '@playwright/test';
import { expect, signIn, startAs, test } from './app';
import {
  chooseCard,
  choosePackage,
  checkStep,
  goBackToStart,
  inView,
  openTab,
  pay,
  choosePaymentMethod,
  summaryStep,
  typeNewCard,
  typeCode,
} from './purchases';

/** Time limit that covers the five status requests of an order, which are four seconds apart. */
const AFTER_ALL_QUESTIONS = { timeout: 40_000 };

/**
 * Buys a package as the simulated customer elena, with the stored card whose number ends in `ending`. Each of her cards
 * leads to another outcome.
 */
async function payPackageWithCard(page: Page, ending: string): Promise<void> {
  await startAs(page, 'elena@kelda.test');
  // Choose the prepaid line first, because this customer also has a postpaid one and the package
  // is bought for the line that is open.
  await page.getByRole('button', { name: 'Prepago' }).click();
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, ending);
  await pay(page);
}

test(
  'charges nothing if the bank declines the card, and shows the reason',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    await payPackageWithCard(page, '0002');
    await expect(summaryStep(page)).toContainText('No pudimos completar tu pago');
    await expect(summaryStep(page)).toContainText('Tu banco rechazó la tarjeta.');
    // The list is compared as a whole, so a charge of any amount or kind would fail the test.
    expect(sandbox.state.charges).toEqual([]);
    await goBackToStart(page);
  },
);

test('shows why an accepted order was refused later', { tag: '@desktop' }, async ({ page, sandbox }) => {
  // Unlike the declined card above, this one gets its order accepted first. The refusal can reach
  // the app only through a later status request.
  await payPackageWithCard(page, '0010');
  await expect(summaryStep(page)).toContainText('Tu banco no autorizó el pago.');
  expect(sandbox.state.charges).toEqual([]);
});

test(
  'shows an order as pending after five status requests without an outcome',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    // Triple the test's time limit, since waiting for the summary alone may take 40 seconds.
    test.slow();
    await payPackageWithCard(page, '0028');
    await expect(summaryStep(page)).toContainText('¡Tu compra está en proceso!', AFTER_ALL_QUESTIONS);
    // The sandbox records addresses without a host, which `URL` can't parse alone. The base serves
    // just to make them complete, and its name doesn't matter.
    const questions = sandbox.requests.to('/status?').map(({ url }) => new URL(url, 'http://sandbox').searchParams);
    // `get` returns null for an absent parameter, so the first four requests must not carry
    // `force` at all. Just the fifth and last one does. The comparison also fixes the order and
    // the number of requests.
    expect(questions.map((question) => [question.get('attempt'), question.get('force')])).toEqual([
      ['1', null],
      ['2', null],
      ['3', null],
      ['4', null],
      ['5', 'true'],
    ]);
    await goBackToStart(page);
    await choosePackage(page, 'Internet 1 GB');
    // A customer who starts the same purchase again could pay twice while the first order is open,
    // so the warning must appear already where the payment method is chosen.
    await expect(inView(page, 'kelda-choose-payment-method').getByRole('alert')).toContainText(
      'Antes de comprar de nuevo, revisa si ya está activa.',
    );
  },
);

test('charges a payment once if its answer is lost', { tag: '@desktop' }, async ({ page, sandbox }) => {
  // The sandbox carries out the payment, but its answer never arrives. The app therefore has to
  // learn of the success in another way than from the answer to this request, and must not pay
  // anew.
  sandbox.faults.add({ path: '/purchaseorders/', method: 'PUT', drop: 'answer', times: 1 });
  await payPackageWithCard(page, '1111');
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  expect(sandbox.state.charges).toHaveLength(1);
});

test.describe('a payment that the browser sends again by itself is charged once', () => {
  test('by card', { tag: '@desktop' }, async ({ page, sandbox }) => {
    // Here the connection itself breaks, upon which the browser repeats the request without the
    // app's doing. The test expects both requests in the log but a single charge, so the back end
    // has to recognise the second as a repetition.
    sandbox.faults.add({ path: '/purchaseorders/', method: 'PUT', drop: 'connection', times: 1 });
    await payPackageWithCard(page, '1111');
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.requests.to('/purchaseorders/').filter(({ method }) => method === 'PUT')).toHaveLength(2);
    expect(sandbox.state.charges).toHaveLength(1);
  });

  test('from the balance, without an order', { tag: '@phone' }, async ({ page, sandbox }) => {
    // This way of paying sends one request and has no order whose status could be asked for. The
    // repeated request must itself lead to the success.
    sandbox.faults.add({ path: '/acquiredoffers', drop: 'connection', times: 1 });
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Saldo');
    await pay(page);
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.requests.to('/acquiredoffers')).toHaveLength(2);
    expect(sandbox.state.charges).toHaveLength(1);
  });
});

/**
 * Ways to pay for the double-press test below. `paying` selects the request whose answer gets
 * lost, and `press` goes from the choice of the method to the press that pays. A new entry needs a
 * `press` that ends with a double click on the last button, or the test would no longer cover two
 * presses.
 */
const waysToPay = {
  'by card': {
    user: 'ana@kelda.test',
    tag: '@phone',
    paying: { path: '/purchaseorders/', method: 'PUT' },
    press: async (page: Page) => {
      await choosePaymentMethod(page, 'Tarjeta');
      await typeNewCard(page, { number: '4111111111111111', code: '123' });
      await expect(checkStep(page)).toBeVisible();
      // Expect the card's fields to be gone from the document, not merely hidden, once the check
      // is shown.
      await expect(page.locator('#cardNumber, #cvc')).toHaveCount(0);
      await inView(page, '#showPaymentSummary').dblclick();
    },
  },
  'from the balance': {
    user: 'ana@kelda.test',
    tag: '@phone',
    paying: { path: '/acquiredoffers' },
    press: async (page: Page) => {
      await choosePaymentMethod(page, 'Saldo');
      await inView(page, '#showPaymentSummary').dblclick();
    },
  },
  'with the bill': {
    user: 'carla@kelda.test',
    tag: '@desktop',
    paying: { path: '/acquiredoffers' },
    press: async (page: Page) => {
      await choosePaymentMethod(page, 'Cargo a factura');
      // The double click here opens the question for the code, and the one below confirms it. Both
      // buttons have to ignore their second press.
      await inView(page, '#showPaymentSummary').dblclick();
      await page.locator('#codeInput').fill('123456');
      await page.locator('#verifyCodeSubmit').dblclick();
    },
  },
};

for (const [way, { user, tag, paying, press }] of Object.entries(waysToPay)) {
  test(
    `charges a payment ${way} once if the connection is lost after a double press, and shows it as pending`,
    { tag },
    async ({ page, sandbox, context }) => {
      test.slow();
      // Hold back each script by half a second, which leaves a gap between the press and the
      // arrival of code that is loaded on demand. The route must be set before the app opens, so
      // that it catches all of its scripts.
      await page.route('**/*.js', async (route) => {
        await new Promise((resolve) => setTimeout(resolve, 500));
        await route.continue();
      });
      // `paying` brings the path and, for the card, the method. Without `times`, the fault isn't
      // limited to one request as in the tests above.
      sandbox.faults.add({ ...paying, drop: 'answer' });
      await startAs(page, user);
      await choosePackage(page, 'Internet 1 GB');
      await press(page);
      // Wait for the charge before going offline. If the connection ended earlier, the payment
      // might never reach the sandbox, and there would be nothing pending to show.
      await expect.poll(() => sandbox.state.charges.length).toBe(1);
      await context.setOffline(true);

      await expect(summaryStep(page)).toContainText('¡Tu compra está en proceso!', AFTER_ALL_QUESTIONS);
      await expect(summaryStep(page)).toContainText('Antes de comprar de nuevo, revisa si ya está activa.');
      // The app removes the page "Verificación" once the summary has slid over it.
      await expect(checkStep(page)).toHaveCount(0);
      // Going back from the summary must not reveal the page with the pay button again, where
      // another press could buy a second time.
      await page.goBack();
      await expect(checkStep(page)).toHaveCount(0);
      await goBackToStart(page);
      // Count again at the end, because the earlier check would miss a charge caused later by the
      // second press or by going back.
      expect(sandbox.state.charges).toHaveLength(1);
    },
  );
}

test(
  'tells customers who leave right after the press that their purchase may still succeed',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    // The delay of one second gives the test time to leave the page while the payment is still
    // under way.
    sandbox.faults.add({ path: '/acquiredoffers', drop: 'answer', delay: 1000 });
    await startAs(page, 'ana');
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Saldo');
    await pay(page);
    await page.goBack();
    // The summary can't show any more, so the warning has to come as a toast, which lies over
    // whichever page is open.
    await expect(page.locator('ion-toast')).toContainText('Antes de comprar de nuevo, revisa si ya está activa.');
    expect(sandbox.state.charges).toHaveLength(1);
  },
);

test('charges nothing after a wrong code, and accepts a second one', { tag: '@desktop' }, async ({ page, sandbox }) => {
  await startAs(page, 'carla@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Cargo a factura');
  await pay(page);
  const question = page.locator('kelda-verify-code');
  await question.locator('#codeInput').fill('654321');
  await question.locator('#verifyCodeSubmit').click();
  await expect(question.getByRole('alert')).toContainText('El código no es correcto.');
  // Check this before the right code is typed. Afterwards a charge from the wrong code could no
  // longer be told from the proper one.
  expect(sandbox.state.charges).toEqual([]);
  await typeCode(page, '123456');
  await question.locator('#verifyCodeSubmit').click();
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  // `toMatchObject` also compares the length of an array, so this proves both the way of paying
  // and that there is one charge.
  expect(sandbox.state.charges).toMatchObject([{ paidWith: 'bill' }]);
});

test('charges a bill once if the session ends during its payment', { tag: '@desktop' }, async ({ page, sandbox }) => {
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  await inView(page, '#payBill').click();
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  sandbox.faults.add({ path: '/purchaseorders/', method: 'PUT', delay: 1000 });
  await pay(page);
  // End the session only after the charge is recorded, while the slowed request gives the app no
  // quick outcome. Expiring it earlier would test a payment that was never made.
  await expect.poll(() => sandbox.state.charges.length).toBe(1);
  sandbox.expireTokens({ sessions: true });
  await expect(page.getByRole('alertdialog')).toContainText('Tu sesión ha caducado');
  await page.getByRole('button', { name: 'CERRAR' }).click();
  // The user name must survive the end of the session, so that the customer has to enter just the
  // password.
  await expect(page.locator('#user-text-field')).toHaveValue('bruno@kelda.test');

  await signIn(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  // The app lost the outcome along with the session, so the bill's own state has to tell the
  // customer that nothing is left to pay.
  await expect(inView(page, 'kelda-billing-card')).toContainText('Tu factura está pagada.');
  expect(sandbox.state.charges).toHaveLength(1);
});
