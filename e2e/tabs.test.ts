/*
 * Checks that customers find their tab again after a reload, a step in the browser's history, a
 * maintenance page, an outside page or an incomplete template. The tests read the current tab from
 * the visible tab bar, and some also compare the address, since the two could disagree.
 */
import { expect, startAs, test } from './app';
import { openTab } from './purchases';

/**
 * `:visible` leaves out tab bars on hidden pages, which could mark another tab as current.
 */
const shownTab = 'kelda-tab-bar:visible [aria-current=page]';

test('returns to the same tab after a reload, and from a payment to the tab where it began', async ({ page }) => {
  await startAs(page, 'bruno@kelda.test');
  await page.getByRole('button', { name: 'Consumos' }).click();
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
  await page.reload();
  await expect(page.locator(shownTab)).toHaveText('Consumos');
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
  // Loads a payment step directly, with no payment under way. The app has to replace it with the
  // tab to which the address belongs.
  await page.goto('/movil/facturacion/pago-verificar');
  await expect(page).toHaveURL(/\/movil\/facturacion$/);
  await expect(page.locator(shownTab)).toHaveText('Facturación');
});

test('the browser’s back button leads through the tabs, and its forward button doesn’t', async ({ page }) => {
  await startAs(page, 'bruno@kelda.test');
  await page.getByRole('button', { name: 'Consumos' }).click();
  await expect(page).toHaveURL(/consumos$/);
  await openTab(page, 'Más');
  await expect(page).toHaveURL(/mas$/);
  await page.goBack();
  await expect(page.locator(shownTab)).toHaveText('Consumos');
  await page.goForward();
  // Had the step forward worked, the address would end in `mas`.
  await expect(page).toHaveURL(/consumos$/);
  await expect(page.locator(shownTab)).toHaveText('Consumos');
});

test('shows a maintenance page, and returns to the app at one tap without a reload', async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  await expect(page.locator(shownTab)).toHaveText('Consumos');
  sandbox.state.maintenance = 'Volvemos pronto';
  await page.reload();
  await expect(page.getByText('Volvemos pronto')).toBeVisible();
  // Leaves a mark that a reload would wipe out. Finding it at the end proves that the button
  // returned to the app within the same page.
  await page.evaluate(() => document.body.setAttribute('data-same-page', ''));
  sandbox.state.maintenance = undefined;
  await page.getByRole('button', { name: 'REINTENTAR' }).click();
  await expect(page.getByText('Volvemos pronto')).toHaveCount(0);
  await expect(page.locator(shownTab)).toHaveText('Consumos');
  await expect(page.locator('body')).toHaveAttribute('data-same-page', '');
});

test(
  'opens an outside page in place of the app if the browser blocks windows, and returns to the same tab',
  { tag: '@phone' },
  async ({ page }) => {
    // Returning `null` is how a browser reports a blocked window. The init script runs again on
    // each page load.
    await page.addInitScript(() => (window.open = () => null));
    await startAs(page, 'ana@kelda.test');
    await openTab(page, 'Más');
    await page.getByRole('button', { name: 'Tiendas y horarios' }).click();
    await expect(page).toHaveURL(/pages\/tiendas$/);
    await page.goBack();
    await expect(page.locator(shownTab)).toHaveText('Más');
  },
);

test(
  'offers to load a tab again if the template lists no cards for it',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    // `items` is null instead of a list. The fault applies once, so the retry gets the sandbox's
    // regular template.
    const template = { data: [{ pageType: 'consumos', title: 'Consumos', items: null }] };
    sandbox.faults.add({ path: '/templates', body: template, times: 1 });
    await startAs(page, 'ana@kelda.test');
    await expect(page.locator(shownTab)).toHaveText('Consumos');
    await page.getByRole('button', { name: 'REINTENTAR' }).click();
    await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
    await expect(page.getByRole('button', { name: 'REINTENTAR' })).toHaveCount(0);
  },
);
