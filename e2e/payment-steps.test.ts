/*
 * Drives payments through the browser's back, forward and reload, and then checks that fields,
 * buttons and amounts stay readable on a small screen. The navigation tests compare what the page
 * shows with `sandbox.state.charges`, the record of what was really charged: it must stay empty
 * until the customer pays, and hold one charge afterwards. Where the moment matters, a fault in
 * the sandbox delays an answer, and it has to be added before the press that causes the request.
 * The layout tests measure elements inside the page instead.
 */
import type { Locator } from '@playwright/test';
import { expect, startAs, test } from './app';
import {
  chooseCard,
  choosePackage,
  checkStep,
  inView,
  openTab,
  pay,
  choosePaymentMethod,
  summaryStep,
} from './purchases';

test('each step of a payment leads back to the previous one, but not forward again', async ({ page, sandbox }) => {
  await startAs(page, 'bruno@kelda.test');
  await openTab(page, 'Facturación');
  await inView(page, '#payBill').click();
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await expect(checkStep(page)).toBeVisible();
  await page.goBack();
  await expect(inView(page, 'kelda-bill-pay')).toBeVisible();
  // The check was left by going back, so going forward must not reopen it: the customer has to
  // choose a card again to reach it.
  await page.goForward();
  await expect(checkStep(page)).toHaveCount(0);
  await expect(inView(page, 'kelda-bill-pay')).toBeVisible();
  await page.goBack();
  await expect(inView(page, 'kelda-choose-payment-method')).toBeVisible();
  await page.goBack();
  await expect(inView(page, '#payBill')).toBeEnabled();
  expect(sandbox.state.charges).toEqual([]);
});

test('returns to the purchases page after a reload at any step', { tag: '@phone' }, async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  await openTab(page, 'Compras');
  // These are functions, not promises, so that a step runs when the loop below calls it and not
  // while the list is built.
  const steps = [
    () => choosePaymentMethod(page, 'Tarjeta'),
    () => chooseCard(page, '4444', '123'),
    () => expect(checkStep(page)).toBeVisible(),
  ];
  // The first pass reloads after the choice of the method, the second after the choice of the
  // card, and the third on the check itself. Each pass ends on the purchases page, where the next
  // one starts.
  for (let reached = 1; reached <= steps.length; reached++) {
    await page.getByRole('button', { name: /^Internet 1 GB/ }).click();
    for (const step of steps.slice(0, reached)) await step();
    await page.reload();
    await expect(inView(page, 'kelda-recharge-type')).toBeVisible();
  }
  expect(sandbox.state.charges).toEqual([]);
});

test('warns of a pending payment after a reload, and then shows its success', async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  // Delay the answer about the order's status, so that the card is charged before the app knows the outcome.
  sandbox.faults.add({ path: 'purchaseorders', method: 'GET', delay: 8000 });
  await pay(page);
  // Reload only after the charge exists. An earlier reload could cancel the payment's request, and
  // there would be no pending payment to warn of.
  await expect.poll(() => sandbox.state.charges).toHaveLength(1);
  await page.reload();
  await expect(page.getByText('Antes de comprar de nuevo, revisa si ya está activa.')).toBeVisible();
  await expect(page.getByText('¡Compra realizada con éxito!')).toBeVisible();
  // The reload must make the app ask for the outcome, not pay a second time.
  expect(sandbox.state.charges).toHaveLength(1);
});

test('shows the outcome of a payment even if the customer goes back right after the press', async ({
  page,
  sandbox,
}) => {
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Saldo');
  sandbox.faults.add({ path: '/acquiredoffers', delay: 1500, times: 1 });
  // Start to wait before the press, or a quick request could be missed. The delay above keeps its
  // answer open while the customer goes back.
  const sent = page.waitForRequest(/acquiredoffers/);
  await pay(page);
  await sent;
  await page.goBack();
  await expect(page.getByText('¡Compra realizada con éxito!')).toBeVisible();
  expect(sandbox.state.charges).toHaveLength(1);
});

test('charges an order once, even if the customer goes back from the summary or reloads it', async ({
  page,
  sandbox,
}) => {
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await pay(page);
  await expect(summaryStep(page)).toBeVisible();
  // The browser's back button must not leave the summary. The app has to restore the summary's address at once, because
  // Ionic decides by the address which pages it keeps.
  const pathAfterBack = () =>
    new Promise((resolve) => {
      // Listeners on the window run in the order in which they were added, so this one sees the
      // address after those that the app added earlier. If the app restored the address later, the
      // path would still be that of the previous page.
      addEventListener('popstate', () => resolve(location.pathname));
      history.back();
    });
  expect(await page.evaluate(pathAfterBack)).toMatch(/-confirmacion$/);
  await expect(checkStep(page)).toHaveCount(0);
  await expect(summaryStep(page)).toBeVisible();
  await page.reload();
  await expect(inView(page, 'kelda-recharge-type')).toBeVisible();
  expect(sandbox.state.charges).toHaveLength(1);
});

/** Whether the user can see the element and tap its centre, with no other element above it. */
const isOnTop = (place: Locator): Promise<boolean> =>
  place.evaluate((element) => {
    // The box and `elementFromPoint` both use coordinates of the viewport. A box with x 20 and
    // width 350 is probed at 195. If the centre is outside the viewport, the probe finds null and
    // the result is false; a hit on a child of the element counts as the element.
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });

test.describe('above an open keyboard', { tag: '@phone' }, () => {
  // The low viewport leaves about as much room as a keyboard would.
  test.use({ country: 'CO', viewport: { width: 390, height: 380 } });

  test('the focused field and the button to continue both stay visible', async ({ page }) => {
    await startAs(page, 'bruno@kelda.test');
    await openTab(page, 'Facturación');
    await inView(page, '#payBill').click();
    await choosePaymentMethod(page, 'PSE');
    const form = inView(page, 'kelda-savings-account');
    const button = form.locator('#continueWithSavingsAccount');
    // `all()` below doesn't wait for elements, so the form has to be there first.
    await button.waitFor();
    const fields = await form.locator('kelda-form-field').locator('input, select').all();
    // With an empty list the loop would check nothing and the test would pass.
    expect(fields.length).toBeGreaterThan(5);
    // Going down the form and then up again makes the page scroll in both directions, as a field
    // can be hidden behind either edge.
    for (const field of [...fields, ...fields.toReversed()]) {
      await field.focus();
      expect(await isOnTop(field)).toBe(true);
      await expect(button).toBeInViewport({ ratio: 1 });
    }
  });
});

test('scrolls the focused field into view when the keyboard covers the page', { tag: '@phone' }, async ({ page }) => {
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await inView(page, '#addNewCard').check();
  const field = inView(page, '#nameOnCard');
  await field.click();
  await page.evaluate(() => {
    // Here only the visual viewport shrinks, while the layout keeps its full height. The own
    // property hides the browser's getter, and the event has to be sent by hand because redefining
    // the property sends none.
    Object.defineProperty(visualViewport, 'height', { value: 380 });
    visualViewport?.dispatchEvent(new Event('resize'));
  });
  // The button's upper edge has to move above the simulated keyboard, which begins at 380.
  await expect.poll(async () => (await inView(page, '#showVerifySection').boundingBox())?.y).toBeLessThan(380);
  await expect.poll(() => isOnTop(field)).toBe(true);
});

test.describe('with text at twice its size', { tag: '@phone' }, () => {
  test.use({ country: 'CO' });

  test('the balance and the line’s number don’t wrap', async ({ page }) => {
    const lines = (text: Locator) =>
      text.evaluate((element) => {
        // A range around plain text has one rectangle for each line that the text occupies, so a
        // wrapped number would give 2.
        const range = document.createRange();
        range.selectNodeContents(element);
        return range.getClientRects().length;
      });
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    // Read the raw text: the text matchers of a locator collapse white space and would accept an
    // ordinary space, at which the amount could wrap.
    expect(await inView(page, '#choosePayment0').textContent()).toContain('$\u00a048.000');
    // The style belongs to the current document, so the steps after it must not load the page
    // anew.
    await page.addStyleTag({ content: 'html { font-size: 200% }' });
    await choosePaymentMethod(page, 'Saldo');
    await pay(page);
    const number = summaryStep(page).getByText('3005512101', { exact: true });
    await expect(number).toBeVisible();
    expect(await lines(number)).toBe(1);
  });
});
