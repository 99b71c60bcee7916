import type { Page } from '@playwright/test';
import config from '../playwright.config';
import { findChromium, fullBrowsers } from '../tools/browsers';
import { expect, signInAtAuth0, signInHere, signOut, startAs, test } from './app';
import { checkStep, choosePackage, inView, openTab, pay, summaryStep } from './purchases';

/** Starts the browser with its back-forward cache, which keeps pages that were left, as customers' browsers do. */
test.use({
  launchOptions: {
    ...config.use?.launchOptions,
    executablePath: findChromium(fullBrowsers),
    ignoreDefaultArgs: ['--disable-back-forward-cache'],
  },
});

/**
 * Records whether the page's content is visible at the moment when the browser restores it from its cache. The returned
 * function tells what was recorded since its last call: null if the browser has loaded the page anew.
 */
async function watchReturns(page: Page): Promise<() => Promise<string | null>> {
  await page.addInitScript(() => {
    addEventListener('pageshow', ({ persisted }) => {
      if (!persisted) return;
      requestAnimationFrame(() => {
        const isSeen = document.elementFromPoint(100, 100)?.closest('ion-router-outlet > .ion-page');
        sessionStorage.setItem('returned', isSeen ? 'seen' : 'hidden');
      });
    });
  });
  return () =>
    page.evaluate(() => {
      const returned = sessionStorage.getItem('returned');
      sessionStorage.removeItem('returned');
      return returned;
    });
}

/** Goes back without waiting for a load event: a page from the cache doesn't load again. */
const goBack = (page: Page) => page.goBack({ waitUntil: 'commit' });

test.skip(!findChromium(fullBrowsers), 'No installed browser has a back-forward cache');

test.describe('the back button doesn’t show the page of a user who has signed out', { tag: '@phone' }, () => {
  test('in another browser tab', async ({ page, context }) => {
    const returned = await watchReturns(page);
    await startAs(page, 'bruno@kelda.test');
    await openTab(page, 'Facturación');
    await expect(inView(page, '#payBill')).toBeVisible();
    await page.goto('about:blank');
    await goBack(page);
    await expect(inView(page, '#payBill')).toBeVisible();
    expect(await returned()).toBe('seen');

    await page.goto('about:blank');
    const other = await context.newPage();
    await other.goto('/');
    await signOut(other);
    await goBack(page);
    await expect(page).toHaveURL('/ingresar');
    expect(await returned()).not.toBe('seen');
  });

  test('in the same browser tab, before the next user has signed in', async ({ page }) => {
    const returned = await watchReturns(page);
    await startAs(page, 'elena@kelda.test');
    await signOut(page);
    await signInHere(page, 'bruno@kelda.test');
    await openTab(page, 'Facturación');
    await expect(inView(page, '#payBill')).toBeVisible();
    await page.goto('about:blank');
    await goBack(page);
    // The browser may show the page from its cache, because the user whose data it contains is still signed in.
    await expect(inView(page, '#payBill')).toBeVisible();
    expect(await returned()).toBe('seen');
  });

  test.describe('at Auth0', () => {
    test.use({ auth0: true, country: 'SV' });

    test('in the same browser tab', async ({ page, sandbox }) => {
      const returned = await watchReturns(page);
      await signInAtAuth0(page, 'bruno');
      await openTab(page, 'Facturación');
      await expect(inView(page, '#payBill')).toBeVisible();
      // Go back while the sign-out is still in progress: the browser must not show the signed-in user's page again.
      sandbox.faults.add({ path: '/v2/logout', delay: 2000 });
      await signOut(page);
      await goBack(page);
      await expect(page).toHaveURL('/ingresar');
      expect(await returned()).not.toBe('seen');
    });
  });
});

test.describe('a payment on the bank’s page', { tag: '@phone' }, () => {
  test.use({ country: 'SV' });

  test('continues when the back button restores the app’s page from the cache', async ({ page, sandbox, request }) => {
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    await inView(page, 'kelda-choose-payment-method').getByRole('button', { name: 'PayPal' }).click();
    await expect(checkStep(page)).toContainText('Internet 1 GB');
    sandbox.faults.add({ path: '/processor/bank', delay: 2000, times: 1 });
    await pay(page);
    await page.waitForURL('**/processor/bank**');
    const bank = new URL(page.url());
    await goBack(page);
    await expect(inView(page, 'kelda-transaction-progress')).toContainText('Transacción en proceso');

    await page.goto(bank.href);
    const form = { order: bank.searchParams.get('order') ?? '', choice: 'pay' };
    await request.post(bank.pathname, { form, maxRedirects: 0 });
    await goBack(page);
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toHaveLength(1);
  });
});
