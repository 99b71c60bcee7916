/*
 * Checks sessions that a line opens without a password: how they become full ones, how they
 * expire, and how they give way to another sign-in. signInByLine opens such a session, and
 * askForPassword leads on to the registration form for Julia, who has no password yet, or to the
 * password page for Elena, who has one. expectSession then tells the two kinds of session apart by
 * a flag in localStorage. Several tests open a second tab, which shares that storage, between
 * filling in a form and sending it.
 */
import type { Page } from '@playwright/test';
import { signInByLine, expect, signedInUrl, skipDocument, test } from './app';
import { inView } from './purchases';

// Colombia is one of the countries that let a line sign in without a password.
test.use({ country: 'CO' });

const password = 'Nueva123!';

const profile = (page: Page) => page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last();

/**
 * Doesn't wait for the page that follows, because it depends on the customer: /registro for Julia,
 * /pago-he-login for Elena. Callers that rely on one of them check the address themselves.
 */
async function askForPassword(page: Page): Promise<void> {
  // Wait for the end of the page transition, during which both pages have the profile button.
  await expect(profile(page)).toHaveCount(1);
  await profile(page).click();
  await page.locator('#gotTologin').click();
  await page.getByRole('button', { name: 'SÍ' }).click();
}

async function enterPassword(page: Page, word: string): Promise<void> {
  const field = inView(page, '#heLoginPassword');
  await expect(page.locator('ion-loading')).toHaveCount(0);
  // The page keeps the typed password after a refusal, and typing would append to it.
  await field.clear();
  // Type slowly, because the app ignores a press of the button "CONTINUAR" within half a second after the previous one.
  await field.pressSequentially(word, { delay: 70 });
  // The passwords used here have nine characters, so typing takes about 9 × 70 = 630 ms, just over
  // the half second. A shorter word or delay could get this press ignored.
  await inView(page, '#heLoginContinue').click();
}

async function expectSession(page: Page, kind: 'full' | 'without a password'): Promise<void> {
  await expect(page).toHaveURL(signedInUrl);
  await expect(profile(page)).toHaveCount(1);
  // localStorage holds strings, hence 'true' or 'false'. A missing entry gives null and fails for
  // both kinds. The value is read once, so the address must have been reached before.
  expect(await page.evaluate(() => localStorage.getItem('secureLogin'))).toBe(String(kind === 'full'));
}

test('opens a full session after a user without a password has set one', async ({ page, sandbox }) => {
  // Triples the time limit, because the test goes through the password request twice.
  test.slow();
  await signInByLine(page, sandbox, 'julia');
  await askForPassword(page);
  await expect(page).toHaveURL('/registro');
  // Leave the registration form: the session that was opened without a password must stay open.
  await page.goto('/ingresar');
  await expectSession(page, 'without a password');

  await askForPassword(page);
  await page.locator('#firstNameSignUp').fill('Julia');
  await page.locator('#lastNameSignUp').fill('Vega');
  await page.locator('#passwordSignUp').fill(password);
  await page.locator('#submitBtnSignUp').click();
  const line = sandbox.state.customer('julia')?.lines[0].account.displayId;
  await expect(page.locator('#codeDestination')).toHaveText(`SMS enviado a 57 ${line}`);
  await page.locator('#otpInput').fill('123456');
  await page.locator('#onVerifyBtn').click();
  await skipDocument(page);
  await expectSession(page, 'full');
  // A full session survives the opening of a sign-in page and leads back into the app, whereas one
  // without a password is ended by it.
  await page.goto('/ingresar/correo');
  await expectSession(page, 'full');
  expect(sandbox.state.customer('julia')?.password).toBe(password);
});

test('opens a full session only after the right password and code', async ({ page, sandbox }) => {
  test.slow();
  await signInByLine(page, sandbox, 'elena');
  // Open an account and go back: the list of accounts must be shown without that account's tabs.
  await page.getByRole('button', { name: 'Pospago' }).click();
  await expect(page).toHaveURL('/movil/facturacion');
  await page.goBack();
  await expect(page).toHaveURL('/mis-servicios');
  await expect(inView(page, 'kelda-tabheader')).toHaveCount(0);
  await askForPassword(page);
  await expect(page).toHaveURL('/pago-he-login');

  // Differs from the right password only in its last character.
  await enterPassword(page, 'Kelda123?');
  await expect(page.getByText('Contraseña inválida')).toBeVisible();
  await enterPassword(page, 'Kelda123!');
  // The password is right this time, so the code alone is what keeps the session from becoming
  // full.
  await page.locator('#codeInput').fill('000000');
  await page.locator('#verifyCodeSubmit').click();
  await expect(page.getByText('No pudimos verificar el código')).toBeVisible();
  await page.getByRole('button', { name: 'Cerrar' }).click();
  await expect(page.locator('#codeInput')).toHaveCount(0);
  await expect(page).toHaveURL('/pago-he-login');
  // After the refused code the user is back on the password page. Cancelling there must leave the
  // earlier session as it was.
  await inView(page, '#heLoginCancel').click();
  await expectSession(page, 'without a password');

  await askForPassword(page);
  await enterPassword(page, 'Kelda123!');
  await page.locator('#codeInput').fill('123456');
  await page.locator('#verifyCodeSubmit').click();
  await expect(page).toHaveURL('/mis-servicios');
  await expectSession(page, 'full');
});

test('explains on the page for the password that the session has expired, and signs in there', async ({
  page,
  sandbox,
}) => {
  await signInByLine(page, sandbox, 'elena');
  await askForPassword(page);
  await expect(inView(page, '#heLoginUserName')).not.toBeEditable();
  // End the session only when the page is already open, so that the app learns of it from the
  // attempt with the right password.
  sandbox.expireTokens({ sessions: true });
  await enterPassword(page, 'Kelda123!');
  await expect(page.getByText('Tu Sesión ha expirado')).toBeVisible();
  // The user must not have to type the password again because of the expiry.
  await expect(inView(page, '#heLoginPassword')).toHaveValue('Kelda123!');

  // From here on the page does an ordinary sign-in: a wrong password gets another message than in
  // a live session, and the right one opens a full session without asking for a code.
  await enterPassword(page, 'Kelda123?');
  await expect(page.getByText('Tu ingreso no ha sido posible')).toBeVisible();
  await enterPassword(page, 'Kelda123!');
  await expect(page).toHaveURL('/mis-servicios');
  await expectSession(page, 'full');
});

test(
  'doesn’t blame the password if the session can’t be renewed for the moment',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    await signInByLine(page, sandbox, 'elena');
    await askForPassword(page);
    // Unlike the test above, the session itself lives on. The expired tokens force a renewal,
    // which fails with a 500, and this says nothing about the password.
    sandbox.expireTokens();
    sandbox.faults.add({ path: '/auth/refresh-token', status: 500 });
    await enterPassword(page, 'Kelda123!');
    const notice = page.getByRole('alertdialog');
    await expect(notice).toContainText('Sigues en tu cuenta.', { timeout: 20_000 });
    await expect(inView(page, 'kelda-alert')).toContainText('Hubo un error');
    await expect(page.getByText('Contraseña inválida')).toHaveCount(0);
    // The fault has no limit, so it would break the next attempt too.
    sandbox.faults.clear();
    await notice.getByRole('button', { name: 'ENTENDIDO' }).click();
    await enterPassword(page, 'Kelda123!');
    // The request for a code shows that the same password is now accepted.
    await expect(page.locator('#codeInput')).toBeVisible();
  },
);

test('asks for the password when the session expires, and signs out if the user goes back', async ({
  page,
  sandbox,
}) => {
  await signInByLine(page, sandbox, 'elena');
  sandbox.expireTokens({ sessions: true });
  // The app notices the expiry when it loads again.
  await page.reload();
  await expect(page.getByText('Tu Sesión ha expirado')).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL('/ingresar/correo');
  await expect(page.locator('#user-text-field')).toBeVisible();
  // Going back instead of entering the password must also remove the stored token, not just show
  // the sign-in form.
  expect(await page.evaluate(() => localStorage.getItem('IdToken'))).toBeNull();
});

test(
  'opening a sign-in page ends a session without a password, and the page stays open',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    for (const [address, field] of [
      ['/ingresar/telefono', '#phoneNumber'],
      ['/ingresar/correo', '#user-text-field'],
    ]) {
      // Each pass needs a new session, because the one before has ended the last.
      await signInByLine(page, sandbox, 'julia');
      await askForPassword(page);
      await expect(page).toHaveURL('/registro');
      await page.goto(address);
      await expect(page.locator(field)).toBeVisible();
      // Poll, because the token may still be there when the field appears. The address is checked
      // after that, so a redirect caused by the end of the session would be noticed.
      await expect.poll(() => page.evaluate(() => localStorage.getItem('IdToken'))).toBeNull();
      await expect(page).toHaveURL(address);
    }
  },
);

test(
  'sets the password of the existing customer, even if another browser tab is opened meanwhile',
  { tag: '@phone' },
  async ({ page, context, sandbox }) => {
    await signInByLine(page, sandbox, 'julia');
    await askForPassword(page);
    await page.locator('#firstNameSignUp').fill('Julia');
    await page.locator('#lastNameSignUp').fill('Vega');
    await page.locator('#passwordSignUp').fill(password);
    // The tab is opened after the form is filled in and before it is sent, so the app starts a
    // second time on the same stored session. That must not detach the form from Julia.
    const other = await context.newPage();
    await other.goto('/mis-servicios');
    await expectSession(other, 'without a password');

    await page.locator('#submitBtnSignUp').click();
    await page.locator('#otpInput').fill('123456');
    await page.locator('#onVerifyBtn').click();
    await skipDocument(page);
    await expectSession(page, 'full');
    // The password must end up with the existing customer, not with a newly registered one.
    expect(sandbox.state.customer('julia')?.password).toBe(password);
  },
);

test(
  'a sign-in replaces a session without a password that another browser tab has opened',
  { tag: '@phone' },
  async ({ page, context, sandbox }) => {
    // Fill in Bruno's form first, so that it is sent when the storage already holds Elena's
    // session.
    await page.goto('/ingresar/correo-contraseña');
    await inView(page, '#user-text-field').fill('bruno@kelda.test');
    await inView(page, '#password-input-field').fill('Kelda123!');
    const other = await context.newPage();
    await signInByLine(other, sandbox, 'elena');
    await askForPassword(other);
    await expect(other).toHaveURL('/pago-he-login');

    // Delay the answer with Bruno's details. Until it arrives, the menu shows what the browser has stored. That must no
    // longer be Elena's details.
    sandbox.faults.add({ path: '/users/me', delay: 4000 });
    await inView(page, '#enterOk').click();
    await expectSession(page, 'full');
    await profile(page).click();
    const menu = page.locator('ion-menu');
    await expect(menu.getByText('Modificar perfil')).toBeVisible();
    // Read the text once, within the four seconds of delay. A check with retries would wait until
    // Bruno's details arrive and so miss Elena's name.
    expect(await menu.innerText()).not.toContain('Elena');
    // This one does retry, until the delayed answer has come.
    await expect(menu).toContainText('Bruno');
  },
);

test(
  'replaces a forgotten password, even if another browser tab has opened a session without one',
  { tag: '@phone' },
  async ({ page, context, sandbox }) => {
    await page.goto('/ingresar/correo-contraseña');
    const { displayId = '' } = sandbox.state.customer('bruno')?.lines[0].account ?? {};
    // The account is given by the number of its line instead of the e-mail address.
    await inView(page, '#user-text-field').fill(displayId);
    await inView(page, '#forgotPasswordLbl').click();
    await inView(page, '#codeInput').fill('123456');
    await inView(page, '#passwordInput').fill(password);
    const other = await context.newPage();
    await signInByLine(other, sandbox, 'elena');
    await askForPassword(other);
    await expect(other).toHaveURL('/pago-he-login');

    // By now the stored session is Elena's, yet the new password must still be saved for Bruno.
    await inView(page, '#requestCodeBtn').click();
    await expect(page.getByText('Tu contraseña se ha actualizado correctamente').locator('visible=true')).toHaveCount(
      1,
    );
  },
);
