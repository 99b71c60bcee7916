/*
 * Checks sign-in links: how a customer requests one, how often it works, and whose account is open
 * afterwards. Most tests create a link directly in the sandbox, open it, and tell the customers
 * apart by the digits in the header, 201 for Bruno and 301 for Carla. What a link may do depends
 * on the session that is already open: a customer's link leaves a living session alone, whereas an
 * agent's link can replace the session of an earlier agent's link. Several tests therefore expire
 * the session at a chosen moment and look at the header again.
 */
import type { Page } from '@playwright/test';
import { expect, signedInUrl, signIn, startAs, test } from './app';
import { inView } from './purchases';

/** Returns the page's address, and all that the page has stored in the browser. */
const written = (page: Page) =>
  page.evaluate(() => JSON.stringify([location.href, history.state, { ...localStorage }, { ...sessionStorage }]));
const header = (page: Page) => inView(page, 'kelda-tabheader');
const usedUp = 'El enlace con el que ingresaste ya no es válido.';

test('sends a sign-in link after the user has typed the text of a captcha', async ({ page, sandbox }) => {
  await page.goto('/ingresar/correo');
  await inView(page, '#user-text-field').fill('ana@kelda.test');
  await inView(page, '#enterWithMagicLinkButton').click();
  // Look for the button that sends the link only on the page with the captcha, because the previous page is still
  // sliding out and has a button with the same id.
  const send = page.locator('kelda-passwordless-captcha #enterWithMagicLinkButton');
  const captcha = page.getByAltText('Imagen con los caracteres');
  // A picture has a natural width of 0 until it has loaded, so this waits for the image itself and
  // not only for its element.
  await expect.poll(() => captcha.evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(180);
  await inView(page, '#user-captcha-field').fill('000000');
  await send.click();
  // After a wrong text the form must stay usable, since the same field and button are used again
  // right away.
  await expect(page.getByText('Hubo un error, verifique la información').locator('visible=true')).toHaveCount(1);
  await inView(page, '#user-captcha-field').fill('123456');
  await send.click();
  await expect(inView(page, '#linkSentTo')).toContainText('ana@kelda.test');
  expect(sandbox.state.messages.sent.at(-1)?.to).toBe('ana@kelda.test');
});

test('a sign-in link works once, and its token is stored nowhere', async ({ page, sandbox, browser }) => {
  const customer = sandbox.state.customer('ana');
  if (!customer) throw new Error('No customer');
  const link = sandbox.state.linkTokens.createLink('/session/platform/web', 'ana@kelda.test', { customer });
  const [, token = ''] = link.split('ott=');
  await page.goto(link);
  await expect(page).toHaveURL('/movil/consumos');
  // Searches for the first 36 characters only, so that a stored part of the token is found as well
  // as the whole. The search covers the address, the history state and both storages.
  expect(await written(page)).not.toContain(token.slice(0, 36));

  // Open the used link in another browser, as somebody who finds it in the mailbox would.
  const other = await (await browser.newContext({ baseURL: new URL(page.url()).origin })).newPage();
  await other.goto(link);
  await expect(other.getByText(usedUp)).toBeVisible();
  await expect(other.locator('.kelda-deeplink-overlay')).toHaveCount(0);
  await signIn(other, 'ana@kelda.test');
  await expect(other).toHaveURL('/movil/consumos');
});

test('a sign-in link works again after a lost connection, and opens its page', async ({ page, sandbox }) => {
  const customer = sandbox.state.customer('bruno');
  if (!customer) throw new Error('No customer');
  const link = sandbox.state.linkTokens.createLink('/mobile/services', 'bruno@kelda.test', { customer });
  // Only the first attempt loses its connection. The same link must work afterwards, so the
  // failure must neither use it up for the customer nor be reported as a used link.
  sandbox.faults.add({ path: '/auth/login/ott', drop: true, times: 1 });
  await page.goto(link);
  await expect(inView(page, 'kelda-alert')).toContainText(/\w/);
  await expect(page.getByText(usedUp)).toHaveCount(0);
  await page.goto(link);
  await expect(page).toHaveURL('/movil/servicios');
});

test('another customer’s sign-in link leaves the open session as it is', async ({ page, sandbox }) => {
  const customer = sandbox.state.customer('carla');
  if (!customer) throw new Error('No customer');
  await startAs(page, 'bruno@kelda.test');
  await expect(page).toHaveURL(signedInUrl);
  await page.goto(sandbox.state.linkTokens.createLink('/mobile/services', 'carla@kelda.test', { customer }));
  // The page named by the link opens nevertheless, but the header still shows the account of
  // Bruno, who was signed in before.
  await expect(page).toHaveURL('/movil/servicios');
  await expect(header(page)).toContainText('201');

  // If the session has expired, the link signs in the customer to whom it was sent.
  sandbox.expireTokens({ sessions: true });
  await page.goto(sandbox.state.linkTokens.createLink('/mobile/services', 'carla@kelda.test', { customer }));
  await expect(header(page)).toContainText('301');
  await expect(page).toHaveURL('/movil/servicios');
});

/**
 * Taps that follow after the link has opened its page. The first target also serves as the sign
 * that the page is ready. The session expires before the taps, so one of them has to reveal it: on
 * the profile page, the form is opened first and then submitted.
 */
const laterTaps = {
  '/dashboard': ['#openAccounts0'],
  '/profile': ['#onChangeName', '#onSubmitChangeNameForm'],
};
for (const [path, taps] of Object.entries(laterTaps)) {
  test(
    `another customer’s link to ${path} signs nobody in when the session expires later`,
    { tag: '@phone' },
    async ({ page, sandbox }) => {
      const customer = sandbox.state.customer('carla');
      if (!customer) throw new Error('No customer');
      await startAs(page, 'elena@kelda.test');
      await expect(inView(page, '#openAccounts0')).toBeVisible();
      await page.goto(sandbox.state.linkTokens.createLink(path, 'carla@kelda.test', { customer }));
      await expect(inView(page, taps[0])).toBeVisible();
      sandbox.expireTokens({ sessions: true });
      for (const tap of taps) await inView(page, tap).click();
      // The link's token must not be used this late to sign in Carla. The customer has to see that
      // the session has ended.
      await expect(page.getByRole('alertdialog')).toContainText('Tu sesión ha caducado');
    },
  );
}

test('an agent’s link replaces an expired session, but no other', async ({ page, sandbox }) => {
  const customer = sandbox.state.customer('carla');
  if (!customer) throw new Error('No customer');
  await startAs(page, 'bruno@kelda.test', { remembered: true });
  await expect(header(page)).toContainText('201');
  sandbox.expireTokens();
  // The renewal fails with an error, which doesn't say whether the session has ended. As long as
  // this is open, the agent's link must not replace Bruno's session.
  sandbox.faults.add({ path: '/auth/refresh-token', status: 500 });
  await page.goto(sandbox.state.linkTokens.createLink('/dashboard', 'carla@kelda.test', { customer, agentId: 'a7' }));
  const notice = page.getByRole('alertdialog');
  await expect(notice).toContainText('Sigues en tu cuenta.');

  sandbox.faults.clear();
  // Now the renewal is refused instead of failing. The retry from the dialog must therefore go on
  // with the link, and open Carla's account without a second click on it.
  sandbox.expireTokens({ sessions: true });
  await notice.getByRole('button', { name: 'REINTENTAR' }).click();
  await expect(header(page)).toContainText('301');
  await expect(notice).toHaveCount(0);
});

test('an agent’s second link opens the next customer without data of the first', async ({ page, sandbox }) => {
  const linkOf = (user: string) => {
    const customer = sandbox.state.customer(user);
    if (!customer) throw new Error('No customer');
    return sandbox.state.linkTokens.createLink('/mobile/billing', `${user}@kelda.test`, { customer, agentId: 'a7' });
  };
  // Created before either link is opened, and kept in a variable because the test opens it twice.
  const second = linkOf('carla');
  await page.goto(linkOf('bruno'));
  await expect(header(page)).toContainText('201');
  await page.goto(second);
  await expect(header(page)).toContainText('301');
  await expect(page).toHaveURL('/movil/facturacion');
  // Ignores case, so that it finds the name as well as the e-mail address anywhere in what the
  // page has stored.
  expect(await written(page)).not.toMatch(/bruno/i);

  // The link has already been used, so it can't sign in anybody. The session that it opened
  // earlier must survive this.
  await page.goto(second);
  await expect(page.getByText('Sigues en la cuenta que tenías abierta.')).toBeVisible();
  await page.getByRole('button', { name: 'ENTENDIDO' }).click();
  await expect(header(page)).toContainText('301');
});
