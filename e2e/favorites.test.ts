/*
 * Checks how a customer fills free slots with favourite numbers in two countries, and how two
 * others show the numbers or sell them. The expected numbers come from the sandbox's customers, so
 * the page is compared with the data that it is served from. The log of requests shows that
 * neither a double click nor a lost answer sends a number twice.
 */
import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';
import { inView, openTab, submitWithEnter } from './purchases';

const favorites = (page: Page) => inView(page, 'kelda-favorite-number');

for (const [country, tag, told] of [
  ['BO', '@phone', 'Ya puedes llamar sin límites'],
  ['GT', '@desktop', 'Tu número favorito ha sido añadido'],
] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test('adds a favourite number once, even if the answer is lost', { tag }, async ({ page, sandbox }) => {
      const carla = sandbox.state.customer('carla')?.lines[0];
      const [ana = '', elena = ''] = ['ana', 'elena'].map(
        (user) => sandbox.state.customer(user)?.lines[0].account.displayId,
      );
      // As long as a real number, so its length can't be the reason for the refusal. It appears in
      // sentNumbers, so the server is what refuses it.
      const wrong = '1'.repeat(ana.length);
      const sentNumbers = () =>
        sandbox.requests
          .to('/favorites/')
          .filter(({ method }) => method === 'POST')
          .map(({ body }) => JSON.parse(body).favoriteNumber);
      // Carla already has one favourite, so three slots leave two free: one for Ana's number and
      // one for Elena's. Set this before the sign-in, so that the app loads it.
      if (carla?.favorites) carla.favorites.slots = 3;
      await startAs(page, 'carla@kelda.test');
      await openTab(page, 'Servicios');

      await inView(page, '#configureNumber').first().click();
      await inView(page, '#phoneNo').fill(wrong);
      await inView(page, '#favoritosDataThirdPartyContinueBtn').click();
      await expect(inView(page, '#msisdnDesc')).not.toBeEmpty();
      await inView(page, '#phoneNo').fill(ana);
      await inView(page, '#favoritosDataThirdPartyContinueBtn').dblclick();
      await expect(page.getByText(told)).toBeVisible();
      await expect(favorites(page)).toContainText(ana);
      expect(sentNumbers()).toEqual([wrong, ana]);

      // No first() here: just one slot is free now, and the click would fail if two buttons were
      // left.
      await inView(page, '#configureNumber').click();
      await inView(page, '#phoneNo').fill(elena);
      sandbox.faults.add({ path: '/favorites/', method: 'POST', drop: 'answer' });
      await submitWithEnter(inView(page, '#phoneNo'));
      await expect(page.getByText('Tu número favorito ha sido añadido')).toBeVisible();
      await expect(favorites(page)).toContainText(elena);
      await expect(inView(page, '#configureNumber')).toHaveCount(0);
      expect(sentNumbers()).toEqual([wrong, ana, elena]);
      // Skip the number that Carla had from the start.
      expect(carla?.favorites?.numbers.slice(1)).toEqual([ana, elena]);
    });
  });
}

for (const [country, tag] of [
  ['PA', '@desktop'],
  ['CO', '@phone'],
] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test('shows favourite numbers, and sells them to customers without', { tag }, async ({ page, sandbox }) => {
      await startAs(page, 'carla@kelda.test');
      await openTab(page, 'Servicios');
      await expect(favorites(page)).toContainText(sandbox.state.customer('bruno')?.lines[0].account.displayId ?? '');
      await expect(inView(page, '#configureNumber')).toHaveCount(0);
      // Remove Carla's session from the browser, or the next sign-in would start inside it.
      await page.context().clearCookies();
      await page.evaluate(() => localStorage.clear());

      await startAs(page, 'bruno@kelda.test');
      await openTab(page, 'Servicios');
      await inView(page, 'kelda-activation-card').getByRole('button').click();
      await expect(inView(page, 'kelda-recharge-type')).toContainText('100 minutos');
    });
  });
}
