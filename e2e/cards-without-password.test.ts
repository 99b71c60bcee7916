/*
 * Covers card payments by customers who signed in through their phone line or with a code, and so
 * haven't given a password. In Colombia, storing a card or using a stored one requires them to set
 * or enter a password, and then to confirm with a code. In Paraguay the card processor holds the
 * cards: seeing the stored ones takes a sign-in with a password, but paying in the processor's
 * window doesn't.
 */
import type { Page } from '@playwright/test';
import { signInByLine, expect, test } from './app';
import {
  chooseCard,
  checkStep,
  choosePackage,
  fillCardForm,
  goBackToStart,
  inView,
  pay,
  choosePaymentMethod,
  summaryStep,
} from './purchases';

test.use({ country: 'CO' });

const visa = { number: '4111 1111 1111 1111', code: '123' };
const password = 'Nueva123!';

async function giveCode(page: Page): Promise<void> {
  await page.locator('#codeInput').fill('123456');
  await page.locator('#verifyCodeSubmit').click();
}

test('asks for a new password to store a card, and offers the card at the next payment', async ({ page, sandbox }) => {
  // Triples the timeout, as the test goes through two purchases.
  test.slow();
  const julia = sandbox.state.customer('julia');
  if (julia) julia.cards = [];
  await signInByLine(page, sandbox, 'julia');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');

  const typed = { documentNumber: '1234567', passwordHe: password };
  // The first attempt to set the password fails, and the second is abandoned by closing the code
  // prompt. Neither may leave a password on the customer.
  sandbox.faults.add({ path: '/set-password-flow', status: 400, times: 1 });
  await fillCardForm(page, visa, typed);
  await expect(page.getByText('Tu ingreso no ha sido posible')).toBeVisible();
  await inView(page, '#showVerifySection').click();
  await page.getByRole('button', { name: 'Cerrar' }).click();
  await expect(page.locator('#codeInput')).toHaveCount(0);
  expect(julia?.password).toBeUndefined();

  await inView(page, '#showVerifySection').click();
  await giveCode(page);
  await expect(checkStep(page)).toBeVisible();
  expect([julia?.password, julia?.givenName, julia?.familyName]).toEqual([password, 'Julia', 'Vega']);
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  await goBackToStart(page);
  await expect(page.getByText('¡Tarjeta añadida con éxito!')).toBeVisible();

  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await pay(page);
  await expect(summaryStep(page)).toBeVisible();
  expect(sandbox.state.charges).toHaveLength(2);
  const stored = await page.evaluate(() => JSON.stringify([localStorage, sessionStorage, history.state]));
  // The password must not stay behind in the browser's storage or history state, where it would
  // outlive the form.
  expect(stored).not.toContain(password);
  // Look in both the address and the body of the recorded requests: the password may travel to
  // /auth/set-password and to no other address.
  const passwordRequests = sandbox.requests.all().filter(({ url, body }) => `${url}${body}`.includes(password));
  expect(passwordRequests.filter(({ url }) => !url.includes('/auth/set-password'))).toEqual([]);
});

test('asks for the password before a payment with a stored card', async ({ page, sandbox }) => {
  test.slow();
  await signInByLine(page, sandbox, 'ana');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  // Ana already has a password, so the form has no field for a new one, and she enters the
  // existing one instead.
  await expect(inView(page, '#passwordHe')).toHaveCount(0);
  await inView(page, '#useSavedCard').click();
  await inView(page, '#heLoginPassword').fill('Kelda123!');
  await inView(page, '#heLoginContinue').click();
  await giveCode(page);
  await chooseCard(page, '1111');
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  expect(sandbox.state.charges).toHaveLength(1);
});

test.describe('in Paraguay', () => {
  test.use({ country: 'PY' });

  test.beforeEach(async ({ page, sandbox }) => {
    // Signs in with a phone number and a code, so no password has been given when the tests begin.
    await page.goto('/ingresar/telefono');
    await page.locator('#phoneNumber').fill(sandbox.state.customer('ana')?.lines[0].account.displayId ?? '');
    await page.locator('#doOTPLoginBtn').click();
    await page.locator('#otpInput').fill('123456');
    await page.locator('#onVerifyBtn').click();
    await choosePackage(page, 'Internet 1 GB');
  });

  test('asks for the password before the card processor can show the stored cards', async ({ page }) => {
    await choosePaymentMethod(page, 'Tarjeta con Bancard');
    await page.getByRole('button', { name: 'INICIA SESIÓN' }).click();
    await expect(page.getByRole('alertdialog')).toContainText('Deberás ingresar con contraseña');
  });

  test('pays in the card processor’s window without a password', { tag: '@phone' }, async ({ page, sandbox }) => {
    // Start to wait before the click that opens the window, since the event could otherwise pass
    // unnoticed.
    const opened = page.waitForEvent('popup');
    await choosePaymentMethod(page, 'Pago en Bancard');
    await (await opened).frameLocator('iframe').getByRole('button', { name: 'Registrar' }).click();
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toMatchObject([{ amount: 7500, method: 'bancardAsync' }]);
  });
});
