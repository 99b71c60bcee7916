/*
 * Walks through the app's pages in a browser and checks each one with axe-core, then tests where
 * the keyboard focus goes. The table of visits supplies the pages. Every group becomes one test
 * whose visits share a browser page, so the order of entries matters: a visit starts from what the
 * previous one left open, and faults or state set in the sandbox can carry over. Each visit
 * returns a locator, the test waits until it is visible, and only then does it collect the serious
 * faults. The focus tests stand apart from the table and open their own pages.
 */
import { readFile } from 'node:fs/promises';
import type { Locator, Page } from '@playwright/test';
import type * as Axe from 'axe-core';
import type { Sandbox } from '../sandbox/server';
import { expect, signIn, startAs, test } from './app';
import { submitWithEnter } from './purchases';

/**
 * The locator that a visit returns may match several elements or hidden ones, because the loop
 * that runs the visits narrows it to the first visible match.
 */
type Visit = Record<string, (page: Page, sandbox: Sandbox) => Promise<Locator>>;

/**
 * The filter for visible tab bars matters once more than one is in the document, since a click on
 * a locator with several matches throws.
 */
const tab = async (page: Page, name: string) => page.locator('kelda-tab-bar:visible').getByText(name).click();

/**
 * Pages whose accessibility is checked, in groups. Each function opens its page from the previous page of the group,
 * and returns an element that is visible once the page is open.
 */
const visits: Record<string, Visit> = {
  'before signing in': {
    'ways to sign in': async (page) => {
      await page.goto('/ingresar');
      return page.locator('#goToLogin');
    },
    'an invalid user name': async (page) => {
      await page.locator('#goToLogin').click();
      await page.locator('#user-text-field').fill('ana');
      // Nothing is submitted here. Leaving the field must be enough to show the message, as 'ana'
      // is not an e-mail address.
      await page.locator('#user-text-field').blur();
      return page.getByText('El correo electrónico es invalido');
    },
    'a wrong password': async (page) => {
      // The field still holds 'ana' from the previous visit. This call replaces the text instead
      // of adding to it.
      await page.locator('#user-text-field').fill('ana@kelda.test');
      await page.locator('#enterEmailPassButton').click();
      await page.locator('#password-input-field').fill('Kelda123?');
      await page.locator('#enterOk').click();
      return page.getByText('Tu ingreso no ha sido posible');
    },
    maintenance: async (page, sandbox) => {
      // The state changes before the reload, so that the requests of the new page load already
      // meet it.
      sandbox.state.maintenance = 'Volvemos pronto';
      await page.reload();
      return page.getByText('Volvemos pronto');
    },
    'no connection': async (page, sandbox) => {
      // End the maintenance of the previous visit first, so that the lost configuration request is
      // the only disturbance left.
      sandbox.state.maintenance = undefined;
      sandbox.faults.add({ path: '/api/app/configuration', drop: true });
      await page.reload();
      return page.getByText('No tienes conexión');
    },
  },
  'during a sign-up or a password recovery': {
    'the sign-up form': async (page) => {
      await page.goto('/registro');
      await page.locator('#firstNameSignUp').fill('Lucía');
      await page.locator('#lastNameSignUp').fill('Mora');
      await page.locator('#realEmailSignUp').fill('61234567');
      await page.locator('#passwordSignUp').fill('Nueva123!');
      return page.locator('#submitBtnSignUp');
    },
    'the dialog for the code': async (page) => {
      await page.locator('#submitBtnSignUp').click();
      return page.locator('#codeInput');
    },
    'the page for the code': async (page) => {
      // Closing the dialog doesn't end the sign-up. The page behind it has a code field of its
      // own, #otpInput instead of #codeInput.
      await page.getByRole('button', { name: 'Cerrar' }).click();
      return page.locator('#otpInput');
    },
    'the request to confirm an e-mail address': async (page) => {
      // Load the form again, because the visits before this one have submitted it and moved on to
      // the code.
      await page.goto('/registro');
      await page.locator('#firstNameSignUp').fill('Lucía');
      await page.locator('#lastNameSignUp').fill('Mora');
      await page.locator('#realEmailSignUp').fill('lucia@kelda.test');
      await page.locator('#passwordSignUp').fill('Nueva123!');
      await page.locator('#submitBtnSignUp').click();
      return page.locator('#emailToVerify');
    },
    'sign-in by phone': async (page) => {
      await page.goto('/ingresar/telefono');
      return page.locator('#phoneNumber');
    },
    'a new password by mail': async (page) => {
      await page.goto('/ingresar/correo-contraseña');
      await page.locator('#user-text-field').fill('ana@kelda.test');
      await page.locator('#forgotPasswordLbl').click();
      return page.locator('#passwordEmailSentAddess');
    },
    'a new password by phone': async (page, sandbox) => {
      await page.goto('/ingresar/correo-contraseña');
      // A phone number in place of an address makes the same button lead to another confirmation,
      // #passwordEmailSentText. The number comes from the sandbox, so it follows the customer data
      // there. The fallback only gives fill the string that its type demands.
      await page.locator('#user-text-field').fill(sandbox.state.customer('ana')?.lines[0].account.displayId ?? '');
      await page.locator('#forgotPasswordLbl').click();
      return page.locator('#passwordEmailSentText');
    },
    'a link by mail': async (page) => {
      await page.goto('/ingresar/correo');
      await page.locator('#user-text-field').fill('ana@kelda.test');
      await page.locator('#enterWithMagicLinkButton').click();
      return page.locator('#user-captcha-field');
    },
  },
  'in a session without a password': {
    'the page for the password': async (page, sandbox) => {
      await page.goto('/ingresar/telefono');
      // Signing in with a code sent to the phone gives a session for which no password was
      // entered. The remaining visits of this group depend on that.
      await page.locator('#phoneNumber').fill(`${sandbox.state.customer('elena')?.lines[0].account.displayId}`);
      await page.locator('#doOTPLoginBtn').click();
      await page.locator('#otpInput').fill('123456');
      await page.locator('#onVerifyBtn').click();
      // Wait for the end of the sign-in before opening the profile menu, which the next step
      // needs.
      await expect(page).toHaveURL('/mis-servicios');
      // Several buttons may have this name. Keeping the visible ones and taking the last avoids
      // the error that Playwright throws when a click matches more than one element.
      await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
      await page.locator('#gotTologin').click();
      await page.getByRole('button', { name: 'SÍ' }).click();
      return page.locator('#heLoginPassword');
    },
    'a wrong password': async (page) => {
      // Only the last character differs from the password that the next visit enters, 'Kelda123!',
      // so this attempt fails on the value and not on a missing character.
      await page.locator('#heLoginPassword').fill('Kelda123?');
      await page.locator('#heLoginContinue').click();
      return page.getByText('Contraseña inválida');
    },
    'the dialog for the code after the password': async (page) => {
      await page.locator('#heLoginPassword').fill('Kelda123!');
      await page.locator('#heLoginContinue').click();
      return page.locator('#codeInput');
    },
  },
  'after signing in': {
    'a customer without accounts': async (page) => {
      await startAs(page, 'hugo@kelda.test');
      return page.getByText('Adquiere un nuevo servicio');
    },
    'the search for accounts by identity document': async (page) => {
      await page.getByRole('button', { name: 'Todos' }).click();
      return page.locator('#wcDocument');
    },
    'the profile menu': async (page) => {
      // Pages differ in the id of their back button. The selector accepts both ids, and the filter
      // keeps the button that is on display.
      await page.locator('#onBackPress, #backClickedBtn').locator('visible=true').click();
      await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
      return page.getByText('CERRAR SESIÓN');
    },
    'the list of accounts': async (page) => {
      await page.getByText('CERRAR SESIÓN').click();
      // The sign-out must be complete before another customer signs in on the same page, or the
      // two could overlap.
      await expect(page).toHaveURL('/ingresar');
      await startAs(page, 'elena@kelda.test');
      // The ids count from 0, so this is the sixth entry. Its presence shows that the list of
      // elena's accounts has been filled that far.
      return page.locator('#openAccounts5');
    },
    'the form that links a home account': async (page) => {
      await page.locator('#addServices').click();
      await page.locator('#onFijoClickBtn').click();
      return page.locator('#documentNumberAddService');
    },
    'the options to identify a home account': async (page) => {
      await page.locator('#accountTypeDropdown button').click();
      return page.getByText('Con mi número de contrato');
    },
    'the tab Consumos with a card that failed to load': async (page, sandbox) => {
      // Leave the form for a home account and go back to the list, where the next account is
      // opened.
      await page.getByRole('button', { name: 'CANCELAR' }).click();
      await page.locator('#onBackPressBtn, #backClickedBtn').locator('visible=true').click();
      // Add the fault just before the account opens. It applies to a single request, so the card
      // fails now and the retry in the next visit can succeed.
      sandbox.faults.add({ path: '/balance/voice', status: 500, times: 1 });
      await page.locator('#openAccounts2').click();
      await tab(page, 'Consumos');
      return page.getByRole('button', { name: 'INTENTAR DE NUEVO' });
    },
    'the list of calls': async (page) => {
      // Filter by the heading text, because the same element can also show messages and several
      // may be visible.
      const calls = page.locator('kelda-calls-messages:visible').filter({ hasText: 'Llamadas' });
      await calls.getByRole('button', { name: 'INTENTAR DE NUEVO' }).click();
      await calls.getByText('Ver detalles').click();
      return page.getByText('Salientes');
    },
    'the plan': async (page) => {
      await page.goBack();
      await tab(page, 'Servicios');
      return page.getByText('Cargo mensual');
    },
    'the drawer of accounts': async (page) => {
      await page.locator('#openAccountsNoHeaderTitle:visible').click();
      return page.getByText('Agregar cuenta móvil');
    },
    'the accounts that can be removed': async (page) => {
      await page.locator('#editAccounts').click();
      return page.locator('#deleteAccount');
    },
    'the services of a home account': async (page) => {
      // Search inside the drawer that the previous visits opened, since the name of an account can
      // also appear on the page behind it.
      await page.locator('ion-modal').getByText('Hogar Triple').click();
      await tab(page, 'Servicios');
      return page.getByText('Productos contratados');
    },
    'the invoices and their files': async (page) => {
      await tab(page, 'Facturación');
      await page.locator('#onRecordClick0:visible').click();
      return page.getByText('Más archivos');
    },
    'all invoices': async (page) => {
      await page.getByText('Más archivos').click();
      // The list on the tab uses the same id for its first record, so the search is limited to the
      // page with the whole history.
      await page.locator('kelda-invoice-history #onRecordClick0').click();
      return page.getByText('Guardar XML');
    },
    'the tab Más': async (page) => {
      await page.goBack();
      await tab(page, 'Más');
      return page.getByText('Ver mis servicios');
    },
    'the form for a stored card': async (page) => {
      await page.locator('#addCard:visible').click();
      return page.locator('#cardNumber');
    },
    'an expired session': async (page, sandbox) => {
      // This visit has to stay the last of its group, because the earlier ones need the session
      // that it ends.
      sandbox.expireTokens({ sessions: true });
      await page.reload();
      return page.getByRole('alertdialog');
    },
  },
  'in the profile': {
    'the personal data': async (page) => {
      await startAs(page, 'nora@kelda.test');
      await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
      await page.locator('#onModifyProfile').click();
      return page.locator('#onPhone');
    },
    'the form for the name': async (page) => {
      await page.locator('#onChangeName').click();
      return page.locator('#firstName');
    },
    'the form for a new phone number or e-mail address': async (page) => {
      // Return from the form for the name to the personal data, where the button for the other
      // form is.
      await page.goBack();
      await page.locator('#onOtherPhoneEmail').click();
      return page.locator('#phoneOrEmail');
    },
    'the code for a new e-mail address': async (page) => {
      await page.locator('#phoneOrEmail').fill('nora.casa@kelda.test');
      await page.locator('#onSubmitEditPhoneEmailForm').click();
      return page.locator('#otp');
    },
    'the list of phone numbers and e-mail addresses': async (page) => {
      await page.locator('#otp').fill('123456');
      await page.locator('#verifyOtp').click();
      return page.locator('#confirmationPopUpEmail0');
    },
    'the consequences of deleting the profile': async (page) => {
      await page.locator('#onBackPress, #backClickedBtn').locator('visible=true').last().click();
      await page.locator('#deleteAccount').click();
      return page.locator('#onDeleteAccount');
    },
    'the confirmation that the profile is to be deleted': async (page) => {
      // The visit stops at the field for the confirmation and leaves it empty.
      await page.locator('#onDeleteAccount').click();
      return page.locator('#confirmationKey');
    },
  },
  'during the verification of a document': {
    'the ways to verify a document': async (page) => {
      await startAs(page, 'oscar@kelda.test');
      await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
      await page.locator('#onModifyProfile').click();
      await page.getByText('PASAPORTE').click();
      await page.getByText('VERIFICAR').click();
      return page.getByText('Con preguntas');
    },
    'the questions': async (page) => {
      await page.getByText('Con preguntas').click();
      return page.getByLabel('última factura');
    },
    'the instructions for a scan': async (page) => {
      await page.goBack();
      await page.getByText('Con una foto').click();
      return page.getByText('Comenzar');
    },
  },
  'in the settings for security and privacy': {
    'the security settings': async (page) => {
      await startAs(page, 'bruno@kelda.test');
      // Wait for the bill: only then has the app stored which account is open, and the security page needs this.
      await expect(page.getByText('Tu factura')).toBeVisible();
      await page.goto('/seguridad');
      return page.locator('#onGlobalLogout');
    },
    'a weak password': async (page) => {
      await page.locator('#onChangePassword').click();
      // The message must appear while the user is still typing: the text is filled in, but no
      // button is pressed.
      await page.locator('#newPassword').fill('corta');
      return page.getByText('Contraseña incorrecta');
    },
    'other sessions': async (page) => {
      await page.goto('/seguridad/sesiones');
      await page.locator('#globalLogoutButtonClick').click();
      return page.getByText('Hemos cerrado todas tus sesiones');
    },
    'the consent to network measurements': async (page) => {
      await page.goto('/privacidad');
      return page.locator('#authToggleID');
    },
    notifications: async (page) => {
      await page.goto('/notificaciones');
      return page.getByText('Tus mensajes');
    },
    'premium services': async (page) => {
      await page.goto('/movil/servicios/premium');
      return page.getByText('Elige un servicio');
    },
  },
};

// Object.entries keeps the order in which string keys were written, so groups and visits run from
// top to bottom.
for (const [when, visit] of Object.entries(visits)) {
  test(`no page has a serious accessibility fault ${when}`, async ({ page, sandbox }) => {
    // Triples the time limit, because one test opens many pages and analyses each of them.
    test.slow();
    for (const [name, open] of Object.entries(visit)) {
      await test.step(name, async () => {
        // A visit that fails to open its page ends the test here, since the visits after it would
        // start from the wrong page.
        await expect((await open(page, sandbox)).locator('visible=true').first()).toBeVisible();
        // A soft expectation marks the test as failed but lets it go on, so one run reports the
        // faults of all pages in the group. The name of the visit tells which page a fault belongs
        // to.
        expect.soft(await seriousFaults(page), name).toEqual([]);
      });
    }
  });
}

test('keeps the focus in the profile menu, and returns it to the menu’s button on Escape', async ({ page }) => {
  await startAs(page, 'hugo@kelda.test');
  const profile = page.getByRole('button', { name: 'Mi perfil' }).last();
  await profile.press('Enter');
  const menu = page.getByRole('navigation', { name: 'Menú de perfil' });
  // The menu itself takes the focus, not its first button, so it has to be focusable.
  await expect(menu).toBeFocused();
  const buttons = menu.getByRole('button');
  // Tab on the last button must wrap round to the first. Without this the focus would leave the
  // open menu for the page behind it.
  await buttons.last().press('Tab');
  await expect(buttons.first()).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(profile).toBeFocused();
});

test('moves the focus to each heading during a payment, and back to the pressed button', async ({ page }) => {
  // A locator is evaluated anew at each use, so this one follows the focus from page to page.
  const focus = page.locator(':focus').first();
  const press = async (name: string | RegExp) => {
    // Pressing Enter focuses the button first and then activates it as a keyboard user would. The
    // page can thus return the focus to it later.
    await page.getByRole('button', { name }).locator('visible=true').press('Enter');
  };
  await signIn(page, 'bruno@kelda.test');
  await expect(focus).toHaveText('Facturación');
  await press('Pagar');
  await expect(focus).toHaveText('Métodos de pago');
  await page.goBack();
  await expect(focus).toHaveText('PAGAR');
  // This key goes to whatever has the focus, so the payment opens again only if the focus really
  // is on the button.
  await page.keyboard.press('Enter');
  await expect(focus).toHaveText('Métodos de pago');
  // The pattern matches only names that begin with this word, whereas a string would match it
  // anywhere in the name.
  await press(/^Tarjeta/);
  await expect(focus).toHaveText('Pago con tarjeta');
  // Tab moves from the heading to the next control and Space activates it, which has to happen
  // before the payment can continue.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  await press('CONTINUAR');
  await expect(focus).toHaveText('Verificación');
  await press('PAGAR');
  await expect(focus).toContainText('éxito');
  await press('VOLVER AL INICIO');
  await expect(focus).toHaveText('Facturación');
});

test('focuses the field for the code, and the next page’s heading after a sign-up', async ({ page }) => {
  await page.goto('/registro');
  // The keys are the ids of the fields, which lets the loop build each selector from them.
  const texts = { firstNameSignUp: 'Lucía', lastNameSignUp: 'Mora', realEmailSignUp: '61234567' };
  for (const [id, text] of Object.entries(texts)) await page.locator(`#${id}`).fill(text);
  await page.locator('#passwordSignUp').fill('Nueva123!');
  await page.locator('#submitBtnSignUp').press('Enter');
  await expect(page.locator('#codeInput')).toBeVisible();
  // Wait until the loading overlay is gone, because it can hold the focus while it is open.
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await expect(page.locator('#codeInput')).toBeFocused();
  // Typing goes to the focused element without naming a field, so the code arrives only if the
  // focus is right.
  await page.keyboard.type('123456');
  await submitWithEnter(page.locator('#codeInput'));
  await page.locator('#wcSkip').press('Enter');
  await expect(page.locator(':focus')).toHaveText('Consumos');
});

/**
 * Returns one string for each faulty element, a rule id followed by a selector, so that a failed
 * comparison with the empty list shows what to correct. Two elements that break the same rule give
 * two strings.
 */
async function seriousFaults(page: Page): Promise<string[]> {
  // The contrast of colours can't be measured while pages fade in and out.
  await page.waitForFunction(() =>
    document.getAnimations().every(({ playState, effect }) => {
      // Animations that repeat for ever, such as spinners, have an infinite end time. Waiting for
      // them to stop would run into the time limit, so they count as settled.
      return playState !== 'running' || effect?.getComputedTiming().endTime === Infinity;
    }),
  );
  // Inject the library at every call, because loading a new document discards its global variable.
  // The path is relative, so the tests must be started from the directory that contains
  // node_modules.
  await page.evaluate(await readFile('node_modules/axe-core/axe.min.js', 'utf8'));
  // This function runs in the browser and can't use variables of the test. The type import is no
  // obstacle, as types don't exist at run time.
  return page.evaluate(async () => {
    const { axe } = window as unknown as { axe: typeof Axe };
    // Only violations are needed, and this option spares axe-core the full details of the other
    // results.
    const { violations } = await axe.run(document, { resultTypes: ['violations'] });
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .flatMap(({ id, nodes }) => nodes.map(({ target }) => `${id}: ${target.join(' ')}`));
  });
}
