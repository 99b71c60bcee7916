/*
 * Signs one customer in through the sign-in pages with a code, and meets each refusal on the way:
 * a number with its prefix, a wrong code and a second request for a code. The steps build on each
 * other, because a refused code must leave the form ready for the right one. At the end, the
 * sandbox's record of requests shows what the page really sent.
 */
import { expect, signedInUrl, test } from './app';

test('signs a customer in by a code that is sent to their line', async ({ page, sandbox }) => {
  const { displayId } = sandbox.state.customer('ana')?.lines[0].account ?? {};
  await page.goto('/ingresar/telefono');
  // Type the number with its dialling prefix. It must be refused: if the app cut it to the right length, the result
  // would be another customer's number.
  await page.locator('#phoneNumber').pressSequentially(`507${displayId}`);
  await expect(page.getByText('Ingresa el número sin el código del país.')).toBeVisible();
  await expect(page.locator('#doOTPLoginBtn')).toBeDisabled();
  await page.locator('#phoneNumber').fill(`${displayId}`);
  await page.locator('#doOTPLoginBtn').click();
  await expect(page.locator('#codeDestination')).toContainText(`507 ${displayId}`);
  await expect(page.locator('#otpInput')).toBeFocused();
  await page.locator('#otpInput').fill('000000');
  await page.locator('#onVerifyBtn').click();
  await expect(page.getByText('No pudimos verificar el código').locator('visible=true')).toHaveCount(1);
  await expect(page.locator('#otpInput')).toBeFocused();
  await page.locator('#onResendOtp').click();
  await expect(page.getByText('La transacción está en curso')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
  await page.locator('#otpInput').fill('123456');
  await page.locator('#onVerifyBtn').dblclick();
  await expect(page).toHaveURL(signedInUrl);
  // The two PUT requests are one for 000000 and one for 123456, so the double click above sent its
  // code just once.
  expect(sandbox.requests.to('/auth/login/phone').filter(({ method }) => method === 'PUT')).toHaveLength(2);
});
