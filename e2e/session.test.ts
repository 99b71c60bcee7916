/*
 * Checks how long a session lasts, and what remains of it: renewals shared by many requests and by
 * several tabs, browsers without usable storage, expired sessions, reloads, and sign-outs followed
 * by another user. The tests act on the page, change the sandbox's tokens and faults behind it,
 * and then compare the visible result with the requests that the sandbox has recorded. Order
 * matters in them: scripts that change the browser are added before the first page opens, and
 * recorded requests are awaited or cleared before the part that counts them.
 */
import type { Page } from '@playwright/test';
import { expect, signIn, signOut, test } from './app';
import { checkStep, choosePackage, pay, choosePaymentMethod, summaryStep } from './purchases';

/** Number of widgets on the first page that request a balance. */
const cards = 6;

test('renews a token that expires during many requests once, and repeats them', async ({ page, sandbox }) => {
  await signIn(page, 'ana@kelda.test', undefined, { remembered: true });
  // Wait for all six requests of the sign-in before the record is cleared. A late one would
  // otherwise be counted with those of the reload.
  await expect.poll(() => sandbox.requests.to('/balance').length).toBe(cards);
  sandbox.requests.clear();
  // The delay of 500 ms keeps the first six requests open until the last has been sent. The fault
  // ends after these six, so the repeated requests are answered without delay.
  sandbox.faults.add({ path: '/balance', delay: 500, times: cards });
  let underWay = 0;
  page.on('request', (request) => {
    // The tokens expire as the sixth request leaves. The repeated requests raise the count to 7
    // and beyond, which no longer equals 6, so the new tokens aren't expired again.
    if (request.url().includes('/balance') && ++underWay === cards) sandbox.expireTokens();
  });
  await page.reload();

  const answers = (path: string) => sandbox.requests.to(path).map(({ status }) => status);
  // Builds six times 200 followed by six times 401. The recorded answers are sorted before the
  // comparison, because their order of arrival doesn't matter: each of the six requests must be
  // refused once and then succeed once.
  const expected = [200, 401].flatMap((status) => Array<number>(cards).fill(status));
  await expect.poll(() => answers('/balance').sort()).toEqual(expected);
  // Six refusals must lead to a single renewal, not to six.
  expect(answers('/auth/refresh-token')).toEqual([200]);
});

test.describe('with a second browser tab', { tag: '@phone' }, () => {
  test.beforeEach(async ({ page, sandbox }) => {
    await signIn(page, 'elena@kelda.test', undefined, { remembered: true });
    // Wait for the page's last request. If it were sent after a test has expired the tokens, it would renew them too
    // early.
    await expect.poll(() => sandbox.requests.to('/users/me')).toHaveLength(1);
  });

  test('renews an expired token once for both tabs', async ({ page, context, sandbox }) => {
    // A page of the same context shares its storage and locks with the first page, as a second tab
    // of one browser does.
    const other = await context.newPage();
    sandbox.expireTokens();
    // The renewal takes two seconds, which leaves the other tab time to find the expired token
    // while the first renewal is still under way.
    sandbox.faults.add({ path: '/auth/refresh-token', delay: 2000 });
    await Promise.all([page.reload(), other.goto('/mis-servicios')]);
    for (const tab of [page, other]) await expect(tab.getByRole('button', { name: 'Pospago' })).toBeVisible();
    expect(sandbox.requests.to('/auth/refresh-token')).toHaveLength(1);
  });

  test('renews the token soon, even if the other tab froze during its renewal', async ({ page, context, sandbox }) => {
    const frozen = await context.newPage();
    await frozen.goto('/mis-servicios');
    await frozen.evaluate(() => {
      // Takes the lock with a callback whose promise never settles, so this tab never gives it
      // back. The promise of the request isn't returned, because `evaluate` would then wait for it
      // without end.
      const turn = navigator.locks.request('kelda-session-renewal', () => new Promise(() => undefined));
      // Another tab can steal the lock, which rejects this promise. The empty handler keeps that
      // from becoming an unhandled rejection.
      turn.catch(() => undefined);
    });
    sandbox.expireTokens();
    await page.reload();
    await expect(page.getByRole('button', { name: 'Pospago' })).toBeVisible({ timeout: 20_000 });
  });
});

/**
 * Fills `localStorage` to the last character. It starts with pieces of 1,048,576 characters and
 * halves the piece whenever one no longer fits: 524,288, 262,144 and so on down to 1. Half of 1 is
 * rounded down to 0, and the empty piece ends the loop. The count also rises after a failure, so
 * the names of the keys may have gaps.
 */
const fillStorage = () => {
  let piece = 'x'.repeat(1 << 20);
  for (let count = 0; piece; count++) {
    try {
      localStorage.setItem(`left-by-others-${count}`, piece);
    } catch {
      piece = piece.slice(0, piece.length >> 1);
    }
  }
};
/**
 * Makes the mere access to a storage throw, before any method of it is called. Code that only
 * guards `setItem` or `getItem`, but reads `window.localStorage` outside of its `try`, fails here.
 */
const forbidStorage = () => {
  const forbidden = {
    get: () => {
      throw new DOMException('Forbidden by the flow', 'SecurityError');
    },
  };
  for (const name of ['localStorage', 'sessionStorage', 'indexedDB']) Object.defineProperty(window, name, forbidden);
};

test.describe('in a browser that stores nothing', { tag: '@phone' }, () => {
  for (const [why, prepare] of [
    ['its storage is full', fillStorage],
    ['it forbids access to its storage', forbidStorage],
  ] as const) {
    test(`lets a customer sign in and buy if ${why}`, async ({ page }) => {
      // The script runs before the page's own scripts, but only in documents opened from now on,
      // so it must be added before the sign-in opens the first one.
      await page.addInitScript(prepare);
      await signIn(page, 'ana@kelda.test');
      await choosePackage(page, 'Internet 1 GB');
      await choosePaymentMethod(page, 'Saldo');
      await expect(checkStep(page)).toContainText('Saldo de recargas');
      await pay(page);
      await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    });
  }

  test.describe('with Auth0', () => {
    test.use({ auth0: true, country: 'SV' });

    test('shows an error instead of opening Auth0’s page, from which the browser couldn’t return', async ({ page }) => {
      await page.addInitScript(forbidStorage);
      await page.goto('/ingresar');
      await page.locator('#goToLogin').click();
      await expect(page.getByText('Tu ingreso no ha sido posible')).toBeVisible();
    });
  });
});

for (const { way, close, tag } of [
  { way: 'its button', close: (page: Page) => page.getByRole('button', { name: 'CERRAR' }).click(), tag: '@phone' },
  { way: 'the browser’s back button', close: (page: Page) => page.goBack(), tag: '@desktop' },
])
  test(
    `explains that the session has expired, and leads to the sign-in if ${way} closes the message`,
    { tag },
    async ({ page, sandbox }) => {
      await signIn(page, 'elena@kelda.test');
      await expect(page).toHaveURL(/mis-servicios/);
      // The sessions end as well, so the reload can't simply renew the tokens and go on.
      sandbox.expireTokens({ sessions: true });
      await page.reload();

      await expect(page.getByRole('alertdialog')).toContainText('Tu sesión ha caducado');
      await close(page);
      // Whichever way the message is closed, the user name is already filled in.
      await expect(page.locator('#user-text-field')).toHaveValue('elena@kelda.test');
    },
  );

test.describe('in a country whose mobile network signs users in', { tag: '@phone' }, () => {
  test.use({ country: 'CO' });

  test('ignores a link with an unrequested sign-in code, even if another browser tab has started a sign-in', async ({
    page,
    context,
    sandbox,
  }) => {
    // Holds the answer back for 30 seconds, so that the first tab's sign-in is still unfinished
    // when the second tab opens the link.
    sandbox.faults.add({ path: '/oauth/v2/authorize', delay: 30_000 });
    await page.goto('/ingresar');
    // Start to wait before the click, because the request could otherwise be sent before anybody
    // listens for it.
    const leaving = page.waitForRequest('**/oauth/v2/authorize?**');
    await page.getByRole('button', { name: 'Ingresar con tu línea móvil' }).click();
    await leaving;
    const other = await context.newPage();
    // Wait until the network is idle. The check below proves that no sign-in was sent, which would
    // mean little if the page hadn't had the time to send one.
    await other.goto('/ingresar?code=foreign', { waitUntil: 'networkidle' });
    await expect(other.locator('#goToLogin')).toBeVisible();
    expect(sandbox.requests.to('/auth/login')).toEqual([]);
  });
});

test('keeps the session after a reload at any address, and returns to its page', async ({ page }) => {
  await signIn(page, 'elena@kelda.test', undefined, { remembered: true });
  await page.getByRole('button', { name: 'Pospago' }).click();
  await expect(page).toHaveURL('/movil/facturacion');
  // An entry with one address must stay there, since `shown` falls back to `opened`. An entry with
  // two must lead to the second: `/residencial/servicios`, for example, ends at `/mis-servicios`.
  for (const [opened, shown = opened] of [
    ['/mis-servicios'],
    ['/movil/consumos'],
    ['/movil/mas'],
    ['/movil/facturacion/pago-verificar', '/movil/facturacion'],
    ['/residencial/servicios', '/mis-servicios'],
    ['/ingresar', '/mis-servicios'],
    ['/no-hay-tal-pagina', '/mis-servicios'],
    ['/', '/mis-servicios'],
  ] as const) {
    await page.goto(opened);
    // The address is passed as the message of the assertion, so that a failure tells which entry
    // of the list it belongs to.
    await expect(page, opened).toHaveURL(shown);
    await expect(page.getByRole('button', { name: 'Mi perfil' }).last(), opened).toBeVisible();
  }
});

test.describe('after a sign-out, the next user doesn’t see the previous user’s account', { tag: '@phone' }, () => {
  for (const [why, prepare] of [
    [
      'refuses access to its database',
      () => {
        // The replacement throws at once instead of returning a request that fails later, so an
        // error handler on the request would never see it.
        IDBFactory.prototype.open = () => {
          throw new DOMException('Refused by the flow', 'SecurityError');
        };
      },
    ],
    [
      'can’t clear its database',
      () => {
        // Here the database opens as usual, and only the attempt to empty a store fails. What the
        // previous user left may therefore still be in it.
        IDBObjectStore.prototype.clear = () => {
          throw new DOMException('Full, by the flow', 'UnknownError');
        };
      },
    ],
  ] as const) {
    test(`even if the browser ${why}`, async ({ page }) => {
      await page.addInitScript(prepare);
      await signIn(page, 'elena@kelda.test');
      await page.getByRole('button', { name: 'Pospago' }).click();
      await signOut(page);
      // The next user must not see the previous user's account.
      await signIn(page, 'hugo@kelda.test');
      await expect(page.locator('kelda-header:visible')).toContainText('Hugo');
      // This was the previous user's page. The new user has to be led to the list of services
      // instead of seeing that account.
      await page.goto('/movil/facturacion');
      await expect(page).toHaveURL('/mis-servicios');
    });
  }
});

test('keeps only values that outlive a session at a sign-out, and greets the next user by their own name', async ({
  page,
}) => {
  await signIn(page, 'elena@kelda.test', undefined, { remembered: true });
  await page.getByRole('button', { name: 'Pospago' }).click();
  await expect(page).toHaveURL('/movil/facturacion');
  // Stands for a key that the app doesn't know. The exact list below doesn't contain it, so a
  // sign-out must remove unknown keys, too, and not just a fixed set.
  await page.evaluate(() => localStorage.setItem('left-by-a-library', 'elena'));
  await signOut(page);

  // The default sort compares character codes, so the key in capitals comes first. A new key that
  // should survive a sign-out must be added here in that order.
  expect(await page.evaluate(() => Object.keys(localStorage).sort())).toEqual([
    'PREVIOUS_USER_UUID',
    'browserHistory',
    'deviceID',
    'rememberCheck',
    'savedUsername',
    'zendesk_help_object',
  ]);
  await page.goto('/movil/facturacion');
  await expect(page).toHaveURL('/ingresar');
  await signIn(page, 'hugo@kelda.test');
  await expect(page.locator('kelda-header:visible')).toContainText('Hugo');
  await expect(page.getByText('Elena')).toHaveCount(0);
});
