import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/server';
import { expect, startAs, test } from './app';
import { chooseCard, goBackToStart, inView, openTab, pay, choosePaymentMethod, loadingBar } from './purchases';

/** Delay of each answer of the back ends, in milliseconds. */
const DELAY = 2500;

interface Seen {
  moments: { at: number; isFramed: boolean; isDark: boolean }[];
  /** The browser's cumulative score of layout shifts. */
  shift: number;
}

/**
 * Records twenty times a second whether the page shows its header and cards, and whether an overlay covers it. Begins
 * before the page loads.
 */
async function watch(page: Page): Promise<() => Promise<Seen>> {
  await page.addInitScript(() => {
    const seen: Seen = { moments: [], shift: 0 };
    Object.assign(window, { seen });
    const isShown = (selector: string) =>
      Array.from(document.querySelectorAll(selector)).some((element) =>
        element.checkVisibility({ checkOpacity: true }),
      );
    setInterval(() => {
      const isFramed = isShown('header') && isShown('.card, kelda-floating-tabs');
      seen.moments.push({ at: performance.now(), isFramed, isDark: isShown('ion-loading') });
    }, 50);
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries()) seen.shift += (entry as unknown as { value: number }).value;
    }).observe({ type: 'layout-shift', buffered: true });
  });
  return () => page.evaluate(() => (window as unknown as { seen: Seen }).seen);
}

/**
 * Expects the page's header and cards to be visible before the first answer of the back end and from then on, without
 * an overlay or layout shifts.
 */
function expectCalm({ moments, shift }: Seen): void {
  const first = moments.findIndex(({ isFramed }) => isFramed);
  expect(moments[first]?.at).toBeLessThan(DELAY);
  expect(moments.filter(({ isDark }) => isDark)).toEqual([]);
  // Allow a single moment without a header or cards, because one page may be replacing another.
  const gaps = moments.filter(({ isFramed }, index) => index > first && !isFramed && !moments[index - 1]?.isFramed);
  expect(gaps).toEqual([]);
  expect(shift).toBeLessThan(0.05);
}

test.describe('in Colombia', () => {
  test.use({ country: 'CO' });
  test('shows header and cards before the first answer, and keeps them in place', async ({ page, sandbox }) =>
    walk(page, sandbox));
});
test('shows header and cards before the first answer, and keeps them in place', async ({ page, sandbox }) =>
  walk(page, sandbox));

async function walk(page: Page, sandbox: Sandbox): Promise<void> {
  test.slow();
  const seen = await watch(page);
  const offer = page.getByRole('button', { name: /^Internet 1 GB/ }).locator('visible=true');
  await startAs(page, 'ana@kelda.test');
  // The app stores the layout of the page at this start, and uses it at the next one.
  await page.waitForFunction(() => localStorage.getItem('knownTabs')?.includes('cards'));
  sandbox.faults.add({ path: '/backend/', delay: DELAY });

  await page.goto('/');
  await expect(inView(page, '#coreBalanceFormattedValue')).toBeVisible({ timeout: 20_000 });
  await openTab(page, 'Más');
  await expect(inView(page, 'kelda-manage-card').getByText('1111')).toBeVisible();
  await openTab(page, 'Compras');
  await expect(offer).toBeVisible();
  expectCalm(await seen());
  await page.reload();
  await expect(offer).toBeVisible({ timeout: 20_000 });
  expectCalm(await seen());
}

for (const user of ['ana', 'elena'])
  test(`lets ${user} use the menu and sign out while the first answers are slow`, async ({ page, sandbox }) => {
    await startAs(page, user);
    await expect(page.getByRole('button', { name: 'Más', exact: true }).or(page.locator('#addServices'))).toBeVisible();
    sandbox.faults.add({ path: '/accounts', delay: 8000 });
    await page.reload();
    const menu = page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last();
    const signOut = page.getByRole('button', { name: 'CERRAR SESIÓN' });
    await menu.click();
    await expect(signOut).toBeVisible();
    // If the user has a single account, its first tab opens behind the open menu.
    if (user === 'ana') await expect(page).toHaveURL(/consumos/, { timeout: 20_000 });
    await signOut.click();
    await expect(page).toHaveURL('/ingresar');
  });

test('keeps the page that the user chose in the menu when the account has loaded', async ({ page, sandbox }) => {
  await startAs(page, 'ana');
  await expect(page.getByRole('button', { name: 'Más', exact: true })).toBeVisible();
  sandbox.faults.add({ path: '/templates', delay: 4000 });
  await page.goto('/');
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
  const answer = page.waitForResponse(/templates/);
  await page.getByRole('button', { name: 'Modificar perfil' }).click();
  await expect(page).toHaveURL('/perfil');
  await answer;
  // Wait a moment before the next check: if the app left the chosen page to show the account, it would do so now.
  await page.waitForTimeout(500);
  await expect(page).toHaveURL('/perfil');
});

test('keeps the page that the user chose in the menu when another account has loaded', async ({ page, sandbox }) => {
  await startAs(page, 'elena');
  await page.getByRole('button', { name: 'Prepago' }).click();
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
  sandbox.faults.add({ path: '/templates', delay: 4000 });
  await inView(page, '#openAccountsNoHeaderTitle').click();
  const answer = page.waitForResponse(/templates/);
  await page.locator('ion-modal').getByText('Hogar Triple').click();
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
  await page.getByRole('button', { name: 'Modificar perfil' }).click();
  await expect(page).toHaveURL('/perfil');
  await answer;
  // Wait a moment before the next check: if the app left the chosen page to show the account, it would do so now.
  await page.waitForTimeout(500);
  await expect(page).toHaveURL('/perfil');
  await page.goBack();
  await expect(page).toHaveURL('/mis-servicios');
});

test('reserves no space for the old amount after a bill was paid', { tag: '@phone' }, async ({ page, sandbox }) => {
  const seen = await watch(page);
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  await inView(page, '#payBill').click();
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await pay(page);
  await inView(page, '#redirectToFactura').waitFor();
  const { shift } = await seen();
  sandbox.faults.add({ path: '/backend/', delay: DELAY });
  await goBackToStart(page);
  await expect(inView(page, 'kelda-billing-card')).toContainText('Tu factura está pagada.');
  expect((await seen()).shift - shift).toBeLessThan(0.05);
});

test('opens an account once if it is tapped twice while it loads', async ({ page, sandbox }) => {
  await startAs(page, 'elena@kelda.test');
  const account = inView(page, '#openAccounts0');
  await account.waitFor();
  sandbox.faults.add({ path: '/templates', delay: 1000 });
  const asked: string[] = [];
  page.on('request', (request) => asked.push(request.url()));
  await account.dblclick();
  // Press Enter on the account that is already opening: it must not load a second time.
  await page.keyboard.press('Enter');
  await expect(loadingBar(page)).toBeVisible();
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await expect(page).toHaveURL(/\/movil\//);
  expect(asked.filter((address) => address.includes('/templates'))).toHaveLength(1);
});

test('shows a progress bar while the script of a tapped page loads', async ({ page }) => {
  await startAs(page, 'elena@kelda.test');
  await inView(page, '#addServices').waitFor();
  let send = () => undefined as void;
  const sent = new Promise<void>((resolve) => (send = resolve));
  await page.route(/\.js$/, (route) => sent.then(() => route.continue()));
  await inView(page, '#addServices').click();
  await expect(loadingBar(page)).toBeVisible();
  send();
  await expect(page).toHaveURL(/agregar|asociar/);
  await expect(loadingBar(page)).toHaveCount(0);
});
