/*
 * Checks the sign-in form: failures and the attempt after them, missing configuration, entry by
 * keyboard, and digits of another script. Faults in the sandbox replace single answers of the back
 * end, and the tests then look at what the customer sees and can still do. Another test compares
 * the browser's storage after `startAs` with that after a real sign-in, since tests in other files
 * rely on this shortcut. The last two follow typed text into the field, and one of them also into
 * the request.
 */
import type { Page } from '@playwright/test';
import type { Fault } from '../sandbox/http/faults';
import { expect, signedInUrl, signIn, startAs, test } from './app';

/**
 * The wrong password differs from the right one in its last character only, and needs no fault.
 * The other entries send the right password, and let the request fail. The path is left out of the
 * type because the loop adds the same one for each fault.
 */
const failures: Record<string, { password: string; fault?: Omit<Fault, 'path'> }> = {
  'a wrong password': { password: 'Kelda123?' },
  'a broken back end': { password: 'Kelda123!', fault: { status: 500 } },
  'a lost connection': { password: 'Kelda123!', fault: { drop: true } },
  'a gateway timeout': { password: 'Kelda123!', fault: { status: 504, delay: 2000 } },
};
for (const [name, { password, fault }] of Object.entries(failures)) {
  test(`shows one message after ${name}, and keeps the typed data`, async ({ page, sandbox }) => {
    if (fault) sandbox.faults.add({ path: '/auth/login', ...fault });
    await signIn(page, 'ana@kelda.test', password);
    // Counts the messages instead of looking for one, so that an error reported twice fails the
    // test.
    await expect(page.getByText('Tu ingreso no ha sido posible. Por favor intenta de nuevo')).toHaveCount(1);
    await expect(page.locator('ion-loading')).toHaveCount(0);
    await expect(page.locator('#user-text-field:visible')).toHaveValue('ana@kelda.test');
    await expect(page.locator('#password-input-field')).toHaveValue(password);

    sandbox.faults.clear();
    // The user name isn't typed again: the second attempt relies on the one that the form has
    // kept.
    await page.locator('#password-input-field').fill('Kelda123!');
    await page.locator('#enterOk').click();
    await expect(page).toHaveURL(signedInUrl);
  });
}

test('shows one logo on each sign-in page', async ({ page }) => {
  for (const address of ['/ingresar', '/ingresar/correo', '/ingresar/correo-contraseña']) {
    await page.goto(address);
    await expect(page.getByText('Regístrate')).toBeVisible();
    await expect(page.locator('img[src*="logo"]:visible')).toHaveCount(1);
  }
});

test('offers to try again if the sign-in methods fail to load', async ({ page, sandbox }) => {
  sandbox.faults.add({ path: '/api/login/configuration', status: 500 });
  await page.goto('/ingresar');
  const again = page.getByRole('button', { name: 'INTENTAR DE NUEVO' });
  await expect(page.getByRole('alert')).toContainText('No pudimos iniciar sesión en este momento');
  // Clear the fault before the click, because the button loads the configuration again.
  sandbox.faults.clear();
  await again.click();
  await expect(page.locator('#goToLogin')).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test(
  'allows a sign-in even if the template describes no fields and buttons',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    // The request succeeds here, but its content is empty. Unlike in the test above, the form must
    // appear without an offer to try again.
    sandbox.faults.add({ path: '/api/login/configuration', body: { config: null } });
    await signIn(page, 'ana@kelda.test');
    await expect(page).toHaveURL(signedInUrl);
  },
);

for (const remembered of [false, true]) {
  test(
    `\`startAs\` stores the same values as a sign-in, remembered: ${remembered}`,
    { tag: '@phone' },
    async ({ page, browser, baseURL }) => {
      /**
       * Lists what the browser tab has stored. Tokens, times and visited pages differ in each session, so only their
       * keys are compared.
       */
      const left = (tab: Page) =>
        tab.evaluate(() =>
          Object.entries(localStorage)
            .map(([key, value]) => (/token|time|history|device/i.test(key) ? key : `${key}: ${value}`))
            .sort(),
        );
      // The two sign-ins need separate contexts. In a shared one, both pages would read the same
      // storage, and the comparison would prove nothing.
      const other = await (await browser.newContext({ baseURL })).newPage();
      await signIn(page, 'ana@kelda.test', undefined, { remembered });
      await expect(page).toHaveURL(signedInUrl);
      await startAs(other, 'ana@kelda.test', { remembered });
      // Some values may be written only after the address has changed. `toPass` repeats the whole
      // function, so both tabs are read afresh at each attempt.
      await expect(async () => expect(await left(other)).toEqual(await left(page))).toPass();
    },
  );
}

test.describe('in Paraguay', () => {
  test.use({ country: 'PY' });

  test('signs in by keyboard alone, and sends a phone number without its leading zero', async ({ page, sandbox }) => {
    // Takes the country code off: 595981000000 would become 981000000. The test types this number
    // with a leading zero, and expects it in the request without.
    const phone = sandbox.state.customers[0]?.phone?.replace(/^595/, '') ?? '';
    await page.goto('/ingresar');
    await page.locator('#goToLogin').press('Enter');
    // The keyboard writes to whatever has the focus. Each focus is therefore checked before the
    // next key, which also proves that the customer needs no mouse to get there.
    await expect(page.getByRole('alertdialog')).toBeFocused();
    await page.getByRole('button', { name: 'Aceptar' }).press('Enter');
    await expect(page.locator('#user-text-field')).toBeFocused();
    await page.keyboard.type(`0${phone}`);
    await page.keyboard.press('Enter');
    await expect(page.locator('#password-input-field')).toBeFocused();
    await page.keyboard.type('Kelda123!');
    await page.keyboard.press('Enter');
    await expect(page).toHaveURL(signedInUrl);
    const [request] = sandbox.requests.to('/auth/login');
    // Compares just these two fields, so the request may contain more.
    expect(JSON.parse(request?.body ?? '')).toMatchObject({ username: phone, country: 'py' });

    sandbox.expireTokens({ sessions: true });
    await page.reload();
    await page.getByRole('button', { name: 'CERRAR' }).click();
    // The form offers the number as the customer typed it, with its zero, and not in the form that
    // was sent.
    await expect(page.locator('#user-text-field')).toHaveValue(`0${phone}`);
  });
});

test(
  'takes the digits of an Arabic keyboard, and keeps the cursor in its place',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    const number = sandbox.state.customer('ana')?.lines[0].account.displayId ?? '';
    // The Arabic-Indic digits follow one another from U+0660, the zero. A 7 becomes U+0667, for
    // example.
    const arabic = (digits: string) => digits.replace(/\d/g, (digit) => String.fromCharCode(0x0660 + Number(digit)));
    await page.goto('/ingresar/correo-contraseña');
    const field = page.locator('#user-text-field');
    await field.click();
    // Type the second digit last.
    await page.keyboard.type(arabic(number[0] + number.slice(2)));
    await page.keyboard.press('Home');
    await page.keyboard.press('ArrowRight');
    await page.keyboard.type(arabic(number[1]));
    // The field must show the digits 0 to 9 and not the typed ones, in the order of the account's
    // number.
    await expect(field).toHaveValue(number);
    await page.locator('#password-input-field').fill('Kelda123!');
    await page.locator('#enterOk').click();
    await expect(page).toHaveURL(signedInUrl);
  },
);
