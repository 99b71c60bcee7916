import { expect, startAs, test } from './app';

test.describe('what the web server sends along', { tag: '@phone' }, () => {
  test('keeps a script within the page from running, and a flow sees it', async ({ page, problems }) => {
    await page.goto('/ingresar');
    await page.evaluate(() => {
      const script = document.createElement('script');
      script.textContent = 'document.title = "ran"';
      document.body.append(script);
    });
    await expect.poll(() => problems.splice(0).join()).toContain('Content Security Policy');
    await expect(page).not.toHaveTitle('ran');
  });

  test('keeps other pages from framing a purchase', async ({ page, baseURL, problems }) => {
    await startAs(page, 'ana@kelda.test');
    await expect(page.getByText('Saldo principal')).toBeVisible();
    // Of the same site: its frames would have the session.
    await page.goto('/backend/pages/norvo');
    await page.evaluate((app) => {
      const frame = document.createElement('iframe');
      frame.src = `${app}/movil/compras`;
      document.body.append(frame);
    }, baseURL);
    await expect.poll(() => problems.splice(0).join()).toContain('frame-ancestors');
    await expect(page.frameLocator('iframe').locator('kelda-root')).toHaveCount(0);
  });
});

test('a return from a bank opens, though its order has a dot in its number', { tag: '@phone' }, async ({ page }) => {
  const answer = await page.goto('/status/mobile/packets/subscribers/65000101/po/2027.123');
  expect(answer?.status()).toBe(200);
  await expect(page).toHaveURL('/ingresar');
});
