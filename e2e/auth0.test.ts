/*
 * Checks sessions that start at Auth0: sign-in, renewal, sign-out, password changes and refusals,
 * often with two browser tabs that share cookies and `localStorage`. Each test gets its own
 * sandbox, in which it adds faults, expires tokens or reads sent messages. The page shows what the
 * customer sees, and `localStorage` tells whose session is kept. Faults and event listeners have
 * to be in place before the click that they concern.
 */
import type { Page } from '@playwright/test';
import { signInByLine, expect, signedInUrl, signInAtAuth0, signOut, test, submitAuth0Form } from './app';
import { inView } from './purchases';

// Applies to all tests below: the `running` fixture passes both options to the sandbox that it
// creates for a test.
test.use({ auth0: true, country: 'SV' });

/**
 * Gives null if the key is missing, which is how the sign-out test recognises that the token is
 * gone.
 */
const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key);

test('shows a loading picture after the return from Auth0, and stores only one token unencrypted', async ({
  page,
  sandbox,
}) => {
  // Holds back the first token answer for 1.5 seconds. Without the delay, the picture could vanish
  // before the test looks for it.
  sandbox.faults.add({ path: '/oauth/token', delay: 1500, times: 1 });
  await signInAtAuth0(page);
  await expect(page.getByAltText('Cargando')).toBeVisible();
  await expect(page).toHaveURL('/mis-servicios');
  await expect(page.getByAltText('Cargando')).toBeHidden();

  // Looks for two dot-separated parts in the shape of a JSON Web Token. An encrypted value doesn't
  // show this shape, so its key isn't listed.
  const readable = await page.evaluate(() =>
    Object.keys(localStorage).filter((key) => /eyJ[\w-]+\.eyJ/.test(localStorage[key])),
  );
  expect(readable).toEqual(['IdToken']);
});

test(
  'keeps the session in two browser tabs that start with an expired token',
  { tag: '@phone' },
  async ({ page, context, sandbox }) => {
    await signInAtAuth0(page);
    await expect(page.getByRole('button', { name: 'Pospago' })).toBeVisible();
    sandbox.expireTokens();
    const second = await context.newPage();
    // Load both tabs at once, so that they compete for the renewal. One after the other, the
    // second could simply find the token that the first had renewed.
    await Promise.all([page.reload(), second.goto('/mis-servicios')]);
    for (const tab of [page, second]) await expect(tab.getByRole('button', { name: 'Pospago' })).toBeVisible();
  },
);

test('ends the session at Auth0, too, when the user signs out', { tag: '@phone' }, async ({ page, context }) => {
  await signInAtAuth0(page);
  await signOut(page);
  // The cookie belongs to Auth0's own session. If it stayed, the next sign-in could succeed
  // without a password.
  expect((await context.cookies()).map(({ name }) => name)).not.toContain('auth0');
});

test(
  'ends a session that a sign-in link opened, once there is a connection',
  { tag: '@phone' },
  async ({ page, context, sandbox }) => {
    const customer = sandbox.state.customer('bruno');
    if (!customer) throw new Error('No customer');
    // This session comes from a link rather than from Auth0's form, so its sign-out is tested
    // through `/auth/logout`.
    await page.goto(sandbox.state.linkTokens.createLink('/session/platform/web', 'bruno@kelda.test', { customer }));
    await expect(page).toHaveURL(signedInUrl);
    await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
    // The fault works once: the first attempt gets status 500, the second fails because the
    // browser is offline, and the third reaches the back end.
    sandbox.faults.add({ path: '/auth/logout', status: 500, times: 1 });
    await page.getByRole('button', { name: 'CERRAR SESIÓN' }).click();
    const notice = page.getByText('Ha ocurrido un error durante tu cierre de sesión.');
    const again = page.getByRole('button', { name: 'REINTENTAR' });
    await expect(notice).toBeVisible();
    await context.setOffline(true);
    // Start to listen before the click, because the request may fail at once and the event would
    // be missed.
    const unheard = page.waitForEvent('requestfailed', (request) => request.url().includes('/auth/logout'));
    await again.click();
    await unheard;
    await expect(notice).toBeVisible();
    await context.setOffline(false);
    await again.click();
    await expect(page).toHaveURL('/ingresar');
    expect(await stored(page, 'IdToken')).toBeNull();
  },
);

test(
  'asks for a password in every browser tab after a sign-out that didn’t reach Auth0',
  { tag: '@phone' },
  async ({ page, context }) => {
    // Open Auth0's sign-in page in a second browser tab, before the user signs in in the first one.
    const older = await context.newPage();
    await older.goto('/ingresar');
    await older.locator('#goToLogin').click();
    await expect(older.getByLabel('Contraseña')).toBeVisible();

    await signInAtAuth0(page);
    // Set on the context, so the request is cut off in each of its tabs. Auth0 thus doesn't learn
    // of the sign-out and may still hold its session.
    await context.route('**/v2/logout*', (route) => route.abort());
    await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
    const unheard = page.waitForEvent('requestfailed', (request) => request.url().includes('/v2/logout'));
    await page.getByRole('button', { name: 'CERRAR SESIÓN' }).click();
    await unheard;

    // The older tab shares Auth0's cookies, so a reload of its form could otherwise continue the
    // session that the user wanted to end.
    await older.reload();
    await expect(older.getByLabel('Contraseña')).toBeVisible();
    for (const start of ['/ingresar', '/registro']) {
      await page.goto(start);
      // The sign-up address leads to Auth0's form by itself, while the sign-in page needs a click.
      if (start === '/ingresar') await page.locator('#goToLogin').click();
      await expect(page.getByLabel('Contraseña')).toBeVisible();
    }
    // Sign in as somebody else, because the mail address in the menu then proves that the first
    // user's session wasn't resumed.
    await submitAuth0Form(page, 'fabio');
    await expect(page).toHaveURL('/mis-servicios');
    await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
    await expect(page.getByText('fabio@kelda.test')).toBeVisible();
  },
);

test('changes a password through Auth0’s mail, also from a deep link', { tag: '@phone' }, async ({ page, sandbox }) => {
  await signInAtAuth0(page);
  await expect(page).toHaveURL('/mis-servicios');
  await page.goto('/change-password');
  await expect(page.locator('#passwordEmailSentAddess')).toHaveText('elena@kelda.test');
  await page.locator('#requestCodeBtn').click();
  await expect(page.getByText('Te hemos enviado un mensaje a elena@kelda.test')).toBeVisible();
  // Comparing the whole list also proves that just one message was sent.
  expect(sandbox.state.messages.sent.map(({ to }) => to)).toEqual(['elena@kelda.test']);
  await page.getByRole('button', { name: 'CONTINUAR' }).last().click();
  await expect(page).toHaveURL('/mis-servicios');
});

test('changes the password by an SMS code if the user has no e-mail', { tag: '@phone' }, async ({ page, sandbox }) => {
  // Keep the customer object: its `password` is read again at the end, to see that the back end
  // has stored the new one.
  const pablo = sandbox.state.customer('pablo');
  await signInAtAuth0(page, 'pablo');
  await expect(page).toHaveURL(signedInUrl);
  await page.goto('/seguridad');
  await page.locator('#onChangePassword').click();
  await expect(page.getByText('a este teléfono')).toBeVisible();
  await page.locator('#requestCodeBtn').click();
  await inView(page, '#codeInput').fill('123456');
  await inView(page, '#passwordInput').fill('Nueva123!');
  // The button that requested the code has the same id as the one that now submits the code and
  // the new password.
  await inView(page, '#requestCodeBtn').click();
  await expect(page.getByText('Tu contraseña se ha actualizado correctamente')).toBeVisible();
  await expect(page).toHaveURL('/seguridad');
  expect(sandbox.state.messages.sent.map(({ to }) => to)).toEqual([pablo?.phone]);
  expect(pablo?.password).toBe('Nueva123!');
});

test('a new sign-in replaces the user in every browser tab', { tag: '@phone' }, async ({ page, context, sandbox }) => {
  const older = await context.newPage();
  await older.goto('/ingresar');
  // Leaves the older tab on Auth0's form, so that its sign-in ends after Bruno's and has to
  // replace him in both tabs.
  await older.locator('#goToLogin').click();
  await signInAtAuth0(page, 'bruno');
  await expect(page).toHaveURL(signedInUrl);
  await submitAuth0Form(older, 'elena');
  for (const tab of [older, page]) await expect(tab.getByRole('button', { name: 'Pospago' })).toBeVisible();

  const token = await stored(older, 'IdToken');
  sandbox.expireTokens();
  await older.reload();
  // Poll, because the renewal goes on after the reload. A different token proves that it took
  // place, and the user name below that it renewed Elena's session, not Bruno's.
  await expect.poll(() => stored(older, 'IdToken')).not.toBe(token);
  expect(await stored(older, 'currentuser')).toBe('elena@kelda.test');
});

// The first user is refused without any fault. The second has a valid account, but the token
// request fails with status 500.
for (const { name, user, tokenStatus, reason } of [
  {
    name: 'an unconfirmed user',
    user: 'sinverificar@kelda.test',
    tokenStatus: undefined,
    reason: 'aún no has validado tu correo',
  },
  {
    name: 'a user who gets no tokens',
    user: 'elena',
    tokenStatus: 500,
    reason: 'Por favor intenta de nuevo con otro método',
  },
]) {
  test(
    `tells ${name} why the sign-in failed, and keeps the session of another browser tab`,
    { tag: '@phone' },
    async ({ page, context, sandbox }) => {
      const older = await context.newPage();
      await older.goto('/ingresar');
      await older.locator('#goToLogin').click();
      await signInAtAuth0(page, 'bruno');
      await expect(page).toHaveURL(signedInUrl);
      // Add the fault after Bruno's sign-in, which needs the same request. It has no `times`, so
      // it isn't limited to one attempt.
      if (tokenStatus) sandbox.faults.add({ path: '/oauth/token', status: tokenStatus });
      await submitAuth0Form(older, user);
      const alert = older.getByRole('alertdialog');
      await expect(alert).toContainText(reason);
      await alert.getByRole('button', { name: 'OK' }).click();
      await expect(older).toHaveURL(signedInUrl);
      expect(await stored(older, 'currentuser')).toBe('bruno@kelda.test');
      // Bruno's session has to survive a fresh start of the app, and the alert about the other
      // user must not come back.
      await older.reload();
      await expect(older.getByRole('button', { name: 'Mi perfil' }).locator('visible=true')).toBeVisible();
      await expect(alert).toHaveCount(0);
    },
  );
}

test(
  'asks to set a fast clock, and keeps the session until it is set',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    const now = Date.now();
    // Sets the browser's clock two hours ahead (2 × 3,600,000 ms) before the app opens. The
    // sandbox runs outside the browser and keeps the real time.
    await page.clock.install({ time: now + 2 * 3_600_000 });
    await signInAtAuth0(page);
    const clock = page.getByText('Ajusta el reloj e intenta de nuevo.');
    await expect(clock).toBeVisible();
    await page.clock.setSystemTime(now);
    await page.locator('#goToLogin').click();
    await submitAuth0Form(page, 'elena');
    await expect(page.getByRole('button', { name: 'Pospago' })).toBeVisible();
    // Leave the app before the clock changes, because a reload could cut off a renewal that uses up the refresh token.
    await page.goto('about:blank');
    await page.clock.setSystemTime(now + 2 * 3_600_000);
    await page.goto('/');
    const alert = page.getByRole('alertdialog');
    await expect(alert).toContainText('Ajusta el reloj e intenta de nuevo.');
    await alert.getByRole('button').click();
    await page.clock.setSystemTime(now);
    // With the clock right again, the next request needs a renewal. The bill can only appear if
    // the app kept its session during the wrong time.
    sandbox.expireTokens();
    await page.getByRole('button', { name: 'Pospago' }).click();
    await expect(page.getByText('Tu factura')).toBeVisible();
  },
);

test('lets another user sign in after a refusal, in any browser tab', { tag: '@phone' }, async ({ page, context }) => {
  await signInAtAuth0(page, 'sinverificar@kelda.test');
  await expect(page).toHaveURL('/ingresar/correo/verificacion');
  await page.goBack();
  await page.locator('#goToLogin').click();
  // The form has to ask again. If Auth0 went on with the refused user, nobody else could sign in.
  await expect(page.getByLabel('Contraseña')).toBeVisible();
  const other = await context.newPage();
  await signInAtAuth0(other, 'bruno');
  await expect(other).toHaveURL(signedInUrl);
});

test(
  'leads from the sign-up to the sign-in if the user already exists',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    // Julia starts with a session that her line opened, without a password. Asking to change one
    // therefore leads her to the sign-up.
    await signInByLine(page, sandbox, 'julia');
    await page.goto('/seguridad/cambiar-contrasena');
    await page.getByRole('button', { name: 'INGRESAR' }).click();
    await page.locator('#firstNameSignUp').fill('Julia');
    await page.locator('#lastNameSignUp').fill('Vega');
    // This address already belongs to Elena, which provokes the alert that offers the sign-in.
    await page.locator('#realEmailSignUp').fill('elena@kelda.test');
    await page.locator('#passwordSignUp').fill('Nueva123!');
    await page.locator('kelda-signup button[type=submit]').click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'INGRESAR' }).click();
    await submitAuth0Form(page, 'elena');
    // Poll, because the app stores the user some time after the form is submitted. Elena has to
    // replace Julia, whose session was still open.
    await expect.poll(() => stored(page, 'currentuser')).toBe('elena@kelda.test');
  },
);
