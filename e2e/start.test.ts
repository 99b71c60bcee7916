import { readFile } from 'node:fs/promises';
import { expect, test } from './app';

test('the first page speaks as its country does, and fetches that table alone', async ({ page, sandbox }) => {
  const tables: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/i18n/')) tables.push(new URL(request.url()).pathname);
  });
  await page.goto('/');
  await expect(page).toHaveURL('/ingresar');
  await expect(page.locator('html')).toHaveAttribute('lang', 'es');
  await expect(page.locator('kelda-root')).not.toBeEmpty();
  await expect.poll(() => sandbox.requests.to('/api/app/configuration').length).toBeGreaterThan(0);
  expect(new Set(tables)).toEqual(new Set(['/assets/i18n/pa.json']));
});

test('other settings make the same build another country’s app', { tag: '@phone' }, async ({ page }) => {
  const settings = JSON.parse(await readFile('dist/settings.json', 'utf8')) as object;
  await page.route('**/settings.json', (route) => route.fulfill({ json: { ...settings, countryCode: 'GT' } }));
  const table = page.waitForRequest('**/assets/i18n/gt.json');
  await page.goto('/');
  await table;
  await expect(page).toHaveTitle(/Norvo|Kelda/);
});

test('a first visit needs at most 260 kB until the way to sign in can be used', { tag: '@phone' }, async ({ page }) => {
  await page.addInitScript(() => {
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
    const usable = performance.getEntriesByName('usable')[0]?.startTime ?? Infinity;
    const loaded = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')];
    return (loaded as PerformanceResourceTiming[])
      .filter(({ startTime }) => startTime < usable)
      .reduce((sum, { transferSize }) => sum + transferSize, 0);
  });
  // A lower figure than that of an empty app would mean that something was not counted.
  expect(bytes).toBeGreaterThan(120_000);
  expect(bytes).toBeLessThan(260_000);
});
