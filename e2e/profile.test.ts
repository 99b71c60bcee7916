/*
 * Changes a customer's name, contacts and account from the profile page, and makes the back end
 * refuse a change or lose its answer on the way. A refusal must leave the data as it was and allow
 * another try; a lost answer must still end in the right message, because the change has been
 * made. The tests therefore compare the page with `sandbox.state.customer`. Faults with `times: 1`
 * affect one request, so the next press in the same test gets through.
 */
import type { Page } from '@playwright/test';
import { expect, signedInUrl, signIn, startAs, test } from './app';

const CODE = '123456';
const success = { success: true, status: [], body: {} };
/**
 * The HTTP status is 200 and only `success` tells of the refusal, so the app has to read the body
 * to notice it.
 */
const refusal = { status: 200, body: { ...success, success: false }, times: 1 };

async function openProfile(page: Page, user: string): Promise<void> {
  await startAs(page, user);
  // Wait for the end of the sign-in. `goto` loads the app anew and could otherwise interrupt it.
  await expect(page).toHaveURL(signedInUrl);
  await page.goto('/perfil');
  await expect(page.locator('#onChangeName')).toBeVisible();
}

/**
 * Ionic keeps earlier pages in the document and hides them. Without this filter, a search for a
 * list row could also find the same row on a page below.
 */
const shown = (page: Page) => page.locator('.ion-page:not(.ion-page-hidden)').last();

async function enterCode(page: Page, code = CODE): Promise<void> {
  await page.locator('#otp').fill(code);
  await page.locator('#verifyOtp').click();
}

async function add(page: Page, contact: string): Promise<void> {
  await page.locator('#phoneOrEmail').fill(contact);
  await page.locator('#onSubmitEditPhoneEmailForm').click();
}

test('keeps a refused name in its form, and shows the new one even if its answer is lost', async ({
  page,
  sandbox,
}) => {
  await openProfile(page, 'oscar@kelda.test');
  await page.locator('#onChangeName').click();
  // The spaces around the name are intended: the customer's given name must end up as `Óscar
  // Luis`, without them.
  await page.locator('#firstName').fill('  Óscar Luis ');
  sandbox.faults.add({ path: '/users/me', method: 'PATCH', ...refusal });
  await page.locator('#onSubmitChangeNameForm').click();
  await expect(page.getByText('La información no se pudo guardar')).toBeVisible();
  expect(sandbox.state.customer('oscar')?.givenName).toBe('Óscar');

  sandbox.faults.add({ path: '/users/me', method: 'PATCH', drop: 'answer', times: 1 });
  // Press again without filling in the field: this works only if the form has kept the refused
  // name.
  await page.locator('#onSubmitChangeNameForm').click();
  await expect(page.getByText('La información se ha guardado correctamente')).toBeVisible();
  await expect(page.locator('#onChangeName')).toContainText('Óscar Luis Pineda');
  expect(sandbox.state.customer('oscar')?.givenName).toBe('Óscar Luis');
});

test('removes further contacts, even if an answer is lost, and returns to the profile after the last', async ({
  page,
  sandbox,
}) => {
  await openProfile(page, 'oscar@kelda.test');
  await page.locator('#onOtherPhoneEmail').click();
  // The first press opens a question about the contact, and the second one confirms the removal.
  const remove = async (id: string) => {
    await page.locator(id).click();
    await page.getByRole('button', { name: 'ELIMINAR', exact: true }).click();
  };
  sandbox.faults.add({ path: '/users/me', method: 'PATCH', ...refusal });
  await remove('#confirmationPopUpPhone0');
  await expect(page.getByText('Eliminación de contacto fallida.')).toBeVisible();
  // After the refusal the contact is still at index 0, so the same id finds it again.
  await remove('#confirmationPopUpPhone0');
  await expect(page.getByText('El contacto ha sido eliminado.')).toBeVisible();
  await expect(page.locator('#confirmationPopUpPhone0')).toHaveCount(0);

  sandbox.faults.add({ path: '/users/me', method: 'PATCH', drop: 'answer', times: 1 });
  // This is the last contact. With an empty list there is nothing left to manage, so the app goes
  // back to the profile.
  await remove('#confirmationPopUpEmail0');
  await expect(page).toHaveURL('/perfil');
  await expect(page.getByText('El contacto ha sido eliminado.')).toBeVisible();
  expect(sandbox.state.customer('oscar')?.contacts).toEqual([]);
});

test('adds a phone number after two codes, and returns to the profile after a wrong one or a reload', async ({
  page,
  sandbox,
}) => {
  const phone = '61234567';
  await openProfile(page, 'nora@kelda.test');
  await page.locator('#onPhone').click();
  await add(page, phone);
  await enterCode(page, '654321');
  await expect(page).toHaveURL('/perfil');
  await expect(page.getByText('No hemos podido verificar tu teléfono')).toBeVisible();
  // The number is attached to the customer as unverified, so a search for its owner must not find
  // anyone yet.
  expect(sandbox.state.customer(phone)).toBeUndefined();
  await page.locator('#onOtherPhoneEmail').click();
  await expect(shown(page).locator('li', { hasText: phone })).toContainText('No verificado');
  await page.goBack();

  await page.locator('#onPhone').click();
  await add(page, phone);
  await page.locator('#reSendOTP').click();
  await expect(page.getByText('Te hemos enviado un código nuevo')).toBeVisible();
  await page.locator('#otp').fill(CODE);
  // The code is filled in but not sent. The reload drops this step, and the customer has to start
  // again with the number.
  await page.reload();
  await expect(page).toHaveURL('/perfil');
  await page.locator('#onPhone').click();
  await add(page, phone);

  // Press twice and lose an answer: the app must still tell the user that the phone is verified, although a one-time
  // code is valid only once.
  sandbox.faults.add({ path: '/contact-mediums/', method: 'PUT', drop: 'answer', times: 1 });
  await page.locator('#otp').fill(CODE);
  await page.locator('#verifyOtp').dblclick();
  // Both codes are entered in fields with the same ids. Wait until the page names the e-mail
  // address, or the second code could go into the form for the first.
  await expect(page.locator('strong', { hasText: 'nora@kelda.test' })).toBeVisible();
  await enterCode(page);
  await expect(page.getByText('Hemos verificado tu teléfono')).toBeVisible();
  await expect(shown(page).locator('li', { hasText: 'Teléfono principal' })).toContainText(phone);
  expect(sandbox.state.customer(phone)?.user).toBe('nora');
});

test.describe('on a device that remembers the user name', () => {
  test.use({ device: 'android' });

  test('deletes the user only after the right word, and then forgets their name', async ({ page, sandbox }) => {
    await signIn(page, 'ana@kelda.test');
    await expect(page).toHaveURL(signedInUrl);
    // Set the flag by hand, so that the test can show that the deletion removes it too.
    await page.evaluate(() => localStorage.setItem('isBiometricsEnabled', 'true'));
    // Reads both storages together, so that the name is found wherever the app keeps it.
    const kept = () => page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]));
    expect(await kept()).toMatch(/savedUsername":"ana@kelda\.test/);
    await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
    await page.locator('#onModifyProfile').click();
    await page.locator('#deleteAccount').click();
    await page.locator('#onDeleteAccount').click();
    // A trial press waits until the button is visible, still and uncovered, but doesn't press it.
    // The dialog has then finished opening and stays open.
    await page.locator('#closeModal').click({ trial: true });
    // The right word in small letters must be refused as well.
    await page.locator('#confirmationKey').fill('borrar');
    await page.locator('#deleteUserAccount').click();
    await expect(page.getByText('Escribe BORRAR para confirmar.')).toBeVisible();
    expect(sandbox.state.customer('ana')).toBeDefined();

    // Lose the answer after the back end has deleted the user: the app must still sign the user out.
    sandbox.faults.add({ path: '/accounts/delete', method: 'PUT', drop: 'answer', times: 1 });
    await page.locator('#confirmationKey').fill('BORRAR');
    await page.locator('#deleteUserAccount').click();
    await expect(page).toHaveURL('/ingresar');
    expect(await kept()).not.toMatch(/ana@kelda\.test|isBiometricsEnabled/);

    // The deleted user can't sign in any more, which shows that the back end did its part although
    // its answer was lost.
    await signIn(page, 'ana@kelda.test');
    await expect(page.getByText('Tu ingreso no ha sido posible')).toBeVisible();
  });
});
