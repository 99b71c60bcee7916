/*
 * Checks where the customer ends up after going back, be it with the Android key, the browser's
 * button or the buttons in the app. The place is read from the highlighted tab, the list of
 * accounts or the address. Some tests delay or break chosen calls through `sandbox.faults`, to go
 * back or lose the connection while a page is still loading. The last two follow a payment back to
 * its tab, where the bill must be in sight and up to date.
 */
import type { Locator } from '@playwright/test';
import { expect, signIn, startAs, test } from './app';
import type {} from '@platform/simulated/simulated-device';
import {
  chooseCard,
  choosePackage,
  goBackToStart,
  inView,
  openTab,
  openTopUps,
  pay,
  choosePaymentMethod,
  summaryStep,
  loadingBar,
} from './purchases';

// Page transitions are switched on in these tests, because a tap can hit a page that is sliding out.
test.use({ reducedMotion: 'no-preference' });

/**
 * Restricted to what is visible, so that the tab bar of a page out of sight does not count.
 */
const shownTab = 'kelda-tab-bar:visible [aria-current=page]';
const services = '#openAccounts0:visible';

test.describe('on an Android device', { tag: '@phone' }, () => {
  test.use({ device: 'android' });

  test('the back key leads to the previous tab, the list of accounts, and out of the app', async ({ page }) => {
    const pressBackKey = () => page.evaluate(() => window.keldaDevice?.pressBackKey());
    // Searches the calls recorded by the simulated device. Without that device the result is
    // `undefined`, so the check for `false` below cannot pass by accident.
    const isLeft = () => page.evaluate(() => window.keldaDevice?.calls.some(({ call }) => call === 'exitApp'));
    await startAs(page, 'ana@kelda.test');
    await expect(page.locator(shownTab)).toHaveText('Consumos');
    await openTab(page, 'Más');
    await expect(page.locator(shownTab)).toHaveText('Más');
    await pressBackKey();
    await expect(page.locator(shownTab)).toHaveText('Consumos');
    await pressBackKey();
    await expect(page.locator(services)).toBeVisible();
    expect(await isLeft()).toBe(false);
    // The third press is the one that leaves: the first went from Más to Consumos, the second to
    // the list of accounts.
    await pressBackKey();
    expect(await isLeft()).toBe(true);
    await expect(page).toHaveURL('/mis-servicios');
  });

  test('the back key opens no tab of the previous account after a switch', async ({ page }) => {
    await startAs(page, 'elena@kelda.test');
    await page.getByRole('button', { name: 'Prepago' }).click();
    await openTab(page, 'Más');
    await page.locator('#openAccountsNoHeaderTitle:visible').click();
    await page.locator('#itemClicked').first().click();
    // The other account starts on Facturación. From there the key must skip Más and Consumos,
    // which belong to the account before the switch, and show the list.
    await expect(page.locator(shownTab)).toHaveText('Facturación');
    await page.evaluate(() => window.keldaDevice?.pressBackKey());
    await expect(page.locator(services)).toBeVisible();
  });
});

test('the browser’s back button leads from the first tab to the list of accounts, even if it has only one', async ({
  page,
}) => {
  await signIn(page, 'ana@kelda.test');
  await expect(page.locator(shownTab)).toHaveText('Consumos');
  await page.goBack();
  await expect(page.locator(services)).toBeVisible();
  await page.locator(services).click();
  await expect(page.locator(shownTab)).toHaveText('Consumos');
});

test('the browser’s back button leaves the purchases at the first press after a payment was cancelled', async ({
  page,
}) => {
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await expect(inView(page, 'kelda-bill-pay')).toBeVisible();
  // Go back and choose the method a second time, so that the payment has been entered twice before
  // it is cancelled. None of these steps may remain in the browser's history.
  await page.goBack();
  await choosePaymentMethod(page, 'Tarjeta');
  await page.getByRole('button', { name: 'CANCELAR' }).locator('visible=true').click();
  await page.getByRole('button', { name: 'SÍ' }).click();
  await expect(page).toHaveURL(/compras$/i);
  await page.goBack();
  await expect(page.locator(shownTab)).toHaveText('Consumos');
});

test('the back button of a page stays in the app if the page was opened in a new browser tab', async ({ page }) => {
  await startAs(page, 'ana@kelda.test');
  await expect(page.locator(shownTab)).toHaveText('Consumos');
  // A page in the same context shares the sign-in, but starts with an empty history, so there is
  // no earlier page of the app to return to.
  const other = await page.context().newPage();
  await other.goto('/movil/consumos/detalles?tagHtml=wc-tips&slug=tips');
  // The layout decides which of the two back buttons is there, so either will do.
  await inView(other, '#onBackPressBtnNotDesktop').or(inView(other, '#backClickedBtn')).click();
  await expect(other.locator(shownTab)).toHaveText('Consumos');
});

test('each browser tab has its own way back', { tag: '@desktop' }, async ({ page, context }) => {
  await startAs(page, 'elena@kelda.test');
  await expect(page.locator(services)).toBeVisible();
  const other = await context.newPage();
  await other.goto('/mis-servicios');
  await other.getByRole('button', { name: 'Prepago' }).click();
  await openTab(other, 'Más');
  await other.locator('#navigateToDashboard').click();
  await expect(other.locator(services)).toBeVisible();

  // The first tab moves on while the second one rests on the list. Going back in the second must
  // show its own list, whatever the first has visited since.
  await page.getByRole('button', { name: 'Hogar' }).first().click();
  await openTab(page, 'Más');
  await expect(page).toHaveURL('/residencial/mas');
  await other.goBack();
  await expect(other).toHaveURL('/mis-servicios');
  await expect(other.locator(services)).toBeVisible();
});

test.describe('in a country that shows web pages within the app', { tag: '@desktop' }, () => {
  test.use({ country: 'SV' });

  test('the browser’s back button closes a web page first, and then leaves the tab', async ({ page }) => {
    await startAs(page, 'elena');
    await page.getByText('Pospago Plus 20 GB').click();
    await openTab(page, 'Consumos');
    const webPage = page.locator('kelda-web-iframe');
    const open = () => page.getByRole('button', { name: 'Ver detalles Consumo de Internet' }).click();
    await open();
    await expect(webPage).toBeVisible();
    await page.goBack();
    await expect(webPage).toHaveCount(0);
    await expect(page.locator(shownTab)).toHaveText('Consumos');
    // Going forward again must not lead away from the tab either.
    await page.goForward();
    await expect(page.locator(shownTab)).toHaveText('Consumos');
    // Close the embedded web page with its own button and open it again: the browser's back button must still close it.
    await open();
    await webPage.getByRole('button', { name: 'REGRESAR' }).click();
    await open();
    await page.goBack();
    await expect(webPage).toHaveCount(0);
    await expect(page.locator(shownTab)).toHaveText('Consumos');
    // Reload the app: this must close the embedded web page and show the tab again.
    await open();
    await expect(webPage).toBeVisible();
    await page.reload();
    await expect(page.locator(shownTab)).toHaveText('Consumos');
    // A single press reaches the tab before, so the web page that was open during the reload has
    // left no step behind that the customer would have to go through.
    await page.goBack();
    await expect(page.locator(shownTab)).toHaveText('Facturación');
  });
});

test('opens the side menu after the connection returns if it was tapped offline', async ({ page, context }) => {
  await startAs(page, 'ana');
  await expect(page.getByRole('heading', { name: 'Consumo de Internet' })).toBeVisible();
  await context.setOffline(true);
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click();
  await expect(page.getByText('No tienes conexión a internet')).toBeVisible();
  await context.setOffline(false);
  // The menu is not tapped again: its button to sign out can be pressed because the app remembered
  // the tap made offline.
  await page.getByRole('button', { name: 'CERRAR SESIÓN' }).click();
  await expect(page).toHaveURL('/ingresar');
});

test('the browser’s back button closes the side menu', { tag: '@phone' }, async ({ page }) => {
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Consumos');
  await page.locator('kelda-profile-button:visible').click();
  await expect(page.locator('ion-menu.show-menu')).toBeVisible();
  // Wait until the menu has slid in completely, so that going back does not meet it halfway.
  await expect(page.getByRole('button', { name: 'Modificar perfil' })).toBeInViewport({ ratio: 1 });
  await page.goBack();
  await expect(page.locator('ion-menu.show-menu')).toHaveCount(0);
  // One press does both: the menu closes, and the tab changes from Consumos back to Facturación.
  // The menu is not a step of its own.
  await expect(page.locator(shownTab)).toHaveText('Facturación');
});

/**
 * Taps the button's place on the screen many times, like an impatient user. Elements that appear there in the meantime
 * are tapped, too.
 */
const tapQuickly = (button: Locator) =>
  button.evaluate(async (element) => {
    // Measured once, before the first tap. The place stays the same even after the button has
    // moved away or disappeared.
    const { x, y } = element.getBoundingClientRect();
    const tap = { clientX: x + 10, clientY: y + 10, detail: 1, bubbles: true, cancelable: true };
    // Taps at once and then about every 10 ms for 400 ms, so roughly 40 times at most. The element
    // under the point is looked up anew for each tap, which is how a tap can hit whatever slides
    // in there.
    for (
      const begin = performance.now();
      performance.now() - begin < 400;
      await new Promise((next) => setTimeout(next, 10))
    )
      document.elementFromPoint(tap.clientX, tap.clientY)?.dispatchEvent(new MouseEvent('click', tap));
  });

test('quick taps on a back button go back once, and press no other button', { tag: '@phone' }, async ({ page }) => {
  const isBackOn = async (tab: string) => {
    await expect(page.locator(shownTab)).toHaveText(tab);
    // A stray tap could open the menu of accounts in the header, so it must still be closed.
    await expect(page.locator('#openAccountsNoHeaderTitle:visible')).toHaveAttribute('aria-expanded', 'false');
  };
  await startAs(page, 'ana@kelda.test');
  // Visit Más first, so that going back twice would be noticed: one step leads to Más, a second
  // one would lead further.
  await openTab(page, 'Más');
  await openTab(page, 'Compras');
  await tapQuickly(page.getByRole('button', { name: 'Cerrar compras' }));
  await isBackOn('Más');
  await openTab(page, 'Consumos');
  await page.getByRole('button', { name: 'TRANSFERIR' }).click();
  await tapQuickly(inView(page, '#onBackPressBtnNotDesktop'));
  await isBackOn('Consumos');
});

test('shows the screen for a lost connection above a page that is still loading', async ({ page, sandbox }) => {
  await startAs(page, 'bruno@kelda.test');
  // A minute is far longer than the test needs, so the page keeps loading until the end.
  sandbox.faults.add({ path: '/orderdetails', delay: 60_000 });
  await inView(page, '#payBill').click();
  await expect(loadingBar(page)).toBeVisible();
  sandbox.faults.add({ path: '/app/configuration', drop: true });
  // Coming back to the foreground makes the app ask for its configuration, and that call is now
  // dropped. This brings up the screen for a lost connection while the loading bar is still there.
  await page.evaluate(() => document.dispatchEvent(new Event('resume')));
  await expect(page.getByText('No tienes conexión a internet')).toBeVisible();
  // Remove the faults before trying again, or the new attempt would fail as well.
  sandbox.faults.clear();
  await page.getByRole('button', { name: 'INTENTAR DE NUEVO' }).click();
  await expect(page.getByText('No tienes conexión a internet')).toHaveCount(0);
});

test('keeps the customer’s own number if they go back while another one is being checked', async ({
  page,
  sandbox,
}) => {
  const [own, other] = ['ana', 'carla'].map((name) => sandbox.state.customer(name)?.lines[0].account.displayId ?? '');
  await startAs(page, 'ana@kelda.test');
  await openTopUps(page);
  await inView(page, '#thirdPartyRecharge').click();
  await inView(page, '#phoneNo').fill(other);
  sandbox.faults.add({ path: '/status?type=recharge', delay: 1500 });
  // Start waiting before the click, so that the answer cannot arrive unnoticed. The delay of 1.5
  // seconds leaves time to go back before it comes.
  const checked = page.waitForResponse(/status\?type=recharge/);
  await inView(page, '#thirdPartyContinueBtn').click();
  await expect(loadingBar(page)).toBeVisible();
  await page.goBack();
  // The test has to outlast the late answer, because only then could the other number replace the
  // customer's own.
  await checked;
  await expect(loadingBar(page)).toHaveCount(0);
  await expect(inView(page, '#labelPhoneNumber')).toHaveText(own);
});

test(
  'lets the customer choose another line to top up after a reload, even if the amounts for top-ups fail to load',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    const own = sandbox.state.customer('ana')?.lines[0].account.displayId ?? '';
    await startAs(page, 'ana@kelda.test');
    await openTopUps(page);
    await expect(inView(page, '#labelPhoneNumber')).toHaveText(own);
    // Added after the first load, so only the reload meets the failure. The line's number must
    // appear without the amounts.
    sandbox.faults.add({ path: '/rechargeamounts', status: 500 });
    await page.reload();
    await expect(inView(page, '#labelPhoneNumber')).toHaveText(own);
    await inView(page, '#thirdPartyRecharge').filter({ hasText: 'Cambiar' }).click();
    await expect(inView(page, '#phoneNo')).toBeFocused();
  },
);

test('opens the tab at its top after a payment, so that the new balance is in sight', async ({ page }) => {
  // The window is low enough that the page has to scroll.
  await page.setViewportSize({ width: 1000, height: 400 });
  await startAs(page, 'bruno@kelda.test');
  const bill = inView(page, 'kelda-billing-card').getByRole('heading').first();
  await inView(page, '#payBill').scrollIntoViewIfNeeded();
  // The wheel scrolls whatever lies under the pointer, so move it over the page first.
  await inView(page, 'kelda-tab-page').hover();
  await page.mouse.wheel(0, 1000);
  await expect(bill).not.toBeInViewport();
  // Click through the DOM, because a click by Playwright would first scroll the button into view
  // and could change the position that this test is about.
  await inView(page, '#payBill').evaluate((button: HTMLElement) => button.click());
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await pay(page);
  await goBackToStart(page);
  await expect(bill).toBeInViewport();
});

test('updates the bill on every tab after a payment, also after the browser’s back button', async ({ page }) => {
  // Show the bill on a second tab, too, because the operator's template can put the same widget on several tabs.
  await page.route('**/templates?*', async (route) => {
    const response = await route.fetch();
    const template = await response.json();
    // The template lists the tabs in order, so the first two entries are the billing tab and the
    // consumption tab. Giving both the same items puts the bill on either.
    const [billing, consumption] = template.data;
    consumption.items = billing.items;
    await route.fulfill({ response, json: template });
  });
  await startAs(page, 'bruno@kelda.test');
  // Hold on to this very button. The same selector matches on both tabs, so the test waits for
  // this one to hide before it presses the one on the second tab.
  const first = await inView(page, '#payBill').elementHandle();
  await openTab(page, 'Consumos');
  await expect(page).toHaveURL(/consumos$/);
  await first?.waitForElementState('hidden');
  await inView(page, '#payBill').click();
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');

  // Leave the summary with the browser's button instead of the app's own, as the bill has to be
  // refreshed on this way, too.
  await page.goBack();
  await expect(page).toHaveURL(/consumos$/);
  await expect(inView(page, 'kelda-billing-card')).toContainText('Tu factura está pagada.');
  const left = await inView(page, 'kelda-billing-card').elementHandle();
  await openTab(page, 'Facturación');
  await expect(page).toHaveURL(/facturacion$/);
  await left?.waitForElementState('hidden');
  // The payment started on the other tab, but this one already existed with the unpaid bill and
  // must not keep showing it.
  await expect(inView(page, 'kelda-billing-card')).toContainText('Tu factura está pagada.');
});
