/*
 * Covers the ways to a new password: by an SMS code, by mail, and after a sign-in with a temporary
 * one. The tests start on the sign-in page and type as a user does. The SMS test goes furthest,
 * because it also signs in with the old and the new password to prove which one counts.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './app';
import { inView } from './purchases';

const password = 'Nueva123!';

/**
 * Doesn't wait for the result of the sign-in, because callers expect a refusal, a success or a
 * request for a new password.
 */
async function enter(page: Page, userName: string, word: string): Promise<void> {
  await page.goto('/ingresar/correo-contraseña');
  await inView(page, '#user-text-field').fill(userName);
  await inView(page, '#password-input-field').fill(word);
  await inView(page, '#enterOk').click();
}

test('replaces a forgotten password by an SMS code, after which only the new one signs in', async ({
  page,
  sandbox,
}) => {
  const { displayId = '' } = sandbox.state.customer('ana')?.lines[0].account ?? {};
  await page.goto('/ingresar/correo-contraseña');
  await inView(page, '#user-text-field').fill(displayId);
  await inView(page, '#forgotPasswordLbl').click();
  await expect(inView(page, '#passwordEmailSentText')).toContainText(displayId);
  // Asking for another code right after the first one brings a notice instead. Closing it must put
  // the focus back into the code's field.
  await inView(page, '#onResendOtp').click();
  await expect(page.getByText('La transacción está en curso')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(inView(page, '#codeInput')).toBeFocused();
  // The field drops the blanks but keeps letters and their case, so `00 00 Ab` becomes `0000Ab`.
  // This code is also wrong, which the next steps need.
  await inView(page, '#codeInput').fill('00 00 Ab');
  await expect(inView(page, '#codeInput')).toHaveValue('0000Ab');
  await inView(page, '#passwordInput').fill(password);
  await inView(page, '#requestCodeBtn').click();
  // Count just visible messages, so that hidden copies in the document don't matter, and the
  // message doesn't appear twice.
  await expect(page.getByText('El proceso no se completó').locator('visible=true')).toHaveCount(1);
  await expect(inView(page, '#codeInput')).toBeFocused();
  await inView(page, '#codeInput').fill('123456');
  await inView(page, '#passwordInput').fill(password);
  await inView(page, '#requestCodeBtn').click();
  await expect(page.getByText('Tu contraseña se ha actualizado correctamente').locator('visible=true')).toHaveCount(1);
  // Try the old password first, since the successful sign-in with the new one leaves this page.
  await enter(page, displayId, 'Kelda123!');
  await expect(page.locator('#errorMessageNotEmailPhone:visible')).not.toBeEmpty();
  await enter(page, displayId, password);
  await expect(page).not.toHaveURL(/ingresar/);
});

test('requests the mail with which a user replaces a forgotten password', async ({ page }) => {
  await page.goto('/ingresar/correo-contraseña');
  await inView(page, '#user-text-field').fill('ana@kelda.test');
  await inView(page, '#forgotPasswordLbl').click();
  await expect(inView(page, '#passwordEmailSentAddess')).toContainText('ana@kelda.test');
  await inView(page, '#requestCodeBtn').click();
  await expect(page.getByText('Revisa tu correo electrónico')).toBeVisible();
});

test('asks for a new password after a sign-in with a temporary one', async ({ page }) => {
  await enter(page, 'sinclave@kelda.test', 'Kelda123!');
  // The word `nueva` doesn't meet the rules for passwords, so the button has to stay disabled
  // until a stronger one replaces it.
  await inView(page, '#newPassword').fill('nueva');
  await expect(inView(page, '#createPasswordBtn')).toBeDisabled();
  await inView(page, '#newPassword').fill(password);
  await inView(page, '#createPasswordBtn').click();
  await expect(page).not.toHaveURL(/ingresar/);
});
