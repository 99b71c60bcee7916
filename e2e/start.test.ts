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

test('other settings make the same build another country’s app', async ({ page }) => {
  const settings = JSON.parse(await readFile('dist/settings.json', 'utf8')) as object;
  await page.route('**/settings.json', (route) => route.fulfill({ json: { ...settings, countryCode: 'GT' } }));
  const table = page.waitForRequest('**/assets/i18n/gt.json');
  await page.goto('/');
  await table;
  await expect(page).toHaveTitle(/Norvo|Kelda/);
});
