/*
 * Catches what the app sends to the monitoring service, provokes one error and one failing call,
 * and searches the reports for them. The settings are given an account on their way to the page,
 * since without one the app loads no monitoring script, as the second test checks. The reports
 * pile up in one list, so the final checks see everything sent from the start on.
 */
import { expect, startAs, test } from './app';

const cors = { 'access-control-allow-origin': '*' };
/** Answer of the monitoring service to the first report. It says which other reports the app has to send. */
const wishes = {
  app: { agents: [{ entityGuid: 'a' }], nrServerTime: Date.now() },
  err: 1,
  ins: 1,
  st: 0,
  sr: 0,
  log: 0,
};
const secrets = ['eyJhbGciOi', '4000 0000 0000 0002', 'Kelda123!', 'one-time'];

test(
  'reports each call and error to the monitoring service once, without secrets',
  { tag: '@phone' },
  async ({ page, problems }) => {
    const reports: string[] = [];
    // Joins the list afresh at each call, so that polling notices reports that arrived in the
    // meantime.
    const sent = () => reports.join('\n');
    await page.route('**/settings.json', async (route) => {
      const settings = (await (await route.fetch()).json()) as object;
      const account = { newRelicAccountId: '1', newRelicApplicationId: '2', newRelicLicenseKey: 'key' };
      await route.fulfill({ json: { ...settings, ...account } });
    });
    await page.route('https://bam.nr-data.net/**', async (route) => {
      // Addresses are decoded, because a secret in percent-encoding would slip through the search
      // below. A request without a body adds an empty text.
      reports.push(decodeURIComponent(route.request().url()), route.request().postData() ?? '');
      await route.fulfill({ headers: cors, json: wishes });
    });
    await startAs(page, 'ana@kelda.test');
    await expect.poll(sent).toContain('/events/');

    await page.evaluate(async ([token, card, password, link]) => {
      // Thrown from a timer, the error stays uncaught in the page. Thrown directly, it would only
      // reject the `evaluate` call.
      setTimeout(() => {
        throw new Error(`Provoked: token=${token}.abc, card ${card}, password: ${password}`);
      });
      await fetch(`/backend/unknown/65512101/orders?ott=${link}`);
    }, secrets);
    await expect.poll(() => problems.length).toBeGreaterThan(0);
    // Hide the page, so that the monitoring script sends its remaining reports.
    await page.evaluate(() => {
      // The property is read-only, so a plain assignment would have no effect. Defining it on the
      // document itself hides the inherited one.
      Object.defineProperty(document, 'visibilityState', { value: 'hidden' });
      document.dispatchEvent(new Event('visibilitychange'));
    });
    await expect.poll(sent).toContain('/backend/unknown/*/orders');
    await expect.poll(sent).toContain('Provoked');
    expect(sent().match(/"message":"Provoked/g)).toHaveLength(1);
    expect(sent()).toMatch(/"exceptionClass":"Error".*?"metrics":\{"count":1,/);
    // The phone number counts as a secret, too: the reported path has `*` where the call had
    // 65512101.
    for (const secret of [...secrets, '65512101']) expect(sent()).not.toContain(secret);
    // The problems were provoked on purpose, so they are removed from the list before the test
    // ends.
    problems.length = 0;
  },
);

test('loads no monitoring script if the settings name no account', { tag: '@phone' }, async ({ page }) => {
  const scripts: string[] = [];
  // Listen before the app starts, or early requests would be missed.
  page.on('request', (request) => scripts.push(request.url()));
  await startAs(page, 'ana@kelda.test');
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
  // The absence of a request proves something only after loading has come to rest.
  await page.waitForLoadState('networkidle');
  expect(scripts.filter((address) => address.includes('monitoring'))).toEqual([]);
});
