/*
 * Checks how the app starts, pays and recovers when the connection or single answers fail. Losses
 * come in three kinds: the browser goes offline and knows it, requests are aborted while the
 * browser still believes it is online, or the back end answers with an error. After a loss the app
 * is expected to say so once and to load the missing parts by itself, whereas errors of the back
 * end and failed starts wait for a tap. Tests that go offline first let the service worker take
 * over, and load the page that they start from.
 */
import type { Page } from '@playwright/test';
import { expect, signedInUrl, signInAtAuth0, startAs, test, reloadWithServiceWorker } from './app';
import { checkStep, chooseCard, choosePackage, openTab, pay, choosePaymentMethod, summaryStep } from './purchases';

const greeting = /Bienvenid/;

test.use({ serviceWorkers: 'allow' });

test('opens the app without a connection after a first visit', { tag: '@phone' }, async ({ page, context }) => {
  test.slow();
  await page.goto('/');
  // Runs inside the page. It lists the files that this visit has loaded and looks up each one in
  // the caches. `caches.match` gives undefined for a missing file, so a single gap makes the
  // result false.
  const isKept = async () => {
    const loaded = performance.getEntriesByType('resource').map(({ name }) => name);
    // Ignore the scripts of outside services, because the service worker doesn't store them.
    const own = loaded.filter((name) => /\.(js|css|json)$/.test(name) && !name.includes('/backend/'));
    // Adds two files to those that were loaded, so that the check doesn't depend on the start page
    // alone.
    const needed = ['/index.html', '/assets/imgs/menu-list-imgs/pq-rs.png', ...own];
    return (await Promise.all(needed.map((address) => caches.match(address)))).every(Boolean);
  };
  // A timeout of 0 removes the poll's own limit. The test's time limit, which `test.slow()`
  // triples, still ends the wait.
  await expect.poll(() => page.evaluate(isKept), { timeout: 0 }).toBe(true);
  await context.setOffline(true);
  await page.reload();
  await expect(page.getByText(greeting)).toBeVisible();
});

test('opens the app without a connection, even if only a part of it was stored', async ({ page, context }) => {
  test.slow();
  await page.goto('/');
  await page.evaluate(() => navigator.serviceWorker.ready);
  // Reloads once the worker is active, so that the page is served through it before the connection
  // goes.
  await page.reload();
  await context.setOffline(true);
  const worker = await context.newPage();
  const hasStopped = async () => {
    // The Angular service worker answers this address itself with a report on its state, so the
    // page opens offline as well. The test goes on once the report mentions `initializeFully`.
    await worker.goto('/ngsw/state');
    return worker.getByText('initializeFully').count();
  };
  await expect.poll(hasStopped, { timeout: 40_000 }).toBeGreaterThan(0);
  await page.reload();
  await expect(page.getByText(greeting)).toBeVisible();
});

/**
 * Counts visible sentences, because pages that the customer has left can stay in the document.
 * Several cards can fail on one page, so a count of 1 shows that they share one message.
 */
const sentence = (page: Page) => page.getByText('No tienes conexión a internet').locator('visible=true');
const retries = (page: Page) => page.getByRole('button', { name: /INTENTAR DE NUEVO/ }).locator('visible=true');

test('mentions a lost connection once on each page, and loads the missing parts when it returns', async ({
  page,
  context,
}) => {
  await startAs(page, 'ana@kelda.test');
  await reloadWithServiceWorker(page);
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
  await context.setOffline(true);
  // Opens both tabs for the first time while offline, so that neither has its data yet. No retry
  // button may appear, because the app is to recover without a tap.
  for (const tab of ['Más', 'Compras'] as const) {
    await openTab(page, tab);
    await expect(sentence(page)).toHaveCount(1);
    await expect(retries(page)).toHaveCount(0);
  }
  await context.setOffline(false);
  await expect(page.getByRole('button', { name: /^Internet 1 GB/ })).toBeVisible();
  await expect(sentence(page)).toHaveCount(0);
  // Goes back to the first of the two tabs, which has to recover too although it was hidden when
  // the connection returned.
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Mis tarjetas' })).toBeVisible();
  await expect(sentence(page)).toHaveCount(0);
});

test('notices that the connection is back, even if the browser never reported its loss', async ({ page }) => {
  // Aborts the requests for two cards while the browser stays online. No event tells the app about
  // the loss or the return, so it has to learn both from its own requests.
  await page.route(/\/(balances|lending)\b/, (route) => route.abort());
  await startAs(page, 'ana@kelda.test');
  await expect(sentence(page)).toHaveCount(1);
  await page.unrouteAll();
  await expect(page.getByText('Saldo principal')).toBeVisible();
  await expect(page.getByText('Crédito disponible')).toBeVisible();
  await expect(sentence(page)).toHaveCount(0);
});

test('loads the code of missing cards once a network without internet works again', async ({ page }) => {
  // Many browsers never load a script again whose `import()` has failed once, so none may fail.
  const failedImports: string[] = [];
  // Listens from before the start, so that no failed script is missed. Scripts under `/backend/`
  // belong to outside services and don't count.
  page.on('requestfailed', (request) => {
    if (request.resourceType() === 'script' && !request.url().includes('/backend/')) failedImports.push(request.url());
  });
  await startAs(page, 'ana@kelda.test');
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
  // Breaks the network after the first page has loaded, so the code of the next tab's cards is
  // still to come. The browser reports itself as online, as it does on a wifi without internet.
  await page.route('**/*', (route) => route.abort());
  await openTab(page, 'Más');
  await expect(sentence(page)).toHaveCount(1);
  await expect(retries(page)).toHaveCount(0);
  await page.unrouteAll();
  await expect(page.getByRole('heading', { name: 'Mis tarjetas' })).toBeVisible();
  await expect(sentence(page)).toHaveCount(0);
  // An empty list shows that the app waited for a working network before it imported the cards'
  // code, instead of trying and failing.
  expect(failedImports).toEqual([]);
});

test('shows an error in each card that the back end fails, and loads all of them at one tap', async ({
  page,
  sandbox,
}) => {
  // Without `times`, these faults last until `clear()`, so repeated requests of the app fail as
  // well and the errors stay on the screen.
  sandbox.faults.add({ path: '/balances', status: 500 });
  sandbox.faults.add({ path: '/lending/', status: 500 });
  await startAs(page, 'ana@kelda.test');
  await expect(page.getByText('En este momento no podemos obtener tu saldo')).toBeVisible();
  await expect(page.getByText('No podemos obtener su información de crédito')).toBeVisible();
  await expect(page.locator('.kelda-alert')).toHaveCount(0);
  sandbox.faults.clear();
  // Taps one of the buttons. That none remains afterwards shows that the tap has also reloaded the
  // other card.
  await retries(page).first().click();
  await expect(retries(page)).toHaveCount(0);
  await expect(page.getByText('Saldo principal')).toBeVisible();
});

test('loads the payment methods, and the page of the chosen one, once the connection returns', async ({
  page,
  context,
}) => {
  await startAs(page, 'ana');
  await reloadWithServiceWorker(page);
  await openTab(page, 'Compras');
  const offer = page.getByRole('button', { name: /^Internet 1 GB/ });
  await expect(offer).toBeVisible();
  // The first loss hits the list of payment methods, and the second one, below, the page of the
  // chosen method. Each page has to recover by itself before the next step can work.
  await context.setOffline(true);
  await offer.click();
  await expect(sentence(page)).toHaveCount(1);
  await context.setOffline(false);
  await expect(page.getByRole('button', { name: /^Tarjeta/ })).toBeVisible();
  await expect(sentence(page)).toHaveCount(0);
  await context.setOffline(true);
  await choosePaymentMethod(page, 'Tarjeta');
  await expect(sentence(page)).toHaveCount(1);
  await context.setOffline(false);
  await chooseCard(page, '1111');
  await expect(checkStep(page)).toBeVisible();
});

for (const method of ['Saldo', 'Tarjeta']) {
  test(
    `refuses a payment with ${method} at once without a connection`,
    { tag: '@phone' },
    async ({ page, context, sandbox }) => {
      await startAs(page, 'ana');
      await reloadWithServiceWorker(page);
      await choosePackage(page, 'Internet 1 GB');
      await choosePaymentMethod(page, method);
      if (method === 'Tarjeta') await chooseCard(page, '1111');
      // The check has to be on the screen before the connection goes, or the test would meet a
      // page that fails to load instead of a refused payment.
      await expect(checkStep(page)).toBeVisible();
      await context.setOffline(true);
      await pay(page);
      await expect(sentence(page)).toHaveCount(1);
      await context.setOffline(false);
      await expect(sentence(page)).toHaveCount(0);
      // The refused payment must not be sent later, when the connection is back. The count of 1
      // after the second press confirms this, since a late first payment would make it 2.
      expect(sandbox.state.charges).toEqual([]);
      await pay(page);
      await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
      expect(sandbox.state.charges).toHaveLength(1);
    },
  );
}

// The stars stand for the changing part of a built file's name, so `main-*.js` matches a name such
// as `main-ABC123.js`.
for (const lost of ['start-page-*.js', 'settings.json', 'assets/i18n/pa.json', 'main-*.js']) {
  test(`offers to try again if ${lost} can’t be loaded at the start`, { tag: '@phone' }, async ({ page, problems }) => {
    await page.route(`**/${lost}`, (route) => route.abort());
    await page.goto('/');
    const again = page.getByRole('button', { name: 'INTENTAR DE NUEVO' });
    await expect(again).toBeVisible();
    // Lifts the block before the tap, so that the second attempt can succeed.
    await page.unrouteAll();
    await again.click();
    await expect(page.getByText(greeting)).toBeVisible();
    // Empties the list of collected problems, because this test makes a file fail on purpose.
    problems.length = 0;
  });
}

test('offers to load an account again if its template fails', { tag: '@phone' }, async ({ page, sandbox }) => {
  // Lasts until `clear()`. The app has to offer a button here, since an error of the back end,
  // unlike a lost connection, brings no sign of when to try again.
  sandbox.faults.add({ path: '/templates', status: 500 });
  await startAs(page, 'ana');
  await expect(page.getByText('Hubo un error')).toBeVisible();
  sandbox.faults.clear();
  await page.getByRole('button', { name: 'REINTENTAR' }).click();
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
});

const openVerification = async (page: Page) => {
  await openTab(page, 'Consumos');
  await page.getByRole('button', { name: 'Verificar documento' }).locator('visible=true').click();
};
/**
 * Takes the address first and the page later, so that rows of the table can hold an address or a
 * series of clicks in the same form.
 */
const openFromAddress = (path: string) => (page: Page) => page.goto(path);
/**
 * `answer` matches the requests to abort, and `shown` selects an element that appears once the
 * page has its data.
 */
const readingPages: [
  name: string,
  user: string,
  answer: RegExp,
  open: (page: Page) => Promise<unknown>,
  shown: string,
][] = [
  ['the users of a business', 'fabio', /\/roles$/, openFromAddress('/usuarios'), 'text=Marco Díaz'],
  ['privacy settings', 'ana', /\/privacy/, openFromAddress('/privacidad'), 'kelda-switch'],
  ['deleting the user', 'ana', /\/deletedetails/, openFromAddress('/perfil/borrar-usuario'), '#onDeleteAccount'],
  [
    'linking an account',
    'ana',
    /\/secondary-account-link\//,
    openFromAddress('/agregar-servicios'),
    '#onMovilClickBtn',
  ],
  ['verifying a document', 'oscar', /\/verificationmethods/, openVerification, 'text=Con una foto'],
  ['entering another number', 'ana', /\/recipients/, (page) => page.locator('#thirdPartyStartBtn').click(), '#phoneNo'],
];
for (const [name, user, answer, open, shown] of readingPages)
  test(`loads the page for ${name} once the connection returns`, async ({ page }) => {
    await startAs(page, `${user}@kelda.test`);
    // Waits for the end of the sign-in, so that neither the aborted requests nor the next
    // navigation can disturb it.
    await page.waitForURL(signedInUrl);
    // Aborts just the matching requests, so the page's own code still loads and the missing data
    // is what the app has to fetch again.
    await page.route(answer, (route) => route.abort());
    await open(page);
    await expect(sentence(page)).toHaveCount(1);
    await expect(retries(page)).toHaveCount(0);
    await page.unrouteAll();
    await expect(page.locator(shown).locator('visible=true')).toBeVisible();
    await expect(sentence(page)).toHaveCount(0);
  });

test.describe('in a country that uses Auth0', { tag: '@phone' }, () => {
  test.use({ auth0: true, country: 'SV' });

  test('signs out without a connection, and stays in the app', async ({ page, context }) => {
    await signInAtAuth0(page);
    await reloadWithServiceWorker(page);
    await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
    const signOut = page.getByRole('button', { name: 'CERRAR SESIÓN' });
    // Waits for the button while still online, so that the loss affects the sign-out and not the
    // loading of the profile.
    await expect(signOut).toBeVisible();
    await context.setOffline(true);
    await signOut.click();
    await expect(page).toHaveURL('/ingresar');
    await context.setOffline(false);
    await page.locator('#goToLogin').click();
    // The password field shows that the customer has to sign in anew. A session left at Auth0
    // could let the customer in without a password.
    await expect(page.getByLabel('Contraseña')).toBeVisible();
  });
});

// `as const` keeps the countries as literal types, so that `test.use` accepts the options.
for (const [page, options, button] of [
  ["Auth0's", { auth0: true, country: 'SV' }, '#goToLogin'],
  ["the mobile network's", { country: 'CO' }, '#hePhoneLoginNotCurrentCountry'],
] as const)
  test.describe(`a sign-in on ${page} page`, { tag: '@phone' }, () => {
    test.use(options);

    test('doesn’t open that page while the connection is lost', async ({ page, context, sandbox }) => {
      sandbox.state.mobileNetworkUser = undefined;
      await page.goto('/');
      await page.evaluate(() => navigator.serviceWorker.ready);
      await page.reload();
      await page.locator(button).click();
      // Shows that the button leaves the app while there is a connection. Without this, the last
      // check would also pass for a button that does nothing.
      await expect(page).not.toHaveURL('/ingresar');
      await page.goto('/ingresar');
      await expect(page.locator(button)).toBeVisible();
      await context.setOffline(true);
      await page.locator(button).click();
      await expect(sentence(page)).toBeVisible();
      await expect(page).toHaveURL('/ingresar');
    });
  });
