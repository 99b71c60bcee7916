import { readFile } from 'node:fs/promises';
import type { Locator, Page } from '@playwright/test';
import type * as Axe from 'axe-core';
import type { Sandbox } from '../sandbox/server';
import { expect, signIn, startAs, test } from './app';
import { sendFrom } from './purchases';

type Visit = Record<string, (page: Page, sandbox: Sandbox) => Promise<Locator>>;

const tab = async (page: Page, name: string) => page.locator('kelda-tab-bar:visible').getByText(name).click();

/** Each step begins where the one before it ended, and gives what shows that its page is there. */
const visits: Record<string, Visit> = {
  'before signing in': {
    'ways to sign in': async (page) => {
      await page.goto('/ingresar');
      return page.locator('#goToLogin');
    },
    'a user name that is none': async (page) => {
      await page.locator('#goToLogin').click();
      await page.locator('#user-text-field').fill('ana');
      await page.locator('#user-text-field').blur();
      return page.getByText('El correo electrónico es invalido');
    },
    'a wrong password': async (page) => {
      await page.locator('#user-text-field').fill('ana@kelda.test');
      await page.locator('#enterEmailPassButton').click();
      await page.locator('#password-input-field').fill('Kelda123?');
      await page.locator('#enterOk').click();
      return page.getByText('Tu ingreso no ha sido posible');
    },
    maintenance: async (page, sandbox) => {
      sandbox.state.maintenance = 'Volvemos pronto';
      await page.reload();
      return page.getByText('Volvemos pronto');
    },
    'no connection': async (page, sandbox) => {
      sandbox.state.maintenance = undefined;
      sandbox.faults.add({ path: '/api/app/configuration', drop: true });
      await page.reload();
      return page.getByText('No tienes conexión');
    },
  },
  'where people sign up, or have lost their password': {
    'a new customer': async (page) => {
      await page.goto('/registro');
      await page.locator('#firstNameSignUp').fill('Lucía');
      await page.locator('#lastNameSignUp').fill('Mora');
      await page.locator('#realEmailSignUp').fill('61234567');
      await page.locator('#passwordSignUp').fill('Nueva123!');
      return page.locator('#submitBtnSignUp');
    },
    'the question for the code': async (page) => {
      await page.locator('#submitBtnSignUp').click();
      return page.locator('#codeInput');
    },
    'the page for the code': async (page) => {
      await page.getByRole('button', { name: 'Cerrar' }).click();
      return page.locator('#otpInput');
    },
    'a mail to confirm': async (page) => {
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
  'signed in by the line alone': {
    'the password that is asked for': async (page, sandbox) => {
      await page.goto('/ingresar/telefono');
      await page.locator('#phoneNumber').fill(`${sandbox.state.customer('elena')?.lines[0].account.displayId}`);
      await page.locator('#doOTPLoginBtn').click();
      await page.locator('#otpInput').fill('123456');
      await page.locator('#onVerifyBtn').click();
      await expect(page).toHaveURL('/mis-servicios');
      await page.getByRole('button', { name: 'Mi perfil' }).click();
      await page.locator('#gotTologin').click();
      await page.getByRole('button', { name: 'SÍ' }).click();
      return page.locator('#heLoginPassword');
    },
    'a wrong one': async (page) => {
      await page.locator('#heLoginPassword').fill('Kelda123?');
      await page.locator('#heLoginContinue').click();
      return page.getByText('Contraseña inválida');
    },
    'the code for it': async (page) => {
      await page.locator('#heLoginPassword').fill('Kelda123!');
      await page.locator('#heLoginContinue').click();
      return page.locator('#codeInput');
    },
  },
  'signed in': {
    'no services yet': async (page) => {
      await startAs(page, 'hugo@kelda.test');
      return page.getByText('Adquiere un nuevo servicio');
    },
    'an identity document to find them by': async (page) => {
      await page.getByRole('button', { name: 'Todos' }).click();
      return page.locator('#wcDocument');
    },
    'the profile menu': async (page) => {
      await page.locator('#onBackPress, #backClickedBtn').locator('visible=true').click();
      await page.getByRole('button', { name: 'Mi perfil' }).click();
      return page.getByText('CERRAR SESIÓN');
    },
    'all services': async (page) => {
      await page.getByText('CERRAR SESIÓN').click();
      await expect(page).toHaveURL('/ingresar');
      await startAs(page, 'elena@kelda.test');
      return page.locator('#openAccounts5');
    },
    'one more home account': async (page) => {
      await page.locator('#addServices').click();
      await page.locator('#onFijoClickBtn').click();
      return page.locator('#documentNumberAddService');
    },
    'the ways to find it': async (page) => {
      await page.locator('#accountTypeDropdown button').click();
      return page.getByText('Con mi número de contrato');
    },
    'consumption, with a card that failed': async (page, sandbox) => {
      await page.getByRole('button', { name: 'CANCELAR' }).click();
      await page.locator('#onBackPressBtn, #backClickedBtn').locator('visible=true').click();
      sandbox.faults.add({ path: '/balance/voice', status: 500, times: 1 });
      await page.locator('#openAccounts2').click();
      await tab(page, 'Consumos');
      return page.getByRole('button', { name: 'INTENTAR DE NUEVO' });
    },
    'calls, one by one': async (page) => {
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
    'accounts to take off': async (page) => {
      await page.locator('#editAccounts').click();
      return page.locator('#deleteAccount');
    },
    'services at home': async (page) => {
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
      await page.locator('kelda-invoice-history #onRecordClick0').click();
      return page.getByText('Guardar XML');
    },
    more: async (page) => {
      await page.goBack();
      await tab(page, 'Más');
      return page.getByText('Ver mis servicios');
    },
    'a card to keep': async (page) => {
      await page.locator('#addCard:visible').click();
      return page.locator('#cardNumber');
    },
    'the end of the session': async (page, sandbox) => {
      sandbox.expireTokens({ sessions: true });
      await page.reload();
      return page.getByRole('alertdialog');
    },
  },
  'in the profile': {
    'who one is': async (page) => {
      await startAs(page, 'nora@kelda.test');
      await page.getByRole('button', { name: 'Mi perfil' }).click();
      await page.locator('#onModifyProfile').click();
      return page.locator('#onPhone');
    },
    'the name': async (page) => {
      await page.locator('#onChangeName').click();
      return page.locator('#firstName');
    },
    'a new contact': async (page) => {
      await page.goBack();
      await page.locator('#onOtherPhoneEmail').click();
      return page.locator('#phoneOrEmail');
    },
    'its code': async (page) => {
      await page.locator('#phoneOrEmail').fill('nora.casa@kelda.test');
      await page.locator('#onSubmitEditPhoneEmailForm').click();
      return page.locator('#otp');
    },
    'all contacts': async (page) => {
      await page.locator('#otp').fill('123456');
      await page.locator('#verifyOtp').click();
      return page.locator('#confirmationPopUpEmail0');
    },
    'what leaving means': async (page) => {
      await page.locator('#onBackPress, #backClickedBtn').locator('visible=true').last().click();
      await page.locator('#deleteAccount').click();
      return page.locator('#onDeleteAccount');
    },
    'the word for it': async (page) => {
      await page.locator('#onDeleteAccount').click();
      return page.locator('#confirmationKey');
    },
  },
  'where a document is verified': {
    'the ways to do it': async (page) => {
      await startAs(page, 'oscar@kelda.test');
      await page.getByRole('button', { name: 'Mi perfil' }).click();
      await page.locator('#onModifyProfile').click();
      await page.getByText('PASAPORTE').click();
      await page.getByText('VERIFICAR').click();
      return page.getByText('Con preguntas');
    },
    'the questions': async (page) => {
      await page.getByText('Con preguntas').click();
      return page.getByLabel('última factura');
    },
    'what a scan needs': async (page) => {
      await page.goBack();
      await page.getByText('Con una foto').click();
      return page.getByText('Comenzar');
    },
  },
  'where users look after their security': {
    security: async (page) => {
      await startAs(page, 'bruno@kelda.test');
      // By then the browser keeps which account is open.
      await expect(page.getByText('Tu factura')).toBeVisible();
      await page.goto('/seguridad');
      return page.locator('#onGlobalLogout');
    },
    'a weak password': async (page) => {
      await page.locator('#onChangePassword').click();
      await page.locator('#newPassword').fill('corta');
      return page.getByText('Contraseña incorrecta');
    },
    'other sessions': async (page) => {
      await page.goto('/seguridad/sesiones');
      await page.locator('#globalLogoutButtonClick').click();
      return page.getByText('Hemos cerrado todas tus sesiones');
    },
    'the consent to measure': async (page) => {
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

for (const [when, visit] of Object.entries(visits)) {
  test(`no page has a serious fault of accessibility ${when}`, async ({ page, sandbox }) => {
    test.slow();
    for (const [name, open] of Object.entries(visit)) {
      await test.step(name, async () => {
        await expect((await open(page, sandbox)).locator('visible=true').first()).toBeVisible();
        expect.soft(await seriousFaults(page), name).toEqual([]);
      });
    }
  });
}

test('in the profile menu the keyboard goes round, and Escape leads back to its button', async ({ page }) => {
  await startAs(page, 'hugo@kelda.test');
  const profile = page.getByRole('button', { name: 'Mi perfil' });
  await profile.press('Enter');
  const menu = page.getByRole('navigation', { name: 'Menú de perfil' });
  await expect(menu).toBeFocused();
  const buttons = menu.getByRole('button');
  await buttons.last().press('Tab');
  await expect(buttons.first()).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(profile).toBeFocused();
});

test('who pays by keyboard hears each page, and comes back to what they pressed', async ({ page }) => {
  const focus = page.locator(':focus').first();
  const press = async (name: string | RegExp) => {
    await page.getByRole('button', { name }).locator('visible=true').press('Enter');
  };
  await signIn(page, 'bruno@kelda.test');
  await expect(focus).toHaveText('Facturación');
  await press('Pagar');
  await expect(focus).toHaveText('Métodos de pago');
  await page.goBack();
  await expect(focus).toHaveText('PAGAR');
  await page.keyboard.press('Enter');
  await expect(focus).toHaveText('Métodos de pago');
  await press(/^Tarjeta/);
  await expect(focus).toHaveText('Pago con tarjeta');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  await press('CONTINUAR');
  await expect(focus).toHaveText('Verificación');
  await press('PAGAR');
  await expect(focus).toContainText('éxito');
  await press('VOLVER AL INICIO');
  await expect(focus).toHaveText('Facturación');
});

test('a code is typed at once, and the end of a sign-up leads to the page that follows', async ({ page }) => {
  await page.goto('/registro');
  const texts = { firstNameSignUp: 'Lucía', lastNameSignUp: 'Mora', realEmailSignUp: '61234567' };
  for (const [id, text] of Object.entries(texts)) await page.locator(`#${id}`).fill(text);
  await page.locator('#passwordSignUp').fill('Nueva123!');
  await page.locator('#submitBtnSignUp').press('Enter');
  await expect(page.locator('#codeInput')).toBeVisible();
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await expect(page.locator('#codeInput')).toBeFocused();
  await page.keyboard.type('123456');
  await sendFrom(page.locator('#codeInput'));
  await page.locator('#wcSkip').press('Enter');
  await expect(page.locator(':focus')).toHaveText('Consumos');
});

async function seriousFaults(page: Page): Promise<string[]> {
  // Colours can't be judged while pages move in and out.
  await page.waitForFunction(() =>
    document.getAnimations().every(({ playState, effect }) => {
      return playState !== 'running' || effect?.getComputedTiming().endTime === Infinity;
    }),
  );
  await page.evaluate(await readFile('node_modules/axe-core/axe.min.js', 'utf8'));
  return page.evaluate(async () => {
    const { axe } = window as unknown as { axe: typeof Axe };
    const { violations } = await axe.run(document, { resultTypes: ['violations'] });
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .flatMap(({ id, nodes }) => nodes.map(({ target }) => `${id}: ${target.join(' ')}`));
  });
}
