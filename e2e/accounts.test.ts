import { expect, startAs, test } from './app';

const selector = '#openAccountsNoHeaderTitle:visible';

test('a customer with one account lands on its first tab, and on the list when it can’t be opened', async ({
  page,
  sandbox,
}) => {
  sandbox.faults.add({ path: '/templates', status: 500, times: 1 });
  await startAs(page, 'ana@kelda.test');
  await expect(page.getByRole('alert')).toHaveText('Hubo un error, inténtelo de nuevo más tarde.');
  await page.locator('#openAccounts0').click();
  await expect(page).toHaveURL(/\/movil\/consumos$/);
  await expect(page.locator(selector)).toContainText('Prepago');
});

test('a customer with several opens one, changes to another in the header, and stays there after a reload', async ({
  page,
}) => {
  await startAs(page, 'elena@kelda.test');
  await page.getByRole('button', { name: 'Prepago' }).click();
  await expect(page).toHaveURL(/\/movil\/consumos$/);
  await page.locator(selector).click();
  await page.locator('ion-modal').getByRole('button', { name: 'Hogar Triple' }).click();
  await expect(page).toHaveURL(/\/residencial\/facturacion$/);
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.reload();
  await expect(page.locator(selector)).toContainText('Hogar Triple');
});

test('accounts that can’t be loaded are asked for again on demand', async ({ page, sandbox }) => {
  sandbox.faults.add({ path: '/accounts?', status: 500, times: 1 });
  await startAs(page, 'elena@kelda.test');
  await page.getByRole('button', { name: 'REINTENTAR' }).click();
  await expect(page.locator('[id^=openAccounts]')).toHaveCount(6);
  await expect(page.getByRole('alert')).toHaveCount(0);
});
