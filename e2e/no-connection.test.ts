import { expect, startAs, test, withServiceWorker } from './app';
import { check, chooseCard, choosePackage, inView, openTab, pay, payWith, result } from './purchases';

const greeting = /Bienvenid/;

test.use({ serviceWorkers: 'allow' });

test('after a first visit the app opens without a connection', { tag: '@phone' }, async ({ page, context }) => {
  test.slow();
  await page.goto('/');
  const isKept = async () => {
    const loaded = performance.getEntriesByType('resource').map(({ name }) => name);
    // The scripts of outside services do without.
    const own = loaded.filter((name) => /\.(js|css|json)$/.test(name) && !name.includes('/backend/'));
    const needed = ['/index.html', '/assets/imgs/menu-list-imgs/pq-rs.png', ...own];
    return (await Promise.all(needed.map((address) => caches.match(address)))).every(Boolean);
  };
  await expect.poll(() => page.evaluate(isKept), { timeout: 0 }).toBe(true);
  await context.setOffline(true);
  await page.reload();
  await expect(page.getByText(greeting)).toBeVisible();
});

test('cards that a lost connection keeps away come with it, whether asked for or not', async ({ page, context }) => {
  await startAs(page, 'ana@kelda.test');
  await withServiceWorker(page);
  await expect(page.getByText('Consumo de internet')).toBeVisible();
  await context.setOffline(true);
  await openTab(page, 'Más');
  const again = inView(page, 'kelda-widget-slot').getByRole('button', { name: 'INTENTAR DE NUEVO' });
  // The first card that is missing asks for all: none may be on its way any more.
  await expect(inView(page, 'kelda-widget-card')).toHaveCount(0);
  await again.click();
  await expect(again).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByText('Mis tarjetas')).toBeVisible();
  await expect(again).toHaveCount(0);
});

for (const method of ['Saldo', 'Tarjeta']) {
  test(
    `without a connection nothing is paid, and that is said at once: ${method}`,
    { tag: '@phone' },
    async ({ page, context, sandbox }) => {
      await startAs(page, 'ana');
      await withServiceWorker(page);
      await choosePackage(page, 'Internet 1 GB');
      await payWith(page, method);
      if (method === 'Tarjeta') await chooseCard(page, '1111');
      await expect(check(page)).toBeVisible();
      await context.setOffline(true);
      await pay(page);
      await expect(check(page)).toContainText('No tienes conexión a internet.');
      await context.setOffline(false);
      await pay(page);
      await expect(result(page)).toContainText('¡Compra exitosa!');
      expect(sandbox.state.charges).toHaveLength(1);
    },
  );
}

for (const lost of ['start-page-*.js', 'settings.json', 'assets/i18n/pa.json', 'main-*.js']) {
  test(`a start that loses ${lost} says so and can be tried again`, { tag: '@phone' }, async ({ page, problems }) => {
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
