/*
 * Pays bills from bank and wallet accounts in the sandbox for Colombia, and checks how often the
 * customer is charged. The tests lose answers or press buttons twice on purpose, then compare the
 * charges that the sandbox has recorded. Stored accounts pay directly, whereas new ones first need
 * a confirmation. The last test adds an account without paying.
 */
import { expect, startAs, test } from './app';
import { inView, openTab, startBillPaymentWith, summaryStep } from './purchases';

test.use({ country: 'CO' });

test(
  'a stored payment account pays at one press, even if the answer is lost',
  { tag: '@desktop' },
  async ({ page, sandbox }) => {
    // The request still reaches the back end and only its answer is lost, so the payment takes
    // place although the app isn't told.
    sandbox.faults.add({ path: '/purchaseordersasync/', method: 'PUT', drop: 'answer', times: 1 });
    await startAs(page, 'bruno@kelda.test');
    await startBillPaymentWith(page, 'Bancolombia');
    await expect(inView(page, 'kelda-choose-nequi-payment').getByLabel('**** 7002')).toBeChecked();
    // The second press must not cause a second payment.
    await inView(page, '#showVerifySection').dblclick();
    await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
    // An array must match in length too, so a single entry here proves that there was exactly one
    // charge.
    expect(sandbox.state.charges).toMatchObject([{ amount: 120_000, paidWith: 'Async_Bancolombia' }]);
  },
);

test(
  'lets a customer send a new payment account again if its answer is lost, as nothing was charged',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    await startAs(page, 'bruno@kelda.test');
    await startBillPaymentWith(page, 'Bancolombia');
    await inView(page, '#addNewNumber').check();
    await inView(page, '#documentType').selectOption('CC');
    await inView(page, '#documentNumber').fill('1020304050');
    await inView(page, 'kelda-choose-nequi-payment').getByLabel('Correo electrónico').fill('bruno@kelda.test');
    // Add the fault only now, just before the form is sent. It applies once, so the second press
    // below gets its answer.
    sandbox.faults.add({ path: '/purchaseordersasync/', method: 'PUT', drop: 'answer', times: 1 });
    await inView(page, '#showVerifySection').click();
    await expect(page.getByRole('alert').filter({ visible: true })).toContainText('error');
    await inView(page, '#showVerifySection').click();
    await page.getByRole('button', { name: 'Pagar', exact: true }).click();
    await expect(summaryStep(page)).toContainText('$ 120.000');
    expect(sandbox.state.charges).toMatchObject([{ amount: 120_000, paidWith: 'Async_Bancolombia' }]);
  },
);

test(
  'charges a new payment account once, after the customer has accepted the payment in the bank’s app',
  { tag: '@phone' },
  async ({ page, context, sandbox }) => {
    await startAs(page, 'bruno@kelda.test');
    await startBillPaymentWith(page, 'Nequi');
    await inView(page, '#addNewNumber').check();
    await inView(page, '#phoneNumber').fill('300 555 7009');
    await inView(page, '#showVerifySection').dblclick();
    const confirm = inView(page, '#confirmAccount');
    // Start waiting before the click. The new browser tab could otherwise open before anyone
    // listens for it, and the wait would never end well.
    const nequi = context.waitForEvent('page');
    await confirm.click();
    await expect((await nequi).getByRole('heading')).toHaveText('Nequi');
    // Opening the bank's page must not charge anything yet. The charge belongs to the press after
    // the acceptance.
    expect(sandbox.state.charges).toEqual([]);

    // The label changes only after the acceptance has become known to the app, which can take
    // longer than the usual time limit.
    await expect(confirm).toHaveText('YA ACEPTÉ, PAGAR', { timeout: 15_000 });
    await confirm.dblclick();
    await expect(summaryStep(page)).toContainText('$ 120.000');
    expect(sandbox.state.charges).toMatchObject([{ amount: 120_000, paidWith: 'Async_Nequi' }]);
    // The number was typed as '300 555 7009' and must be stored without its spaces.
    expect(sandbox.state.customer('bruno')?.paymentAccounts).toContainEqual(
      expect.objectContaining({ number: '3005557009' }),
    );
  },
);

test(
  'adds a payment account for later bills on its bank’s page, and returns to the list',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    await startAs(page, 'bruno@kelda.test');
    await openTab(page, 'Facturación');
    await inView(page, '#addSubscriptionCardId').click();
    await inView(page, 'kelda-choose-payment-subscription').getByText('Bancolombia').click();
    await inView(page, '#documentType').selectOption('CC');
    await inView(page, '#documentNumber').fill('1020304050');
    await inView(page, '#email').fill('bruno@kelda.test');
    await inView(page, '#showVerifySection').dblclick();
    await page.getByRole('button', { name: 'Afiliar' }).click();
    await inView(page, '#confirmAccount').click();
    await expect(page.getByText('Tu cuenta Bancolombia ha sido agregada.')).toBeVisible();
    // The list shows the last four digits of the document number entered above: 1020304050 becomes
    // **** 4050.
    await expect(inView(page, 'kelda-manage-payment-subscription')).toContainText('**** 4050');
    expect(sandbox.state.charges).toEqual([]);
  },
);
