/*
 * Sends balance from one customer's line to another's through a form, a check step and a one-time
 * code, and compares what the page says with what the sandbox charged. The tests fill in the form
 * through a helper or by hand, and several use injected faults to lose, refuse or blur the back
 * end's answers. A transfer may take effect once at most, and a refused one must not be charged.
 */
import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';
import { checkStep, enterCode, goBackToStart, inView, pay, summaryStep, submitWithEnter, typeCode } from './purchases';

/**
 * Fills in the form and submits it with Enter, without waiting for the outcome, because callers
 * expect either the check step or an error in the form.
 */
async function transfer(page: Page, number: string, amount: string): Promise<void> {
  await inView(page, '#transferLabel').click();
  await inView(page, '#mobile').fill(number);
  await inView(page, '#charge').fill(amount);
  await submitWithEnter(inView(page, '#charge'));
}

test('transfers balance once, despite a wrong code and a double press', async ({ page, sandbox }) => {
  const [ana, carla] = ['ana', 'carla'].map((name) => sandbox.state.customer(name));
  // Copy the balances before the transfer, since the customer objects are read again afterwards
  // and then hold the new ones.
  const before = [ana, carla].map((customer) => customer?.lines[0].balance ?? 0);
  await startAs(page, 'ana@kelda.test');
  const number = carla?.lines[0].account.displayId ?? '';
  await transfer(page, number, '2,50');
  await expect(checkStep(page)).toContainText('B/. 2.50');
  await expect(checkStep(page)).toContainText(number);

  await inView(page, '#showPaymentSummary').dblclick();
  await enterCode(page, '000000');
  await expect(page.getByText('El código no es correcto')).toBeVisible();
  await typeCode(page, '123456');
  await inView(page, '#verifyCodeSubmit').dblclick();
  await expect(summaryStep(page)).toContainText('¡Transferencia exitosa!');
  await expect(summaryStep(page)).toContainText(number);
  // The sender pays 0.25 on top of the 2.50 sent: ana's balance falls by 2.75, while carla's rises
  // by 2.50.
  expect(sandbox.state.charges).toMatchObject([{ kind: 'transfers', amount: 2.75, paidWith: 'balance' }]);
  expect([ana, carla].map((customer) => customer?.lines[0].balance)).toEqual([before[0] - 2.75, before[1] + 2.5]);

  await goBackToStart(page);
  await expect(inView(page, 'kelda-hybrid-balance')).toContainText(`B/. ${(before[0] - 2.75).toFixed(2)}`);
});

test('shows a transfer without an answer as pending, and doesn’t send it again', async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  const number = sandbox.state.customer('carla')?.lines[0].account.displayId ?? '';
  await transfer(page, number, '2');
  await pay(page);
  // This fault has no limit on its uses, so a repeated request would go unanswered too. The charge
  // count below is what reveals a repetition.
  sandbox.faults.add({ path: '/securetransfer?', drop: 'answer' });
  await enterCode(page, '123456');
  await expect(summaryStep(page)).toContainText('está en proceso');
  await page.goBack();
  await expect(inView(page, 'ion-content').first()).toBeVisible();
  expect(sandbox.state.charges).toHaveLength(1);
});

test('shows a refusal inside a successful answer as a failure, at each step', async ({ page, sandbox }) => {
  // These bodies replace the answer without setting an error status, so the app has to read the
  // body to notice the refusal.
  const refuse = (path: string, body: object) => sandbox.faults.add({ path, method: 'POST', body, times: 1 });
  await startAs(page, 'ana@kelda.test');
  refuse('/securetransferform?', { success: false, message: 'Tu línea está suspendida.' });
  await transfer(page, sandbox.state.customer('carla')?.lines[0].account.displayId ?? '', '2');
  await expect(inView(page, 'kelda-alert')).toContainText('Tu línea está suspendida.');
  // The first refusal is used up, so the same form, still filled in, now gets through.
  await inView(page, '#submitTransfer').click();

  refuse('/otp/', { success: false, message: 'Espera un minuto.' });
  await pay(page);
  await expect(inView(page, 'kelda-alert')).toContainText('Espera un minuto.');
  await expect(page.locator('#codeInput')).toHaveCount(0);

  await pay(page);
  // This step reports a refusal in another shape, as a result value of 'fail' and not as success:
  // false.
  refuse('/securetransfer?', { data: { result: { value: 'fail', formattedValue: 'No pudimos enviarlo.' } } });
  await enterCode(page, '123456');
  await expect(summaryStep(page)).toContainText('no ha finalizado con éxito. No pudimos enviarlo.');
  expect(sandbox.state.charges).toEqual([]);
});

test('explains an invalid number or amount beside its field', async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  // 19 lies within the limits of 1.00 to 20.00 shown below, so the complaint about the amount
  // comes from the balance.
  await transfer(page, '60000000', '19');
  await expect(inView(page, '#mobileMessage')).toHaveText('Este número no puede recibir saldo.');
  await expect(inView(page, '#chargeMessage')).toContainText('no alcanza');
  // Focus on the field replaces the error with the permitted range.
  await inView(page, '#charge').focus();
  await expect(inView(page, '#chargeMessage')).toHaveText('Desde B/. 1.00 hasta B/. 20.00.');
  await expect(inView(page, '#submitTransfer')).toBeEnabled();
  expect(sandbox.state.charges).toEqual([]);
});

test('transfers balance even if the back end barely describes the form', async ({ page, sandbox }) => {
  const form = {
    data: { balance: null },
    config: { form: { targetMsisdn: null }, actions: { submit: { show: null } } },
  };
  // Applies to each load of the form, but not to submitting it, which is a POST.
  sandbox.faults.add({ path: '/securetransferform?', method: 'GET', status: 200, body: form });
  await startAs(page, 'ana@kelda.test');
  const number = sandbox.state.customer('carla')?.lines[0].account.displayId ?? '';
  await inView(page, '#transferLabel').click();
  await inView(page, '#mobile').fill(number);
  await inView(page, '#charge').fill('2');
  const submit = inView(page, 'kelda-transfer-balance').getByRole('button', { name: 'TRANSFERIR' });
  // If the answer doesn't say whether the transfer is possible, the customer sees an error and can try again.
  const unclear = { data: { transferAmount: { show: true, value: 2 } }, config: { result: null } };
  sandbox.faults.add({ path: '/securetransferform?', method: 'POST', status: 200, body: unclear, times: 1 });
  await submit.click();
  await expect(page.getByRole('alert')).toContainText('Hubo un error');
  await submit.click();
  await expect(checkStep(page)).toContainText(number);
});
