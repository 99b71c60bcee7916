/*
 * Manages the users of a business account as its owner: changing a role, removing a user, inviting
 * one, and finding out what is missing before invitations are possible. Helpers open the users
 * page and fill in the invitation. The tests disturb requests with faults or edit the owner's
 * documents in the sandbox, then check that the app reports what really happened and leads to the
 * right page.
 */
import type { Page } from '@playwright/test';
import { expect, signedInUrl, startAs, test } from './app';

/**
 * Starts on the users page, and ends with the final button pressed. It doesn't wait for the
 * result, because one caller expects success and another an error.
 */
const invite = async (page: Page, email: string) => {
  await page.locator('#onClickAddUser').click();
  await page.locator('#goToRole').click();
  await page.getByLabel('Miembro').check();
  await page.locator('#goToDetails').click();
  await page.locator('#firstName').fill('Sara');
  await page.locator('#lastName').fill('Luna');
  await page.locator('#email').fill(email);
  // Type a phone number that is too long. It must be refused: if the app cut it to the right length, the result could
  // be somebody else's number.
  await page.locator('#phone').pressSequentially('573001234567');
  await expect(page.locator('#phoneMessage')).toContainText('máximo');
  await expect(page.locator('#onClickFinal')).toHaveAttribute('aria-disabled', 'true');
  await page.locator('#phone').fill('60012345');
  await page.locator('#onClickFinal').click();
};
const openUsers = async (page: Page) => {
  await startAs(page, 'fabio@kelda.test');
  // Wait until the sign-in has finished, as loading another address earlier would interrupt it.
  await expect(page).toHaveURL(signedInUrl);
  await page.goto('/usuarios');
};

test('lets the owner of a business change a role, remove a user and invite another', async ({ page, sandbox }) => {
  await openUsers(page);
  await page.getByRole('button', { name: 'Marco Díaz' }).click();
  await page.locator('#role').selectOption('Administrador');
  // Lose the answer after the back end has changed the user's role: the app must still show a success message.
  sandbox.faults.add({ path: '/organizations/users', drop: 'answer', times: 1 });
  await page.locator('#onClickEdit').click();
  await expect(page.getByText('Usuario actualizado con éxito')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Marco Díaz' })).toContainText('Administrador');

  await page.getByRole('button', { name: 'Rita Soto' }).click();
  await page.locator('#confirmationPopUp').click();
  // The alert must take the focus, so that the keyboard works in it: Escape closes it without
  // removing the user, and the button has to open it again.
  await expect(page.locator('ion-alert :focus')).toHaveCount(1);
  await page.keyboard.press('Escape');
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await page.locator('#confirmationPopUp').click();
  await page.locator('ion-alert').getByRole('button', { name: 'ELIMINAR' }).click();
  await expect(page.getByText('Usuario eliminado con éxito')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Rita Soto' })).toHaveCount(0);

  await invite(page, 'sara@kelda.test');
  await expect(page.getByText('Avisa a Sara de que le has dado acceso a tu cuenta')).toBeVisible();
  // The browser's back button doesn't return to the form, which could invite the user twice.
  await page.goBack();
  await expect(page).toHaveURL('/usuarios');
  await expect(page.getByRole('button', { name: 'Sara Luna' })).toContainText('Miembro');
});

test('creates the organisation of an account once, even if answers to the first invitation fail', async ({
  page,
  sandbox,
}) => {
  await openUsers(page);
  const picker = page.getByRole('combobox');
  await picker.click();
  await page.getByRole('option', { name: /#CA-603/ }).click();
  await expect(page.getByText('Esta cuenta no tiene usuarios')).toBeVisible();
  // The first fault loses the answer about the new organisation, the second makes the invitation
  // fail. Both apply once, and have to be used up before a second press can succeed.
  sandbox.faults.add({ path: '/me/organizations', drop: 'answer', times: 1 });
  sandbox.faults.add({ path: '/organizations/users', status: 500, times: 1 });
  await invite(page, 'sara@kelda.test');
  await expect(page.getByText('Hubo un error inténtalo de nuevo más tarde.')).toBeVisible();
  // The form is still open with its values, so pressing again repeats the invitation without
  // typing.
  await page.locator('#onClickFinal').click();
  await page.locator('#goToUserRole').click();
  // After the invitation, the business account to which Sara was invited must still be selected.
  await expect(picker).toHaveValue(/#CA-603/);
  await expect(page.getByRole('button', { name: 'Sara Luna' })).toBeVisible();
});

test(
  'explains which document is missing for invitations, and leads to its page',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    const fabio = sandbox.state.customer('fabio');
    const openMenu = async () => {
      await page.locator('kelda-header, kelda-tabheader').getByRole('button', { name: 'Mi perfil' }).first().click();
      await page.getByRole('button', { name: 'Usuarios' }).click();
    };
    // Having no document must lead to the page that adds one; the unverified document further down
    // must lead to the profile instead.
    if (fabio) fabio.documents = [];
    await startAs(page, 'fabio@kelda.test');
    await expect(page).toHaveURL(signedInUrl);
    await openMenu();
    await expect(page.getByText('Da acceso a otros usuarios agregando un documento')).toBeVisible();
    await page.locator('#onClickDocument').click();
    await expect(page).toHaveURL('/perfil/documento/anadir');

    if (fabio) fabio.documents = [{ documentType: 'CI', documentNumber: '1', documentVerified: false }];
    // Load the app anew, so that it reads the documents just changed in the sandbox.
    await page.goto('/mis-servicios');
    await openMenu();
    await page.locator('#onClickProfile').click();
    await expect(page).toHaveURL('/perfil');
    await page.goBack();
    await expect(page).toHaveURL(/usuarios/);
  },
);
