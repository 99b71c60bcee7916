import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/server';
import type { Customer } from '../sandbox/world/customers';
import { expect, openAnother, openSession, signIn, signOut, startAs, test } from './app';
import { chooseCard, inView, openTab, pay, payBillWith, payWith } from './purchases';

/** Analytics and engagement are on, and can't be reached. The browser's own cache works, as it doesn't with routes. */
async function loseOutsideServices(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const { fetch } = window;
    window.fetch = async (input, init) => {
      const address = String(input instanceof Request ? input.url : input);
      if (address.startsWith('https://cdn.segment.com/'))
        return Response.json({ integrations: { 'Segment.io': { apiKey: 'key' } } });
      const answer = await fetch(input, init);
      if (!address.endsWith('settings.json')) return answer;
      const services = { segmentWriteKey: 'key', brazeApiKey: 'key', BRAZE_SDK_ENDPOINT: 'braze.test' };
      return Response.json({ ...(await answer.json()), ...services, releaseEnv: 'prod' });
    };
  });
}

async function readProfile(page: Page, user: string): Promise<void> {
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').click();
  await page.getByText('Modificar perfil').click();
  await expect(inView(page, 'kelda-profile')).toContainText(user);
}

/** The end is yet to come when the app is closed. */
async function leavePayment(page: Page, sandbox: Sandbox): Promise<void> {
  sandbox.faults.add({ path: '/status?', delay: 30_000 });
  await page.goto('/');
  await openTab(page, 'Facturación');
  await inView(page, '#payBill').click();
  await payWith(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await pay(page);
  await expect.poll(() => sandbox.state.charges).toHaveLength(1);
}

/** Where a customer can be found: on the page, which is left then, and in all that the browser keeps. */
async function tracesOf({ uuid, email = '', familyName, lines }: Customer, page: Page): Promise<string[]> {
  const screen = await page.evaluate(() => [
    document.body.innerText,
    ...Array.from(document.querySelectorAll('input'), ({ value }) => value),
  ]);
  await page.goto('/favicon.svg');
  const numbers = lines.flatMap(({ account }) => [account.msisdn, account.billingAccountId]);
  return page.evaluate(
    async ({ marks, screen }) => {
      const places: Record<string, unknown> = {
        ...{ ...localStorage, ...sessionStorage },
        ...{ screen, cookies: document.cookie },
      };
      // What devices remember of their user: whether the next is another one, and the name to sign in with.
      for (const kept of ['PREVIOUS_USER_UUID', 'simulated-secure-store/savedUsername']) delete places[kept];
      const settled = <T>(request: IDBRequest<T>) =>
        new Promise<T>((done, fail) => {
          request.onsuccess = () => done(request.result);
          request.onerror = () => fail(request.error);
        });
      for (const { name = '' } of await indexedDB.databases()) {
        const database = await settled(indexedDB.open(name));
        for (const store of database.objectStoreNames)
          places[`${name} ${store}`] = await settled(database.transaction(store).objectStore(store).getAll());
        database.close();
      }
      for (const name of await caches.keys())
        for (const { url } of await (await caches.open(name)).keys())
          places[`cache ${url}`] = await (await caches.match(url))?.text();
      const holds = (value: unknown) => marks.some((mark) => JSON.stringify(value ?? '').includes(mark));
      return Object.keys(places).filter((place) => holds(places[place]));
    },
    { marks: [uuid, email, familyName, ...numbers].filter((mark): mark is string => Boolean(mark)), screen },
  );
}

for (const device of [undefined, 'android'] as const) {
  test.describe(`two customers follow each other ${device ? 'on a phone' : 'in a browser'}`, { tag: '@phone' }, () => {
    // The app's own worker keeps files, too.
    test.use({ device, serviceWorkers: device ? 'block' : 'allow' });

    test('and the second finds nothing of the first', async ({ page, sandbox }) => {
      const bruno = sandbox.state.customer('bruno');
      if (!bruno) throw new Error('Nobody is called bruno');
      await loseOutsideServices(page);
      await signIn(page, 'bruno@kelda.test');
      await expect(page).toHaveURL(openSession);
      await openTab(page, 'Facturación');
      await inView(page, '#onRecordClick0').click();
      await inView(page, 'kelda-account-statement').getByRole('button', { name: 'Ver PDF' }).click();
      await readProfile(page, 'bruno@kelda.test');
      expect(await tracesOf(bruno, page)).toContain('screen');
      await leavePayment(page, sandbox);
      expect(await tracesOf(bruno, page)).toContain('untoldPayments');

      await page.goto('/');
      await signOut(page);
      if (device) {
        const calls = () =>
          page.evaluate(() => window.keldaDevice?.calls.map(({ facility, call }) => `${facility} ${call}`));
        // Who signs out while the app is still starting has their files forgotten a moment later.
        await expect
          .poll(calls)
          .toEqual(expect.arrayContaining(['engagement forget', 'files forgetOpened', 'segment reset']));
      }
      expect(await tracesOf(bruno, page)).toEqual([]);

      await signIn(page, 'ana@kelda.test');
      await expect(page).toHaveURL(openSession);
      await readProfile(page, 'ana@kelda.test');
      expect(await tracesOf(bruno, page)).toEqual([]);
    });
  });
}

test(
  'who signs in after another tab has let somebody else in finds nothing of them',
  { tag: '@phone' },
  async ({ page, context, sandbox }) => {
    const bruno = sandbox.state.customer('bruno');
    if (!bruno) throw new Error('Nobody is called bruno');
    await page.goto('/ingresar');
    await page.locator('#goToLogin').click();
    await page.locator('#user-text-field').fill('elena@kelda.test');
    await page.locator('#enterEmailPassButton').click();
    await page.locator('#password-input-field').fill('Kelda123!');
    const other = await context.newPage();
    await signIn(other, 'bruno@kelda.test');
    await expect(other).toHaveURL(openSession);
    await leavePayment(other, sandbox);

    await page.locator('#enterOk').click();
    await expect(page).toHaveURL('/mis-servicios');
    await other.goto('/movil/facturacion');
    await expect(other).toHaveURL('/mis-servicios');
    await expect(other.getByRole('button', { name: 'Prepago' })).toBeVisible();
    expect(await tracesOf(bruno, other)).toEqual([]);
  },
);

test.describe('in Colombia, where Nequi asks its customers on the phone', { tag: '@phone' }, () => {
  test.use({ country: 'CO' });

  test('a sign-out in another tab leaves no trace of the payment that waits for Nequi', async ({
    page,
    context,
    sandbox,
  }) => {
    const bruno = sandbox.state.customer('bruno');
    if (!bruno) throw new Error('Nobody is called bruno');
    await startAs(page, 'bruno');
    await payBillWith(page, 'Nequi');
    await inView(page, '#addNewNumber').check();
    await inView(page, '#phoneNumber').fill('300 555 7009');
    await inView(page, '#showVerifySection').click();
    await expect(inView(page, '#confirmAccount')).toBeVisible();
    await signOut(await openAnother(context));
    await expect(page).toHaveURL('/ingresar');
    expect(await tracesOf(bruno, page)).toEqual([]);
  });
});
