/*
 * Checks in a real browser what the server's answers allow: an inserted inline script, a page that
 * frames the app, and an address that looks like a file name. The first two tests expect the
 * browser's complaint in `problems`, and take it out of that list while they wait for it.
 */
import { expect, startAs, test } from './app';

test.describe('the headers of the web server', { tag: '@phone' }, () => {
  test('block a script that was inserted into a page, and report it as a problem', async ({ page, problems }) => {
    await page.goto('/ingresar');
    await page.evaluate(() => {
      const script = document.createElement('script');
      script.textContent = 'document.title = "ran"';
      document.body.append(script);
    });
    // `splice(0)` empties the list at each poll, so a poll sees just what arrived since the one
    // before.
    await expect.poll(() => problems.splice(0).join()).toContain('Content Security Policy');
    await expect(page).not.toHaveTitle('ran');
  });

  test('block other pages from framing a purchase', async ({ page, baseURL, problems }) => {
    await startAs(page, 'ana@kelda.test');
    await expect(page.getByText('Saldo principal')).toBeVisible();
    // Frame the app in another page of the same site: in a page of another site, the frame would have no session that
    // could be misused.
    await page.goto('/backend/pages/norvo');
    // The callback runs in the browser, where the test's variables don't exist, so the address is
    // passed as an argument.
    await page.evaluate((app) => {
      const frame = document.createElement('iframe');
      frame.src = `${app}/movil/compras`;
      document.body.append(frame);
    }, baseURL);
    await expect.poll(() => problems.splice(0).join()).toContain('frame-ancestors');
    // A count of 0 would also hold before the frame has loaded, so the report must be awaited
    // first.
    await expect(page.frameLocator('iframe').locator('kelda-root')).toHaveCount(0);
  });
});

test('opens a return link from a bank whose order number contains a dot', { tag: '@phone' }, async ({ page }) => {
  const answer = await page.goto('/status/mobile/packets/subscribers/65000101/po/2027.123');
  expect(answer?.status()).toBe(200);
  await expect(page).toHaveURL('/ingresar');
});
