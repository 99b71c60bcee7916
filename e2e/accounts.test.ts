/*
 * Checks which account is open after a sign-in, a switch, a reload or a failed request. The tests
 * choose accounts from the list or from the drawer behind the header, then read the header and the
 * address to see what the app has opened. Faults in the sandbox delay or break single requests to
 * expose content that is stale or missing.
 */
import { expect, startAs, test } from './app';
import { inView, openTab } from './purchases';

/**
 * The header button that names the open account and opens the drawer with the others. The filter
 * skips copies on hidden pages.
 */
const selector = '#openAccountsNoHeaderTitle:visible';

test('opens the first tab of a single account, or the list of accounts if that fails', async ({ page, sandbox }) => {
  // The fault hits one request only, so opening the account by hand afterwards works.
  sandbox.faults.add({ path: '/templates', status: 500, times: 1 });
  await startAs(page, 'ana@kelda.test');
  await expect(page.getByRole('alert')).toHaveText('Hubo un error, inténtelo de nuevo más tarde.');
  await page.locator('#openAccounts0').click();
  await expect(page).toHaveURL(/\/movil\/consumos$/);
  await expect(page.locator(selector)).toContainText('Prepago');
});

test('opens the account that the user chooses in the header, and keeps it open after a reload', async ({ page }) => {
  await startAs(page, 'elena@kelda.test');
  await page.getByRole('button', { name: 'Prepago' }).click();
  await expect(page).toHaveURL(/\/movil\/consumos$/);
  await page.locator(selector).click();
  await page.locator('ion-modal').getByRole('button', { name: 'Hogar Triple' }).click();
  await expect(page).toHaveURL(/\/residencial\/facturacion$/);
  // Let the drawer close before the reload, so that the switch is finished by then.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.reload();
  await expect(page.locator(selector)).toContainText('Hogar Triple');
});

test('a reloaded browser tab keeps its own account open, not that of another tab', async ({ page, context }) => {
  await startAs(page, 'elena@kelda.test');
  await page.getByRole('button', { name: 'Pospago' }).click();
  await expect(page).toHaveURL('/movil/facturacion');
  // A page of the same context shares cookies and local storage with the first, so a choice made
  // here could leak into the other tab.
  const other = await context.newPage();
  await other.goto('/mis-servicios');
  await other.getByRole('button', { name: 'Control 10 GB' }).click();
  await expect(other).toHaveURL('/movil/facturacion');
  await expect(other.locator(selector)).toContainText('Control 10 GB');

  // Reload the first browser tab, as browsers do by themselves after a tab has been in the background for a while.
  await page.reload();
  await expect(page.locator(selector)).toContainText('Pospago');
  await expect(page.locator('kelda-billing-card:visible')).toContainText('F-502');
});

test('sells no packages of the former account while those of the new one load', async ({ page, sandbox }) => {
  await startAs(page, 'elena@kelda.test');
  await page.getByRole('button', { name: 'Prepago' }).click();
  // Wait until the packages of the first account have arrived. Without them there would be nothing
  // stale to show after the switch.
  await expect.poll(() => sandbox.requests.to('/availableoffers').at(0)?.status).toBe(200);
  // The delay keeps the new packages away for five seconds, long enough to see what the page shows
  // meanwhile.
  sandbox.faults.add({ path: '/availableoffers', delay: 5000 });
  await page.locator(selector).click();
  await page.locator('ion-modal').getByRole('button', { name: 'Control 10 GB' }).click();
  await expect(page).toHaveURL('/movil/facturacion');
  await expect(page.locator(selector)).toContainText('Control 10 GB');
  await openTab(page, 'Compras');
  // The placeholder must come first, in place of the former account's packages, and the new offers
  // replace it after the delay.
  await expect(inView(page, 'kelda-recharge-type kelda-page-outline')).toBeVisible();
  await expect(page.getByRole('button', { name: /^Internet 1 GB/ })).toBeVisible();
});

test('loads the accounts again when the user presses the button to try again after a failure', async ({
  page,
  sandbox,
}) => {
  sandbox.faults.add({ path: '/accounts?', status: 500, times: 1 });
  await startAs(page, 'elena@kelda.test');
  await page.getByRole('button', { name: 'REINTENTAR' }).click();
  // The selector matches ids by their beginning, from openAccounts0 to openAccounts5 for the six
  // accounts.
  await expect(page.locator('[id^=openAccounts]')).toHaveCount(6);
  await expect(page.getByRole('alert')).toHaveCount(0);
});
