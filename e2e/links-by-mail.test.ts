/*
 * Asks for a sign-in link through the picture check, first with a wrong text, which must give one
 * visible error, then with the right one, after which the page and the sandbox's record of sent
 * messages must name the same address.
 */
import { expect, test } from './app';
import { inView } from './purchases';

test('a link that signs in is asked for with the text of a picture', async ({ page, sandbox }) => {
  await page.goto('/ingresar/correo');
  await inView(page, '#user-text-field').fill('ana@kelda.test');
  await inView(page, '#enterWithMagicLinkButton').click();
  // Its button has the name of the one before, which is still sliding away.
  const send = page.locator('kelda-passwordless-captcha #enterWithMagicLinkButton');
  await inView(page, '#user-captcha-field').fill('000000');
  await send.click();
  await expect(page.getByText('Hubo un error, verifique la información').locator('visible=true')).toHaveCount(1);
  await inView(page, '#user-captcha-field').fill('123456');
  await send.click();
  await expect(inView(page, '#linkSentTo')).toContainText('ana@kelda.test');
  expect(sandbox.state.messages.sent.at(-1)?.to).toBe('ana@kelda.test');
});
