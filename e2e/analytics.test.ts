/*
 * Checks the analytics events of a whole purchase while the library's settings are held back until
 * after the sign-in. Routes replace the analytics service, collect what the app sends and release
 * the settings on demand. The test then looks up events by name and compares their visitor,
 * campaign and pages.
 */
import { expect, signIn, test } from './app';
import { choosePackage, pay, choosePaymentMethod, summaryStep } from './purchases';

interface SentEvent {
  event?: string;
  anonymousId: string;
  properties: Record<string, unknown>;
  context: { campaign?: object };
}

test(
  'sends events with the campaign and the previous page, even if the analytics library loads late',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    const events: SentEvent[] = [];
    let connect: () => void = () => undefined;
    // The executor runs at once, so connect already holds the real resolve function when the next
    // line runs.
    const connected = new Promise<void>((resolve) => (connect = resolve));
    // The analytics hosts have another origin than the app, so the browser would withhold their
    // answers without this header.
    const headers = { 'access-control-allow-origin': '*' };
    await page.route('**/settings.json', async (route) => {
      // Fetch the real settings and add the key to them, so that all other settings stay as they
      // are.
      const settings = (await (await route.fetch()).json()) as object;
      await route.fulfill({ json: { ...settings, segmentWriteKey: 'key' } });
    });
    await page.route('https://cdn.segment.com/**', async (route) => {
      await connected;
      await route.fulfill({ headers, json: { integrations: { 'Segment.io': { apiKey: 'key' } } } });
    });
    await page.route('https://api.segment.io/**', async (route) => {
      events.push(route.request().postDataJSON() as SentEvent);
      await route.fulfill({ headers, json: {} });
    });

    await page.goto('/?utm_source=correo&utm_campaign=verano');
    await expect(page).toHaveURL('/ingresar');
    await signIn(page, 'ana@kelda.test');
    await expect.poll(() => sandbox.requests.to('/templates')).not.toEqual([]);
    // The app also sends its visitor id to its own back end. For example, 'anonId=ab-12&x=1' gives
    // 'ab-12', and the events must carry the same id.
    const visitor = /anonId=([\w-]+)/.exec(sandbox.requests.to('/templates')[0].url)?.[1];
    connect();
    await choosePackage(page, 'Internet 1 GB');
    await choosePaymentMethod(page, 'Saldo');
    await pay(page);
    await expect(summaryStep(page)).toBeVisible();

    const sent = (name: string) => events.find(({ event }) => event === name);
    await expect.poll(() => sent('Order Completed Displayed')).toBeDefined();
    // The sign-in came before the settings were released, so this event has to be kept until then.
    // The campaign comes from the first address, which the app has left since.
    expect(sent('Login Succeeded')).toMatchObject({
      anonymousId: visitor,
      context: { campaign: { source: 'correo', name: 'verano' } },
    });
    expect(sent('Payment Info Loaded')?.properties).toMatchObject({
      prev_screen: '/movil/Compras',
      screen_path: '/movil/Compras/paquete-inicio',
    });
    for (const name of ['Checkout Started', 'Checkout Attempted', 'Order Completed Displayed']) {
      expect(sent(name)?.properties).toMatchObject({ payment_method_suggested: 'not_available' });
    }
  },
);
