/*
 * Checks how the app embeds remote components, which are custom elements whose names mostly begin
 * with `wc-`. Data goes in through a property of the element, and requests come back as events,
 * which the tests cause by a click or dispatch themselves. Several tests look at the border
 * between the two sides: which parameters reach a component, where it may send the user, and which
 * elements a link may create. Others make a script fail once, or repeat visits, to see that a
 * component still appears.
 */
import { expect, signOut, signedInUrl, startAs, test } from './app';
import { inView, openTab } from './purchases';

/** Data that the app passes to the element of a remote component. */
interface Given {
  /**
   * The test turns it into text and searches that, so the exact shape doesn't matter here.
   */
  wcData: object;
}

test('shows a remote component in a card and on its own page, and handles its events', async ({ page }) => {
  await startAs(page, 'ana@kelda.test');
  await expect(inView(page, 'wc-tips')).toContainText('Para la cuenta');
  await inView(page, 'wc-tips').getByText('Avisar').click();
  await expect(page.getByText('Un aviso del componente')).toBeVisible();
  await inView(page, 'wc-tips').getByText('Actualizar').click();
  await expect(inView(page, 'wc-tips')).toContainText('Consejos nuevos');
  await page.getByText('Más', { exact: true }).locator('visible=true').click();
  await inView(page, '#openWebComponent').click();
  await expect(inView(page, 'kelda-master-detail')).toContainText('Para la cuenta');
});

test('passes the parameters of a deep link to its remote component, but no token', async ({ page }) => {
  await startAs(page, 'ana@kelda.test');
  await page.waitForURL(signedInUrl);
  await page.goto(
    '/mobile/webcomponent?slug=tips&tagHtml=wc-tips&vista=todas&ott=secret&code=secret&refreshToken=secret',
  );
  await expect(page).toHaveURL(/\/detalles\?.*vista=todas/);
  // Reads the property inside the browser, because it isn't an attribute that a locator could see.
  // The text form can be searched at any depth.
  const data = await inView(page, 'wc-tips').evaluate((tips) => JSON.stringify((tips as unknown as Given).wcData));
  expect(data).toContain('"vista":"todas"');
  // The three confidential parameters share one value, so a single search covers them all, both in
  // the component's data and in the address of the page.
  expect(data + page.url()).not.toContain('secret');
});

test('opens the page of the app that a remote component names, and no address outside', async ({ page }) => {
  await startAs(page, 'ana@kelda.test');
  // Acts as the component would: it dispatches the event on the component's own element. The event
  // doesn't bubble, so the app has to listen on that element.
  const redirectTo = (url: string) =>
    inView(page, 'wc-tips').evaluate((tips, url) => {
      const detail = { data: { redirectType: 'self', url } };
      tips.dispatchEvent(new CustomEvent('wcRedirect', { detail }));
    }, url);
  // An absolute address, one that takes over the scheme of the page, and one that would run a
  // script. The page has to stay where it is after all three.
  for (const url of ['https://foreign.test/movil', '//foreign.test/movil', 'javascript:alert(1)'])
    await redirectTo(url);
  await expect(page).toHaveURL('/movil/consumos');
  // The path has no leading slash and counts from the root: on `/movil/consumos` it leads to
  // `/movil/compras`, not to `/movil/movil/compras`.
  await redirectTo('movil/compras');
  await expect(page).toHaveURL('/movil/compras');
});

test("a card's button opens a remote component on a page with its own title, also after a reload", async ({ page }) => {
  await startAs(page, 'carla@kelda.test');
  await openTab(page, 'Consumos');
  await inView(page, '#verDetallesWcBtnClick').click();
  await expect(page.getByRole('heading', { name: 'Tu plan' })).toBeVisible();
  // After a reload nothing is left in memory, so the page has to find its component again by
  // itself.
  await page.reload();
  await expect(inView(page, 'kelda-master-detail')).toContainText('Para la cuenta');
});

test('loads premium services again after a failure when the user asks for it', async ({ page, sandbox }) => {
  // Fails the first request for the script. The one caused by the button gets through.
  sandbox.faults.add({ path: '/components/premium.js', status: 503, times: 1 });
  await startAs(page, 'bruno@kelda.test');
  await page.getByRole('button', { name: 'Servicios', exact: true }).click();
  const card = inView(page, 'kelda-premium-service');
  await card.getByRole('button', { name: 'INTENTAR DE NUEVO' }).click();
  await expect(card).toContainText('De la cuenta');
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('opens a premium service from the list, and leads back to the tab', async ({ page }) => {
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Más');
  await inView(page, '#navigateToPremium').click();
  await inView(page, 'wc-premium-list').getByText('Música sin límite').click();
  await expect(inView(page, 'wc-premium-detail')).toContainText('El servicio 7002');
  await expect(page.getByRole('heading', { name: 'Música sin límite' })).toBeVisible();
  await page.getByRole('button', { name: 'Ir al servicio' }).click();
  await expect(page).toHaveURL('/backend/pages/servicio');
  await page.goBack();
  await expect(inView(page, 'wc-premium-detail')).toContainText('El servicio 7002');
  await page.goBack();
  await expect(inView(page, 'wc-premium-list')).toBeVisible();
  // The page has one of two back buttons, and `or` takes the one that is visible.
  await inView(page, '#onBackPressBtnNotDesktop').or(inView(page, '#backClickedBtn')).click();
  await expect(inView(page, 'wc-premium-portfolio')).toBeVisible();
});

test('loads notifications again after a failure, and shows the next user their own', async ({ page, sandbox }) => {
  sandbox.faults.add({ path: '/components/notifications.js', status: 503, times: 1 });
  // A locator searches anew at each use, so this one serves both users, although no page is open
  // yet.
  const messages = inView(page, 'wc-kelda-notifications');
  for (const user of ['ana', 'bruno']) {
    await startAs(page, `${user}@kelda.test`);
    await inView(page, 'kelda-tabheader').getByRole('button', { name: 'Notificaciones' }).click();
    // The fault is used up by the first load, so the second user doesn't meet the failure.
    if (user === 'ana') await inView(page, '#loadComponentAgain').click();
    await expect(messages).toContainText(`Para el usuario ${sandbox.state.customer(user)?.uuid}`);
    if (user === 'bruno') await page.reload();
    await expect(messages).toBeVisible();
    await page.goBack();
    await expect(page).toHaveURL(/movil/);
    // The first user's component has to be gone before the sign-out. Otherwise its messages could
    // still be there when the next user signs in.
    await expect(messages).toHaveCount(0);
    await signOut(page);
  }
});

test('runs no foreign code for a link that names an unknown component', async ({ page }) => {
  const foreign: string[] = [];
  // Listens from before the first page is opened, so that no request is missed.
  page.on('request', (request) => {
    if (!request.url().startsWith('http://localhost')) foreign.push(request.url());
  });
  await startAs(page, 'ana@kelda.test');
  await expect(inView(page, 'wc-tips')).toBeVisible();
  const script = encodeURIComponent('https://foreign.test/wc.js');
  // Tries an unknown element with a script's address, an element of the app itself, a plain
  // `script` tag, and another name under a known slug.
  for (const query of [
    `tagHtml=wc-foreign&slug=x&scriptUrl=${script}&isFromBtn=true`,
    `tagHtml=kelda-dashboard&slug=tips&scriptUrl=${script}`,
    `tagHtml=script&slug=tips&id=573000000000`,
    `tagHtml=identity-document-association&slug=tips`,
  ]) {
    await page.goto(`/movil/consumos/detalles?${query}`);
    // A link may end in the known component or in a page that offers to leave. Waiting for either
    // makes sure that the app has decided before the test looks for forbidden elements.
    await expect(inView(page, 'wc-tips').or(inView(page, '#leaveComponent'))).toBeVisible({ timeout: 20_000 });
    await expect(page.locator('kelda-master-detail :is(kelda-dashboard, wc-foreign, script)')).toHaveCount(0);
  }
  expect(foreign).toEqual([]);
});

test.describe('on a tab with other cards that fail or are unknown', () => {
  test('a remote component stays visible at each visit', async ({ page, sandbox }) => {
    sandbox.state.strangeWidgets = true;
    await startAs(page, 'elena@kelda.test');
    await page.waitForURL('/mis-servicios');
    // Visits three accounts and then two of them again, because a first visit and a repeated one
    // may behave differently.
    for (const account of [0, 1, 2, 0, 1]) {
      await page.goto('/mis-servicios');
      await page.locator(`#openAccounts${account}`).click();
      await openTab(page, 'Consumos');
      await expect(inView(page, 'wc-tips')).toHaveCount(1);
      await inView(page, 'wc-tips').getByText('Avisar').click();
      // Exactly one notice: a second would mean that the app handled the same event twice.
      await expect(page.getByText('Un aviso del componente').locator('visible=true')).toHaveCount(1);
    }
  });
});
