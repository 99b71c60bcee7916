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

test('a tab that is loaded anew pays for the account that it had open, not for another tab’s', async ({
  page,
  context,
}) => {
  await startAs(page, 'elena@kelda.test');
  await page.getByRole('button', { name: 'Pospago' }).click();
  await expect(page).toHaveURL('/movil/facturacion');
  const other = await context.newPage();
  await other.goto('/mis-servicios');
  await other.getByRole('button', { name: 'Control 10 GB' }).click();
  await expect(other).toHaveURL('/movil/facturacion');
  await expect(other.locator(selector)).toContainText('Control 10 GB');

  // As browsers do by themselves with a tab that wasn't looked at for a while.
  await page.reload();
  await expect(page.locator(selector)).toContainText('Pospago');
  await expect(page.locator('kelda-billing-card:visible')).toContainText('F-502');
});

test('accounts that can’t be loaded are asked for again on demand', async ({ page, sandbox }) => {
  sandbox.faults.add({ path: '/accounts?', status: 500, times: 1 });
  await startAs(page, 'elena@kelda.test');
  await page.getByRole('button', { name: 'REINTENTAR' }).click();
  await expect(page.locator('[id^=openAccounts]')).toHaveCount(6);
  await expect(page.getByRole('alert')).toHaveCount(0);
});
