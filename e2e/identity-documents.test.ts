import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';

async function back(page: Page): Promise<void> {
  // Wait for the end of the page transition: until then, both pages are visible.
  await expect(page.locator('ion-app > ion-router-outlet > .ion-page:visible')).toHaveCount(1);
  // Press the Enter key instead of clicking, because the app ignores a click right after the previous one.
  await page.locator('#onBackPress, #backClickedBtn').locator('visible=true').press('Enter');
}

async function associate(page: Page, number: string): Promise<void> {
  await page.locator('#wcDocument').fill(number);
  await page.locator('#wcAssociate').click();
}

test('finds the accounts of a new user by their identity document', async ({ page, sandbox }) => {
  await startAs(page, 'hugo@kelda.test');
  const all = page.getByRole('button', { name: 'Todos' });
  await all.click();
  await expect(page.locator('#wcSkip')).toHaveCount(0);
  await back(page);

  // Leave the page while the remote component shows its loading overlay: the overlay must close.
  await all.click();
  sandbox.faults.add({ path: '/components/association/', drop: true, delay: 2000, times: 1 });
  await associate(page, '8-123-456');
  await expect(page.locator('ion-loading')).toHaveCount(1);
  await page.goBack();
  await expect(page.locator('ion-loading')).toHaveCount(0);

  await all.click();
  await associate(page, '8-123-456');
  await page.locator('#wcFinish').click();
  await expect(page).toHaveURL(/\/residencial\//);
});

test('adds a document to the profile, even if the session can’t be renewed', async ({ page, sandbox }) => {
  await startAs(page, 'nora@kelda.test', { remembered: true });
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
  await page.getByRole('button', { name: 'Modificar perfil' }).click();
  // The user has no identity documents, so the button for the list of documents opens the form for a new one directly.
  await page.locator('#onViewDocument').click();
  sandbox.faults.add({ path: '/auth/refresh-token', status: 401, body: { success: false } });
  await associate(page, 'AB 77');
  await page.locator('#wcFinish').click();
  await expect(page).toHaveURL('/perfil');
  await page.getByRole('button', { name: 'AB 77' }).click();
  await expect(page.getByRole('button', { name: 'VERIFICAR', exact: true })).toHaveCount(1);
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await back(page);
  await expect(page.getByRole('button', { name: 'AB 77' })).toBeVisible();
  await back(page);
  await expect(page).toHaveURL(/\/mis-servicios|\/movil\//);
});
