/*
 * Checks how the app behaves when hours or days pass while it stays open. The tests drive two
 * sides: the browser's simulated clock, and the sandbox, whose state, tokens and request log they
 * read and change. A test in the first group starts with `startWithClock`, changes something at
 * the back end or cuts the connection, and then calls `beAway`, whose return makes the app look at
 * the age of its data. The last test stands apart: its clock doesn't jump, but runs ahead of the
 * server's from the start.
 */
import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/server';
import { expect, signIn, startAs, test } from './app';
import {
  checkStep,
  choosePackage,
  choosePaymentMethod,
  inView,
  openTab,
  openTopUps,
  pay,
  summaryStep,
} from './purchases';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

/** Opens the app with tokens that stay valid while the test moves the browser's clock. */
async function startWithClock(page: Page, sandbox: Sandbox, user: string): Promise<void> {
  // Install the clock before the app is opened, so that the app's first timestamps and timers
  // already come from it.
  await page.clock.install();
  // The division turns milliseconds into seconds: 30 days are 2,592,000. A test that skips a whole
  // day therefore doesn't run into expired tokens by accident.
  sandbox.state.tokens.lifetime = (30 * DAY) / 1000;
  await startAs(page, user);
}

/** Leaves the app in the background for some milliseconds. */
async function beAway(page: Page, time: number): Promise<void> {
  // Tell the page that it is hidden, because a headless browser doesn't do that.
  const setHidden = (isHidden: boolean) =>
    page.evaluate((hidden) => {
      // Without `configurable`, the second call couldn't define the property again, and the page
      // would stay hidden.
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);
  await setHidden(true);
  // `fastForward` fires each due timer at most once, like a device that wakes from sleep, whereas
  // `runFor` would run every tick of the time between.
  await page.clock.fastForward(time);
  await setHidden(false);
}

test.describe('when the user returns to the app', { tag: '@phone' }, () => {
  test('loads a bill anew after half an hour, and keeps a typed amount', async ({ page, sandbox }) => {
    await startWithClock(page, sandbox, 'bruno@kelda.test');
    await openTab(page, 'Facturación');
    await inView(page, '#payPartial').check();
    const typed = inView(page, '#partialAmount');
    await typed.pressSequentially('12.5');
    const bill = sandbox.state.customer('bruno')?.lines[0].bill;
    // Change the bill at the sandbox alone. The app can show the new amount only if it requests
    // the bill again.
    if (bill) bill.paid = 10;
    sandbox.requests.clear();
    // The first return comes after 20 minutes, which is under the half hour, and the second after
    // 40, which is over it. Two requests in total thus prove that the first return loaded nothing.
    await beAway(page, 20 * MINUTE);
    await beAway(page, 20 * MINUTE);
    await expect(inView(page, '#billAmount')).toHaveText('B/. 20.00');
    await expect(typed).toBeFocused();
    await expect(typed).toHaveValue('12.5');
    // The tab's two cards about bills have sent one request each, because they were old only at the second return.
    expect(sandbox.requests.to('/invoices')).toHaveLength(2);
  });

  test('shows the day of an old balance while there is no connection', async ({ page, sandbox, context }) => {
    await startWithClock(page, sandbox, 'ana@kelda.test');
    const balance = inView(page, 'kelda-hybrid-balance');
    await expect(balance).toContainText(/Actualizado \d\d:\d\d/);
    await context.setOffline(true);
    await beAway(page, DAY);
    // A day later the time alone would mislead, so the label must put a day and a word before it.
    // The shorter pattern of the check above doesn't match that form.
    await expect(balance).toContainText(/Actualizado \d\d \S+, \d\d:\d\d/);
    await context.setOffline(false);
    // Let the app's timers run for five seconds, because the page's clock decides when the app
    // tries again.
    await page.clock.runFor(5000);
    await expect(balance).toContainText(/Actualizado \d\d:\d\d/);
  });

  test('keeps the offers and a typed top-up while there is no connection', async ({ page, sandbox, context }) => {
    await startWithClock(page, sandbox, 'ana@kelda.test');
    await openTopUps(page);
    await inView(page, 'kelda-recargas').getByText('Otro monto').click();
    const typed = inView(page, '#amount');
    await typed.pressSequentially('12.5');
    await context.setOffline(true);
    await beAway(page, 40 * MINUTE);
    await expect(page.getByText('No tienes conexión')).toBeVisible();
    await expect(typed).toHaveValue('12.5');
    // Forget the requests made so far, so that the count below covers just what follows the
    // reconnection.
    sandbox.requests.clear();
    await context.setOffline(false);
    await page.clock.runFor(5000);
    await expect.poll(() => sandbox.requests.to('/availableoffers').length).toBe(1);
    await expect(typed).toHaveValue('12.5');
  });

  test('tells them that the session has ended', async ({ page, sandbox }) => {
    await startWithClock(page, sandbox, 'elena@kelda.test');
    await expect(page.getByRole('button', { name: 'Pospago' })).toBeVisible();
    // End the sessions too. Expiring the tokens alone isn't enough for this message, as the
    // purchase in the last test shows.
    sandbox.expireTokens({ sessions: true });
    await beAway(page, DAY);
    await expect(page.getByRole('alertdialog')).toContainText('Tu sesión ha caducado');
  });
});

test('sells a package on a phone whose clock runs two hours ahead', { tag: '@phone' }, async ({ page, sandbox }) => {
  // Two hours are added to the real time of the test's process, while the sandbox keeps the real
  // time. An app that judged a token's age by comparing its own clock with the server's would be
  // wrong by 120 minutes.
  await page.clock.install({ time: Date.now() + 120 * MINUTE });
  await signIn(page, 'ana@kelda.test', undefined, { remembered: true });
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  // The tokens end but the session doesn't, so the purchase must go through without another
  // sign-in.
  sandbox.expireTokens();
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Saldo');
  await expect(checkStep(page)).toContainText('Saldo de recargas');
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
});
