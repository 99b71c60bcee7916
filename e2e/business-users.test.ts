import type { Page } from '@playwright/test';
import { expect, openSession, signIn, test } from './app';

const invite = async (page: Page, email: string) => {
  await page.locator('#onClickAddUser').click();
  await page.locator('#goToRole').click();
  await page.getByLabel('Miembro').check();
  await page.locator('#goToDetails').click();
  await page.locator('#firstName').fill('Sara');
  await page.locator('#lastName').fill('Luna');
  await page.locator('#email').fill(email);
  await page.locator('#phone').fill('60012345');
  await page.locator('#onClickFinal').click();
};
const openUsers = async (page: Page) => {
  await signIn(page, 'fabio@kelda.test');
  await expect(page).toHaveURL(openSession);
  await page.goto('/usuarios');
};

test('the owner of a business changes a role, ends an access, and invites somebody in their place', async ({
  page,
  sandbox,
}) => {
  await openUsers(page);
  await page.getByRole('button', { name: 'Marco Díaz' }).click();
  await page.locator('#role').selectOption('Administrador');
  // The change is made, though nobody hears of it.
  sandbox.faults.add({ path: '/organizations/users', drop: 'answer', times: 1 });
  await page.locator('#onClickEdit').click();
  await expect(page.getByText('Usuario actualizado con éxito')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Marco Díaz' })).toContainText('Administrador');

  await page.getByRole('button', { name: 'Rita Soto' }).click();
  await page.locator('#confirmationPopUp').click();
  await page.locator('ion-alert').getByRole('button', { name: 'ELIMINAR' }).click();
  await expect(page.getByText('Usuario eliminado con éxito')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Rita Soto' })).toHaveCount(0);

  await invite(page, 'sara@kelda.test');
  await expect(page.getByText('Avisa a Sara de que le has dado acceso a tu cuenta')).toBeVisible();
  await page.locator('#goToUserRole').click();
  await expect(page.getByRole('button', { name: 'Sara Luna' })).toContainText('Miembro');
});
