/*
 * Follows the start of the app, from the first request until a visitor can use a page: which texts
 * and settings it loads, how early requests are used or repeated, what it shows if a script fails,
 * and how much it transfers. Routes, listeners, init scripts and sandbox faults only affect what
 * happens after they are set up, so the tests install them before the navigation that they are
 * meant for.
 */
import { readFile } from 'node:fs/promises';
import type { Request } from '@playwright/test';
import { expect, startAs, test, reloadWithServiceWorker } from './app';

test('loads the texts of its own country, and no others', async ({ page, sandbox }) => {
  const tables: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/i18n/')) tables.push(new URL(request.url()).pathname);
  });
  await page.goto('/');
  await expect(page).toHaveURL('/ingresar');
  await expect(page.locator('html')).toHaveAttribute('lang', 'es');
  await expect(page.locator('kelda-root')).not.toBeEmpty();
  // Waiting for this later request leaves time for a wrong table to be requested before the
  // comparison.
  await expect.poll(() => sandbox.requests.to('/api/app/configuration').length).toBeGreaterThan(0);
  expect(new Set(tables)).toEqual(new Set(['/assets/i18n/pa.json']));
});

test('serves another country from the same build with other settings', { tag: '@phone' }, async ({ page }) => {
  // Takes the settings of the finished build and replaces just the country, so `dist` must have
  // been built before.
  const settings = JSON.parse(await readFile('dist/settings.json', 'utf8')) as object;
  await page.route('**/settings.json', (route) => route.fulfill({ json: { ...settings, countryCode: 'GT' } }));
  // Start waiting before the navigation, because a request that is sent during `goto` would
  // otherwise be missed.
  const table = page.waitForRequest('**/assets/i18n/gt.json');
  await page.goto('/');
  await table;
  await expect(page).toHaveTitle(/Norvo|Kelda/);
});

for (const country of ['PA', 'CO'] as const) {
  test.describe(`in ${country}`, { tag: '@phone' }, () => {
    test.use({ country });

    test('requests the first page’s data while the scripts load', async ({ page, sandbox }) => {
      const asked = () => sandbox.requests.to('/configuration');
      await page.route('**/main-*.js', async (route) => {
        // Holds the main script back until both requests have arrived. If the main script had to
        // send them itself, this wait would time out, because the script isn't delivered until
        // then.
        await expect.poll(() => asked().length).toBe(2);
        await route.continue();
      });
      await page.goto('/ingresar');
      await expect(page.locator('#goToLogin')).toBeVisible();
      // Still two after the page is shown: the app has used the early answers instead of asking
      // again.
      expect(asked()).toHaveLength(2);
    });

    test('repeats failed early requests with the same headers', async ({ page, sandbox }) => {
      const asked: Request[] = [];
      page.on('request', (request) => asked.push(request));
      // One failure for each of the two early requests, so that the app's own repetitions succeed.
      sandbox.faults.add({ path: '/configuration', status: 500, times: 2 });
      await page.goto('/ingresar');
      await expect(page.locator('#goToLogin')).toBeVisible();
      for (const path of ['/api/app/configuration', '/api/login/configuration']) {
        const requests = () => asked.filter((request) => request.url().includes(path));
        await expect.poll(() => requests().length).toBe(2);
        // The listener records requests in the order in which they are sent, so the early one
        // comes first.
        const [early, own] = requests();
        expect(own?.headers()).toEqual(early?.headers());
      }
    });
  });
}

test.describe('with the service worker of an earlier visit', { tag: '@phone' }, () => {
  test.use({ serviceWorkers: 'allow' });

  test('opens the app as another user of the sandbox', async ({ page }) => {
    await startAs(page, 'ana');
    await reloadWithServiceWorker(page);
    await startAs(page, 'diego');
    await expect(page).toHaveURL(/\/residencial/);
  });
});

test('offers to try again if the script of the first page fails to load', { tag: '@phone' }, async ({ page }) => {
  await startAs(page, 'ana');
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
  await page.route('**/account-*.js', (route) => route.abort());
  await page.reload();
  const again = page.getByRole('button', { name: 'INTENTAR DE NUEVO' });
  await expect(again).toBeVisible();
  // Without this, the next attempt would be aborted as well.
  await page.unrouteAll();
  await again.click();
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
});

test.describe('in a browser from 2021', { tag: '@phone' }, () => {
  test.beforeEach(({ page }) =>
    page.addInitScript(() => {
      // Pairs of an object and the methods to delete from it. The init script runs before the
      // scripts of the page, so the app starts in a browser where, for example, `[].at` is
      // undefined.
      const missing: [object, string[]][] = [
        [Object, ['hasOwn']],
        [Array.prototype, ['at', 'findLast', 'findLastIndex']],
        [String.prototype, ['at']],
      ];
      for (const [type, names] of missing) for (const name of names) Reflect.deleteProperty(type, name);
    }),
  );

  test('opens an account', async ({ page }) => {
    await startAs(page, 'ana');
    await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
  });

  test('asks for an update if the browser can’t run the app', async ({ page, problems }) => {
    await page.route('**/main-*.js', (route) => route.fulfill({ contentType: 'text/javascript', body: 'new syntax' }));
    await page.goto('/');
    await expect(page.getByText('Tu navegador es muy antiguo')).toBeVisible();
    await expect(page.getByText('Revisa tu conexión')).toBeHidden();
    // Empties the fixture's own array in place; assigning a new array would leave the old one
    // filled.
    problems.length = 0;
  });
});

test('loads at most 225 kB before a new visitor can start to sign in', { tag: '@phone' }, async ({ page }) => {
  await page.addInitScript(() => {
    // Marks the moment when the button first appears, and then stops, so there is a single mark.
    // It observes `document` because the body may not exist yet when an init script runs.
    new MutationObserver((_changes, observer) => {
      if (!document.querySelector('#goToLogin')) return;
      performance.mark('usable');
      observer.disconnect();
    }).observe(document, { childList: true, subtree: true });
  });
  await page.goto('/ingresar');
  await page.locator('#goToLogin').click();
  await expect(page.locator('#user-text-field')).toBeVisible();
  const bytes = await page.evaluate(() => {
    // A request counts if it started before the mark, even if it ended later: with a mark at 900
    // ms, a file requested at 850 ms counts in full. Without a mark, `Infinity` makes all requests
    // count.
    const usable = performance.getEntriesByName('usable')[0]?.startTime ?? Infinity;
    const loaded = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')];
    return (loaded as PerformanceResourceTiming[])
      .filter(({ startTime }) => startTime < usable)
      .reduce((sum, { transferSize }) => sum + transferSize, 0);
  });
  // Fewer than 120 kB would mean that some files were not counted, because even an empty app is larger.
  expect(bytes).toBeGreaterThan(120_000);
  expect(bytes).toBeLessThan(225_000);
});
