import { existsSync } from 'node:fs';
import { type Page, expect, test } from '@playwright/test';
import { siteHeaders } from '../tools/site-headers';

const site = 'https://kelda.test';
const storeLink = 'market://details?id=com.norvo.Kelda';

/** Tells what it was asked to draw. */
const processorLibrary = `
  const draw = (kind) => ({ createForm: (...args) => { document.body.dataset.form = [kind, ...args].join(' ') } });
  window.Bancard = { Cards: draw('card'), Checkout: draw('checkout') };`;

/** Serves the package's own pages; they need no back end. */
async function serve(page: Page): Promise<void> {
  const headers = siteHeaders({});
  await page.route(`${site}/**`, (route) => {
    const { pathname } = new URL(route.request().url());
    if (pathname === '/') return route.fulfill({ contentType: 'text/html', body: 'la app' });
    if (pathname === '/settings.json') return route.fulfill({ json: { allowedStoreLinks: [storeLink] } });
    if (pathname.startsWith('/assets/')) return route.fulfill({ body: processorLibrary });
    const file = `public${pathname}`;
    return existsSync(file) ? route.fulfill({ path: file, headers }) : route.fulfill({ status: 404 });
  });
}

test.skip(({ viewport }) => (viewport?.width ?? 0) > 769, 'They look the same everywhere');
test.beforeEach(async ({ page }) => {
  await serve(page);
  // As on the oldest phones that run the app.
  await page.addInitScript(() => Reflect.deleteProperty(URL, 'canParse'));
});

const library = `${site}/assets/bancard/bancard-checkout-2.1.0.js`;
for (const [what, query, form] of [
  [
    'a card registration',
    { action: library, banCardProcessId: 'p1', bancardPayType: 'bancard' },
    'card bancardIframeId p1 ',
  ],
  [
    'a payment',
    { action: library, banCardProcessId: 'p1', bancardPayType: 'bancardAsync' },
    'checkout bancardIframeId p1 ',
  ],
  ['a window without its process', { action: library }, 'checkout bancardIframeId 123 '],
  ['a library of another site', { action: library.replace('kelda.test', 'kelda.test.evil.test') }, undefined],
  ['another file of the folder', { action: `${site}/assets/bancard/../other.js` }, undefined],
] as const) {
  test(`the card processor's page, asked for ${what}: ${form ?? 'no form'}`, async ({ page }) => {
    await page.clock.install();
    await page.goto(`${site}/public/bancard.html?${new URLSearchParams(query)}`, { waitUntil: 'networkidle' });
    await page.clock.runFor(2000);
    expect(await page.evaluate(() => document.body.dataset['form'])).toBe(form);
  });
}

test('the captive page waits for a session and then opens the app', async ({ page }) => {
  await page.goto(`${site}/captive.html`);
  await expect(page.getByAltText('Cargando')).toBeVisible();
  const app = await page.context().newPage();
  await serve(app);
  await app.goto(site);
  await app.evaluate(() => localStorage.setItem('IdToken', 'token'));
  await expect(page.getByText('la app')).toBeVisible();
});

for (const [link, opens] of [
  [storeLink, true],
  [storeLink.toLowerCase(), false],
  ['https://evil.test/', false],
] as const) {
  test(`the update page ${opens ? 'opens' : 'does not open'} ${link}`, async ({ page }) => {
    const asked: string[] = [];
    const session = await page.context().newCDPSession(page);
    await session.send('Page.enable');
    session.on('Page.frameRequestedNavigation', ({ url }) => asked.push(url));
    // It asks for the store by itself, perhaps before it has loaded; then the browser never says that it has.
    const query = new URLSearchParams({ open: link, store: 'A' });
    await page.goto(`${site}/update.html?${query}`, { waitUntil: 'commit' });
    await expect(page.getByAltText('download')).toHaveAttribute('src', /playstore/);
    await page.getByRole('button').click();
    if (opens) await expect.poll(() => asked).toContain(link);
    else await page.waitForLoadState('networkidle');
    expect(asked.includes(link)).toBe(opens);
  });
}
