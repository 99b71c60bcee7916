/*
 * Tests static pages that work without the app: the card processor's page, the captive page and
 * the update page. `serve` answers each request to the site from the `public` folder or with small
 * replacements, so neither a back end nor the processor's library is needed. The tests then
 * observe effects that leave no visible trace, such as the form that was requested or the address
 * that the page tried to open. Each browser tab needs its own call of `serve`, because routes
 * belong to one page.
 */
import { existsSync } from 'node:fs';
import { type Page, expect, test } from '@playwright/test';
import { siteHeaders } from '../tools/site-headers';

const site = 'https://kelda.test';
const storeLink = 'market://details?id=com.norvo.Kelda';

/** Script that replaces the card processor's library, and records which form the page has asked it to draw. */
const processorLibrary = `
  const draw = (kind) => ({ createForm: (...args) => { document.body.dataset.form = [kind, ...args].join(' ') } });
  window.Bancard = { Cards: draw('card'), Checkout: draw('checkout') };`;

/** Serves the static pages of the build, which need no back end. */
async function serve(page: Page): Promise<void> {
  const headers = siteHeaders({});
  await page.route(`${site}/**`, (route) => {
    const { pathname } = new URL(route.request().url());
    // A short text takes the place of the app, by which the test of the captive page recognises
    // that the app was opened.
    if (pathname === '/') return route.fulfill({ contentType: 'text/html', body: 'la app' });
    if (pathname === '/settings.json') return route.fulfill({ json: { allowedStoreLinks: [storeLink] } });
    // Answer every path below `/assets/` with the script, even the wrong `/assets/other.js`. If no
    // form is drawn for it, the page has refused the address, and not merely failed to load it.
    if (pathname.startsWith('/assets/')) return route.fulfill({ body: processorLibrary });
    const file = `public${pathname}`;
    return existsSync(file) ? route.fulfill({ path: file, headers }) : route.fulfill({ status: 404 });
  });
}

// A missing viewport counts as width 0, so the tests run in that case too.
test.skip(({ viewport }) => (viewport?.width ?? 0) > 769, 'The pages look the same in every window');
test.beforeEach(async ({ page }) => {
  await serve(page);
  // The oldest phones that run the app lack `URL.canParse`.
  await page.addInitScript(() => Reflect.deleteProperty(URL, 'canParse'));
});

const library = `${site}/assets/bancard/bancard-checkout-2.1.0.js`;
// The expected text joins the kind of form and the arguments of `createForm` with blanks. It ends
// with a blank because the last argument joins to nothing. Undefined means that no form was
// requested, since the data attribute is then never set.
for (const [what, query, form] of [
  [
    'a card registration',
    { action: library, banCardProcessId: 'p1', bancardPayType: 'bancard' },
    'card bancardIframeId p1 ',
  ],
  [
    'a card payment',
    { action: library, banCardProcessId: 'p1', bancardPayType: 'bancardAsync' },
    'checkout bancardIframeId p1 ',
  ],
  ['an address without a process id', { action: library }, 'checkout bancardIframeId 123 '],
  ['a library from another site', { action: library.replace('kelda.test', 'kelda.test.evil.test') }, undefined],
  ['a file outside the library’s folder', { action: `${site}/assets/bancard/../other.js` }, undefined],
] as const) {
  test(`the card processor's page, opened for ${what}, draws ${form ?? 'no form'}`, async ({ page }) => {
    await page.clock.install();
    await page.goto(`${site}/public/bancard.html?${new URLSearchParams(query)}`, { waitUntil: 'networkidle' });
    // Run the page's timers for two simulated seconds, so that a form drawn with a delay is there,
    // and a missing one is really missing.
    await page.clock.runFor(2000);
    expect(await page.evaluate(() => document.body.dataset['form'])).toBe(form);
  });
}

test('the captive page opens the app once another browser tab has a session', async ({ page }) => {
  await page.goto(`${site}/captive.html`);
  await expect(page.getByAltText('Cargando')).toBeVisible();
  // A page of the same context shares its local storage with the first one, as two tabs of one
  // browser do. `beforeEach` has served just the first.
  const app = await page.context().newPage();
  await serve(app);
  await app.goto(site);
  await app.evaluate(() => localStorage.setItem('IdToken', 'token'));
  await expect(page.getByText('la app')).toBeVisible();
});

// The link must match the allowed one exactly: written in lower case, it differs in the K of the
// name and stays closed.
for (const [link, opens] of [
  [storeLink, true],
  [storeLink.toLowerCase(), false],
  ['https://evil.test/', false],
] as const) {
  test(`the update page ${opens ? 'opens' : 'does not open'} ${link}`, async ({ page }) => {
    const asked: string[] = [];
    // The browser can't load a `market:` address, so the page's own address wouldn't show the
    // attempt. The DevTools protocol reports each requested navigation, once its page events are
    // enabled and before the page is opened.
    const session = await page.context().newCDPSession(page);
    await session.send('Page.enable');
    session.on('Page.frameRequestedNavigation', ({ url }) => asked.push(url));
    // Don't wait for the page's load event, because it never comes if the page opens the app store before.
    const query = new URLSearchParams({ open: link, store: 'A' });
    await page.goto(`${site}/update.html?${query}`, { waitUntil: 'commit' });
    await expect(page.getByAltText('download')).toHaveAttribute('src', /playstore/);
    await page.getByRole('button').click();
    if (opens) await expect.poll(() => asked).toContain(link);
    else await page.waitForLoadState('networkidle');
    // For a link that must stay closed there is no event to wait for, which is why the branch
    // above waits for a quiet network before this final check.
    expect(asked.includes(link)).toBe(opens);
  });
}
