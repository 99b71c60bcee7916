/*
 * Checks that nothing of a customer remains in the browser once another one can use it. The tests
 * first make the app show and store as much as possible, including a payment whose outcome is
 * still open, then end or replace the session and search the screen and the browser's storage for
 * the customer's identifiers. The search leaves the app's page, so a test has to open the app
 * again before it goes on. Tabs in one browser context share their storage, which the tests with
 * two tabs rely on.
 */
import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/server';
import type { Customer } from '../sandbox/world/customers';
import { expect, openSecondTab, signedInUrl, signIn, signOut, startAs, test } from './app';
import { chooseCard, inView, openTab, pay, startBillPaymentWith, choosePaymentMethod } from './purchases';

/**
 * Enables analytics and in-app messages in the app's settings, although tests can't reach these services. Replaces
 * `fetch` in the page for this, because Playwright's routes would switch off the browser's cache.
 */
async function loseOutsideServices(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const { fetch } = window;
    window.fetch = async (input, init) => {
      // `fetch` accepts a string, a URL or a Request. `String()` would turn a Request into
      // "[object Request]", so its address is read from `url`.
      const address = String(input instanceof Request ? input.url : input);
      if (address.startsWith('https://cdn.segment.com/'))
        return Response.json({ integrations: { 'Segment.io': { apiKey: 'key' } } });
      const answer = await fetch(input, init);
      if (!address.endsWith('settings.json')) return answer;
      const services = { segmentWriteKey: 'key', brazeApiKey: 'key', BRAZE_SDK_ENDPOINT: 'braze.test' };
      // Spreads the real settings first, so that the added keys win over keys of the same name and
      // the other settings stay as they were.
      return Response.json({ ...(await answer.json()), ...services, releaseEnv: 'prod' });
    };
  });
}

async function readProfile(page: Page, user: string): Promise<void> {
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
  await page.getByText('Modificar perfil').click();
  // Waits for the user name to appear, so that the profile has loaded before a caller searches for
  // traces.
  await expect(inView(page, 'kelda-profile')).toContainText(user);
}

/** Pays a bill by card, and returns before the app knows the outcome. */
async function leavePayment(page: Page, sandbox: Sandbox): Promise<void> {
  // Has no `times`, so repeated questions about the payment's status are delayed by 30 seconds
  // too, and the outcome stays open while the test goes on.
  sandbox.faults.add({ path: '/status?', delay: 30_000 });
  await page.goto('/');
  await openTab(page, 'Facturación');
  await inView(page, '#payBill').click();
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await pay(page);
  // Waits for the charge in the sandbox, because leaving earlier could cancel the payment itself.
  // The length of 1 requires that the test has made no other charge before.
  await expect.poll(() => sandbox.state.charges).toHaveLength(1);
}

/**
 * Lists the places that still contain data of the customer: the screen, and everything that the browser stores. Opens
 * another page to read the browser's storage.
 */
async function tracesOf({ uuid, email = '', familyName, lines }: Customer, page: Page): Promise<string[]> {
  // Has to run before the page changes, since the navigation below discards the document.
  // `innerText` leaves out what is typed in input fields, so their values are collected
  // separately.
  const screen = await page.evaluate(() => [
    document.body.innerText,
    ...Array.from(document.querySelectorAll('input'), ({ value }) => value),
  ]);
  // An image on the app's own origin gives access to the same storage without starting the app,
  // which could otherwise change the data during the search.
  await page.goto('/favicon.svg');
  const numbers = lines.flatMap(({ account }) => [account.msisdn, account.billingAccountId]);
  return page.evaluate(
    async ({ marks, screen }) => {
      const places: Record<string, unknown> = {
        ...{ ...localStorage, ...sessionStorage },
        ...{ screen, cookies: document.cookie },
      };
      // Devices may keep the last user's id, to detect a change of user, and the user name, to fill in the sign-in
      // form.
      for (const kept of ['PREVIOUS_USER_UUID', 'simulated-secure-store/savedUsername']) delete places[kept];
      // Turns an IndexedDB request, which reports through events, into a promise. The handlers are
      // attached in the same turn as the request, so no event is missed.
      const settled = <T>(request: IDBRequest<T>) =>
        new Promise<T>((done, fail) => {
          request.onsuccess = () => done(request.result);
          request.onerror = () => fail(request.error);
        });
      // Opening a database without a version number keeps its present version. The connection is
      // closed after reading, because an open one would block the app from deleting or upgrading
      // the database.
      for (const { name = '' } of await indexedDB.databases()) {
        const database = await settled(indexedDB.open(name));
        for (const store of database.objectStoreNames)
          places[`${name} ${store}`] = await settled(database.transaction(store).objectStore(store).getAll());
        database.close();
      }
      for (const name of await caches.keys())
        for (const { url } of await (await caches.open(name)).keys())
          places[`cache ${url}`] = await (await caches.match(url))?.text();
      // Serialises the value so that marks deep inside nested records are found as plain text.
      // Null and undefined become an empty string, which matches nothing. Empty marks are filtered
      // out below, because each string contains the empty string: a customer without an email
      // would otherwise seem to be in all places.
      const holds = (value: unknown) => marks.some((mark) => JSON.stringify(value ?? '').includes(mark));
      return Object.keys(places).filter((place) => holds(places[place]));
    },
    { marks: [uuid, email, familyName, ...numbers].filter((mark): mark is string => Boolean(mark)), screen },
  );
}

for (const device of [undefined, 'android'] as const) {
  test.describe(`after a sign-out ${device ? 'on a phone' : 'in a browser'}`, { tag: '@phone' }, () => {
    // Allow the service worker in the browser, so that the test also searches the files that the worker stores.
    test.use({ device, serviceWorkers: device ? 'block' : 'allow' });

    test('the next customer finds no data of the previous one', async ({ page, sandbox }) => {
      const bruno = sandbox.state.customer('bruno');
      if (!bruno) throw new Error('Nobody is called bruno');
      // Has to precede the sign-in, because init scripts take effect on the next navigation.
      await loseOutsideServices(page);
      await signIn(page, 'bruno@kelda.test');
      await expect(page).toHaveURL(signedInUrl);
      await openTab(page, 'Facturación');
      await inView(page, '#onRecordClick0').click();
      await inView(page, 'kelda-account-statement').getByRole('button', { name: 'Ver PDF' }).click();
      await readProfile(page, 'bruno@kelda.test');
      // Proves that the search can find this customer. Without this check, the empty lists
      // expected later could also come from a search that finds nothing at all.
      expect(await tracesOf(bruno, page)).toContain('screen');
      await leavePayment(page, sandbox);
      // Makes sure that the open payment has left a record in storage, so that the sign-out has
      // something to delete.
      expect(await tracesOf(bruno, page)).toContain('untoldPayments');

      // The search has left the browser on the image, so the app has to start again before the
      // customer can sign out.
      await page.goto('/');
      await signOut(page);
      if (device) {
        // While the simulated device doesn't exist yet, this yields undefined, and the poll tries
        // again. `arrayContaining` accepts the three calls in any order and among others.
        const calls = () =>
          page.evaluate(() => window.keldaDevice?.calls.map(({ facility, call }) => `${facility} ${call}`));
        // Wait until the app has told the device to delete the user's data, because an app that is still starting does
        // so only after the sign-out.
        await expect
          .poll(calls)
          .toEqual(expect.arrayContaining(['engagement forget', 'files forgetOpened', 'segment reset']));
      }
      expect(await tracesOf(bruno, page)).toEqual([]);

      await signIn(page, 'ana@kelda.test');
      await expect(page).toHaveURL(signedInUrl);
      await readProfile(page, 'ana@kelda.test');
      // Searches again after the next customer's profile was shown, in case the app brings back
      // old data during a new sign-in.
      expect(await tracesOf(bruno, page)).toEqual([]);
    });
  });
}

test(
  'deletes the data of a customer whose session another browser tab replaces',
  { tag: '@phone' },
  async ({ page, context, sandbox }) => {
    const bruno = sandbox.state.customer('bruno');
    if (!bruno) throw new Error('Nobody is called bruno');
    // Stops just before the sign-in is submitted. The other tab can then start its own session
    // first, and the last click here replaces that session while the other tab is still open.
    await page.goto('/ingresar');
    await page.locator('#goToLogin').click();
    await page.locator('#user-text-field').fill('elena@kelda.test');
    await page.locator('#enterEmailPassButton').click();
    await page.locator('#password-input-field').fill('Kelda123!');
    const other = await context.newPage();
    await signIn(other, 'bruno@kelda.test');
    await expect(other).toHaveURL(signedInUrl);
    await leavePayment(other, sandbox);

    await page.locator('#enterOk').click();
    await expect(page).toHaveURL('/mis-servicios');
    // Loads the bills' address in the tab that lost its session. It has to end at the list of
    // services with the new customer's account, and not at the previous customer's bills.
    await other.goto('/movil/facturacion');
    await expect(other).toHaveURL('/mis-servicios');
    await expect(other.getByRole('button', { name: 'Prepago' })).toBeVisible();
    expect(await tracesOf(bruno, other)).toEqual([]);
  },
);

test.describe('in Colombia, where customers accept a payment in Nequi’s app', { tag: '@phone' }, () => {
  test.use({ country: 'CO' });

  test('a sign-out in another browser tab removes the data of a payment that waits for Nequi', async ({
    page,
    context,
    sandbox,
  }) => {
    const bruno = sandbox.state.customer('bruno');
    if (!bruno) throw new Error('Nobody is called bruno');
    await startAs(page, 'bruno');
    await startBillPaymentWith(page, 'Nequi');
    await inView(page, '#addNewNumber').check();
    await inView(page, '#phoneNumber').fill('300 555 7009');
    await inView(page, '#showVerifySection').click();
    await expect(inView(page, '#confirmAccount')).toBeVisible();
    // Signs out in a second tab of the same context while the first one waits. The first tab then
    // has to reach the sign-in page without a click of its own.
    await signOut(await openSecondTab(context));
    await expect(page).toHaveURL('/ingresar');
    expect(await tracesOf(bruno, page)).toEqual([]);
  });
});
