import { expect, test } from './app';

const greeting = /Bienvenid/;

test('after a first visit the app opens without a connection', async ({ page, context }) => {
  await page.goto('/');
  const kept = () =>
    page.evaluate(async () => Boolean((await caches.match('/settings.json')) && (await caches.match('/index.html'))));
  await expect.poll(kept, { timeout: 45_000 }).toBe(true);
  await context.setOffline(true);
  await page.reload();
  await expect(page.getByText(greeting)).toBeVisible();
});

for (const lost of ['settings.json', 'assets/i18n/pa.json', 'main-*.js']) {
  test(`a start that loses ${lost} says so and can be tried again`, async ({ page, problems }) => {
    await page.route(`**/${lost}`, (route) => route.abort());
    await page.goto('/');
    const again = page.getByRole('button', { name: 'INTENTAR DE NUEVO' });
    await expect(again).toBeVisible();
    await page.unrouteAll();
    await again.click();
    await expect(page.getByText(greeting)).toBeVisible();
    problems.length = 0;
  });
}
