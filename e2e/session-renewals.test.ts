/*
 * Checks what a signed-in customer sees when the session must be renewed while the connection, the
 * back end or the clock misbehaves. The same two tests run for each way to open a session: the
 * table supplies the options, the sign-in, the path of the renewal request and the message after a
 * refusal. The hook signs in before the tests make tokens expire or add faults, so that these
 * can't disturb the sign-in. Each of the two tests clears its faults before it expects a recovery.
 * The last test stands apart, and shifts the browser's clock instead.
 */
import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/server';
import { signInByLine, expect, signInAtAuth0, startAs, test, reloadWithServiceWorker } from './app';
import { inView, openTab } from './purchases';

// The hook below reloads the page with a service worker, so the browser must be allowed to
// register one.
test.use({ serviceWorkers: 'allow' });

interface Way {
  options: Parameters<typeof test.use>[0];
  enter(page: Page, sandbox: Sandbox): Promise<void>;
  /** Path of the request that renews the session. */
  renewal: string;
  /** Message that the user sees when the renewal is refused. */
  refused: string;
}

const expired = 'Tu sesión ha caducado';
const ways: Record<string, Way> = {
  'a password': {
    options: {},
    enter: (page) => startAs(page, 'elena@kelda.test', { remembered: true }),
    renewal: '/auth/refresh-token',
    refused: expired,
  },
  'the line': {
    options: { country: 'CO' },
    enter: (page, sandbox) => signInByLine(page, sandbox, 'elena'),
    renewal: '/auth/refresh-token',
    refused: 'Tu Sesión ha expirado, Para continuar debes confirmar tus credenciales',
  },
  Auth0: {
    options: { country: 'SV', auth0: true },
    enter: (page) => signInAtAuth0(page),
    renewal: '/oauth/token',
    refused: expired,
  },
};

for (const [way, { options, enter, renewal, refused }] of Object.entries(ways)) {
  test.describe(`a session opened by ${way}`, { tag: '@phone' }, () => {
    test.use(options);

    const notice = (page: Page) => page.getByRole('alertdialog');
    const account = (page: Page) => inView(page, 'kelda-dashboard').getByRole('button', { name: 'Pospago' });
    const AFTER_ALL_ATTEMPTS = { timeout: 25_000 };

    test.beforeEach(async ({ page, sandbox }) => {
      await enter(page, sandbox);
      await reloadWithServiceWorker(page);
      await expect(account(page)).toBeVisible();
    });

    test('survives a lost connection, and continues when it returns', async ({ page, sandbox }) => {
      // Puts the stored expiry one millisecond into the past. Only the browser's copy changes: the
      // sandbox isn't told that the tokens have expired.
      await page.evaluate(() => localStorage.setItem('tokenexpiry', String(Date.now() - 1)));
      sandbox.faults.add({ path: '/backend/', drop: 'request' });
      await account(page).click();
      await expect(page.getByText('No tienes conexión a internet')).toBeVisible(AFTER_ALL_ATTEMPTS);
      // A lost connection must show its own message, and not the dialog that the other test
      // expects after a failed or refused renewal.
      await expect(notice(page)).toHaveCount(0);
      sandbox.faults.clear();
      // The account that was tapped offline opens once the connection returns.
      await expect(page).toHaveURL('/movil/facturacion', AFTER_ALL_ATTEMPTS);
    });

    test('survives a failing back end with a notice, and ends after a refusal', async ({ page, sandbox }) => {
      // Without `sessions`, the customer can still renew the session, as the recovery below shows.
      // The call with `sessions: true` further down makes the renewal fail for good.
      sandbox.expireTokens();
      sandbox.faults.add({ path: renewal, status: 500 });
      await account(page).click();
      await expect(notice(page)).toContainText('Sigues en tu cuenta.', AFTER_ALL_ATTEMPTS);
      await notice(page).getByRole('button', { name: 'REINTENTAR' }).click();
      // The second attempt to renew the session fails, too: the error message disappears and then appears again.
      await expect(notice(page)).toHaveCount(0);
      await expect(notice(page)).toContainText('Sigues en tu cuenta.', AFTER_ALL_ATTEMPTS);
      sandbox.faults.clear();
      await notice(page).getByRole('button', { name: 'REINTENTAR' }).click();
      await expect(notice(page)).toHaveCount(0);
      await account(page).click();
      await expect(page).toHaveURL('/movil/facturacion');

      sandbox.expireTokens({ sessions: true });
      await page.reload();
      await expect(page.getByText(refused)).toBeVisible();
    });
  });
}

test('asks to set a fast clock, and keeps the session', { tag: '@phone' }, async ({ page }) => {
  await page.addInitScript(() => {
    const now = Date.now;
    // The clock runs 2 × 3,600,000 ms, or two hours, fast. The original function is kept in `now`,
    // because a call of `Date.now` in here would call itself without end.
    Date.now = () => now() + 2 * 3_600_000;
  });
  await startAs(page, 'ana@kelda.test', { remembered: true });
  const notice = page.getByRole('alertdialog');
  await expect(notice).toContainText('Ajusta el reloj e intenta de nuevo.');
  await notice.getByRole('button', { name: 'OK' }).click();
  await openTab(page, 'Más');
  await expect(page.getByRole('heading', { name: 'Mis tarjetas' })).toBeVisible();
  await expect(notice).toHaveCount(0);
});
