import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/server';
import { expect, startAs, test } from './app';
import { chooseCard, goBackToStart, inView, openTab, pay, payWith, waitingBar } from './purchases';

/** Milliseconds before each answer. */
const DELAY = 2500;

interface Seen {
  moments: { at: number; isFramed: boolean; isDark: boolean }[];
  /** How much of what was shown has moved, as the browser measures it. */
  shift: number;
}

/** Looks at the page twenty times a second, from its first moment. */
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

/** The frame stands before the first answer has come, and from then on always; nothing darkens it, and nothing jumps. */
function expectCalm({ moments, shift }: Seen): void {
  const first = moments.findIndex(({ isFramed }) => isFramed);
  expect(moments[first]?.at).toBeLessThan(DELAY);
  expect(moments.filter(({ isDark }) => isDark)).toEqual([]);
  // Between two drawings one page gives way to another.
  const gaps = moments.filter(({ isFramed }, index) => index > first && !isFramed && !moments[index - 1]?.isFramed);
  expect(gaps).toEqual([]);
  expect(shift).toBeLessThan(0.05);
}

test.describe('in Colombia, too', () => {
  test.use({ country: 'CO' });
  test('a start, a tab and the shop with slow answers', async ({ page, sandbox }) => walk(page, sandbox));
});
test('a start, a tab and the shop with slow answers', async ({ page, sandbox }) => walk(page, sandbox));

async function walk(page: Page, sandbox: Sandbox): Promise<void> {
  test.slow();
  const seen = await watch(page);
  const offer = page.getByRole('button', { name: /^Internet 1 GB/ }).locator('visible=true');
  await startAs(page, 'ana@kelda.test');
  // The next start knows the frame of this one.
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
  test(`help, menu and sign-out work while the first answers are slow: ${user}`, async ({ page, sandbox }) => {
    await startAs(page, user);
    await expect(page.getByRole('button', { name: 'Más', exact: true }).or(page.locator('#addServices'))).toBeVisible();
    sandbox.faults.add({ path: '/accounts', delay: 8000 });
    await page.reload();
    const menu = page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true');
    const signOut = page.getByRole('button', { name: 'CERRAR SESIÓN' });
    await menu.click();
    await expect(signOut).toBeVisible();
    // The account opens beneath the menu.
    if (user === 'ana') await expect(page).toHaveURL(/consumos/, { timeout: 20_000 });
    await signOut.click();
    await expect(page).toHaveURL('/ingresar');
  });

test('the page that was chosen in the menu stays when the account is there', async ({ page, sandbox }) => {
  await startAs(page, 'ana');
  await expect(page.getByRole('button', { name: 'Más', exact: true })).toBeVisible();
  sandbox.faults.add({ path: '/templates', delay: 4000 });
  await page.goto('/');
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').click();
  const answer = page.waitForResponse(/templates/);
  await page.getByRole('button', { name: 'Modificar perfil' }).click();
  await expect(page).toHaveURL('/perfil');
  await answer;
  // The account would open now.
  await page.waitForTimeout(500);
  await expect(page).toHaveURL('/perfil');
});

test('the page that was chosen in the menu stays when another account is there', async ({ page, sandbox }) => {
  await startAs(page, 'elena');
  await page.getByRole('button', { name: 'Prepago' }).click();
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
  sandbox.faults.add({ path: '/templates', delay: 4000 });
  await inView(page, '#openAccountsNoHeaderTitle').click();
  const answer = page.waitForResponse(/templates/);
  await page.locator('ion-modal').getByText('Hogar Triple').click();
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').click();
  await page.getByRole('button', { name: 'Modificar perfil' }).click();
  await expect(page).toHaveURL('/perfil');
  await answer;
  // The account would open now.
  await page.waitForTimeout(500);
  await expect(page).toHaveURL('/perfil');
  await page.goBack();
  await expect(page).toHaveURL('/mis-servicios');
});

test('the start after a paid bill keeps no room for what was owed', { tag: '@phone' }, async ({ page, sandbox }) => {
  const seen = await watch(page);
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  await inView(page, '#payBill').click();
  await payWith(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await pay(page);
  await inView(page, '#redirectToFactura').waitFor();
  const { shift } = await seen();
  sandbox.faults.add({ path: '/backend/', delay: DELAY });
  await goBackToStart(page);
  await expect(inView(page, 'kelda-billing-card')).toContainText('Tu factura está pagada.');
  expect((await seen()).shift - shift).toBeLessThan(0.05);
});

test('an account that is tapped twice while it is read opens once', async ({ page, sandbox }) => {
  await startAs(page, 'elena@kelda.test');
  const account = inView(page, '#openAccounts0');
  await account.waitFor();
  sandbox.faults.add({ path: '/templates', delay: 1000 });
  const asked: string[] = [];
  page.on('request', (request) => asked.push(request.url()));
  await account.dblclick();
  // By a key, too.
  await page.keyboard.press('Enter');
  await expect(waitingBar(page)).toBeVisible();
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await expect(page).toHaveURL(/\/movil\//);
  expect(asked.filter((address) => address.includes('/templates'))).toHaveLength(1);
});

test('a page whose script is long on its way after a tap is announced', async ({ page }) => {
  await startAs(page, 'elena@kelda.test');
  await inView(page, '#addServices').waitFor();
  let send = () => undefined as void;
  const sent = new Promise<void>((resolve) => (send = resolve));
  await page.route(/\.js$/, (route) => sent.then(() => route.continue()));
  await inView(page, '#addServices').click();
  await expect(waitingBar(page)).toBeVisible();
  send();
  await expect(page).toHaveURL(/agregar|asociar/);
  await expect(waitingBar(page)).toHaveCount(0);
});
