/*
 * Opens links from outside the app and checks the page on which they end. Two of them are opened
 * before the sign-in and have to survive it; the other two are opened by a customer with several
 * accounts, so the app must also pick the right one.
 */
import { expect, signIn, test } from './app';
import { chooseCard, check } from './purchases';

test.describe('in Bolivia, where a prepaid line opens on its balance', () => {
  test.use({ country: 'BO' });

  test('a link from outside waits for the sign-in, and then opens its own tab', async ({ page }) => {
    await page.goto('/mobile/consumptions');
    await expect(page).toHaveURL('/ingresar');
    await signIn(page, 'ana@kelda.test');
    await expect(page).toHaveURL('/movil/consumos');
    await expect(page.locator('.kelda-deeplink-overlay')).toHaveCount(0);
  });
});

test('a link opens the account that it is about, among several', async ({ page }) => {
  await signIn(page, 'elena@kelda.test');
  // Wait for the list before the next `goto`, which loads the app anew and could cut short a
  // sign-in still under way.
  await expect(page).toHaveURL('/mis-servicios');
  await page.goto('/home/billing');
  await expect(page).toHaveURL('/residencial/facturacion');
  await expect(page.locator('kelda-billing-card').first()).toBeVisible();

  // Done once: the list is in reach again.
  await page.goto('/mis-servicios');
  await expect(page.locator('#openAccounts0')).toBeVisible();
});

test('a link to a bill leads up to its payment, and pays nothing', async ({ page, sandbox }) => {
  await page.goto('/mobile/billing/pay?amount=partial&enteredAmount=12&paymentmethod=creditCard');
  await signIn(page, 'bruno@kelda.test');
  await chooseCard(page, '1111');
  await expect(check(page)).toContainText('B/. 12.00');
  // The amount of 12 from the link has reached the check, but nobody pressed the button to pay, so
  // no charge may exist.
  expect(sandbox.state.charges).toEqual([]);
});

test('a link to automatic payment opens its card at the account that has a bill', async ({ page }) => {
  await signIn(page, 'elena@kelda.test');
  await expect(page).toHaveURL('/mis-servicios');
  await page.goto('/home/billing/autopay');
  await expect(page).toHaveURL('/residencial/facturacion/autopago-inicio');
  await expect(page.locator('.kelda-deeplink-overlay')).toHaveCount(0);
});
