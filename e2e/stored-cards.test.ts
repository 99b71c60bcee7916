/*
 * Follows payment cards from their registration to their removal, in the app's own form and, in
 * Paraguay, in a separate window of the payment processor. The tests act through the helpers of
 * `purchases`, and make single requests fail through `sandbox.faults`. Several also compare the
 * page with `sandbox.state`, because a success message alone doesn't prove what was stored or
 * charged. The tests for Paraguay share a stricter `window.open` and the pair `openProcessor` and
 * `send`, which must be called in this order.
 */
import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';
import {
  checkStep,
  chooseCard,
  choosePackage,
  fillCardForm,
  inView,
  openTab,
  pay,
  choosePaymentMethod,
  summaryStep,
} from './purchases';

/**
 * The tests recognize this card by its last four digits, `**** 4444`.
 */
const mastercard = { number: '5555 5555 5555 4444', code: '123' };

const storedCards = (page: Page) => inView(page, 'kelda-manage-card');
const subscriptions = (page: Page) => inView(page, 'kelda-manage-payment-subscription');

/**
 * Returns only after the alert has gone, so that the next step doesn't click on something that the
 * alert still covers.
 */
async function answer(page: Page, question: string, button: string): Promise<void> {
  const alert = page.locator('ion-alert', { hasText: question });
  await alert.getByRole('button', { name: button }).click();
  await expect(alert).toHaveCount(0);
}

test('adds a card, pays with it and deletes it', async ({ page, sandbox }) => {
  // Triples the time limit, because this test goes through adding, paying and deleting in one run.
  test.slow();
  const ana = sandbox.state.customer('ana');
  // Empty the list before signing in, so that the app finds no cards when it first loads them.
  if (ana) ana.cards = [];
  await startAs(page, 'ana@kelda.test');
  await openTab(page, 'Más');
  await expect(storedCards(page)).toContainText('Aún no dispone de tarjetas asociadas');
  await inView(page, '#addCard').click();

  // Lose the answer after the back end has stored the card: the app must show a success message, and store the card
  // only once.
  sandbox.faults.add({ path: '/cards', method: 'POST', drop: 'answer', times: 1 });
  await fillCardForm(page, mastercard);
  await expect(page.getByText('¡Tarjeta añadida con éxito!')).toBeVisible();
  await expect(storedCards(page).getByText('**** 4444')).toHaveCount(1);
  // If the app had repeated the request and the back end had stored the card again, there would be
  // two cards here.
  expect(ana?.cards).toHaveLength(1);

  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '4444');
  await pay(page);
  await expect(summaryStep(page)).toBeVisible();
  await inView(page, '#redirectToFactura').click();

  await openTab(page, 'Más');
  // The refusal applies to one request, so the first attempt to delete the card fails and the
  // second succeeds.
  sandbox.faults.add({ path: '/cards/', method: 'DELETE', status: 409, body: { message: 'Está en uso.' }, times: 1 });
  const remove = storedCards(page).getByRole('button', { name: 'Eliminar **** 4444' });
  await remove.click();
  await answer(page, '¿Estás seguro', 'BORRAR');
  // The back end's refusal opens a second alert. After it is closed, the card must still be in the
  // list.
  await answer(page, '¡No puedes eliminar', 'CANCELAR');
  await expect(page.getByText('Está en uso.')).toBeVisible();
  await expect(remove).toBeVisible();
  await remove.click();
  await answer(page, '¿Estás seguro', 'BORRAR');
  await expect(page.getByText('Eliminamos tu tarjeta.')).toBeVisible();
  // The button that was pressed disappears with its card, so the focus must move to a place that
  // still exists, or keyboard users would lose their position.
  await expect(storedCards(page).getByRole('heading')).toBeFocused();
  await expect(storedCards(page)).toContainText('Aún no dispone de tarjetas asociadas');
});

test('adds a card for the bills to the list, and removes it', async ({ page, sandbox }) => {
  test.slow();
  const bruno = sandbox.state.customer('bruno');
  if (bruno) bruno.cards = [];
  await startAs(page, 'bruno@kelda.test');
  await expect(subscriptions(page)).toContainText('Guarda una tarjeta o una cuenta');
  await inView(page, '#addSubscriptionCardId').click();
  // Some back ends answer a refused request with the status 200 and an `error` in the body.
  const refusal = { error: { code: '51', message: 'Tu banco no lo autoriza.' } };
  sandbox.faults.add({ path: '/cards', method: 'POST', body: refusal, times: 1 });
  await fillCardForm(page, mastercard);
  await expect(page.getByText('No podemos agregar una nueva tarjeta')).toBeVisible();
  // The fault is used up by now, so this second attempt succeeds without filling in the form
  // again.
  await inView(page, '#showVerifySection').click();
  await expect(page.getByText('¡Tarjeta añadida con éxito! **** 4444')).toBeVisible();
  const remove = subscriptions(page).getByRole('button', { name: 'Eliminar **** 4444' });
  // Here the refusal's own message must reach the customer, whereas the refused registration above
  // shows a general text.
  sandbox.faults.add({ path: '/subscriptions/', method: 'DELETE', body: refusal, times: 1 });
  await remove.click();
  await answer(page, '¿Quieres eliminar', 'ELIMINAR');
  await expect(page.getByText('Tu banco no lo autoriza.')).toBeVisible();
  await remove.click();
  await answer(page, '¿Quieres eliminar', 'ELIMINAR');
  await expect(page.getByText('Eliminamos la suscripción.')).toBeVisible();
  await expect(subscriptions(page).getByRole('heading')).toBeFocused();
  expect(bruno?.cards).toEqual([]);
});

test.describe('in Colombia', () => {
  test.use({ country: 'CO' });

  test('a deep link opens the form of the payment method that it names, once', { tag: '@phone' }, async ({ page }) => {
    await startAs(page, 'elena@kelda.test');
    await expect(page).toHaveURL('/mis-servicios');
    await page.goto('/mobile/subscription?paymentmethod=creditCard');
    await expect(inView(page, '#cardNumber')).toBeVisible();
    // Going back must lead to the list of payment methods. If the app acted on the link's
    // parameter again, the form would reopen and the customer couldn't get out of it.
    await page.goBack();
    await expect(page.getByText('Elige con qué pagar tus facturas').locator('visible=true')).toBeVisible();
    await expect(inView(page, '#choosePaymentSubscription0')).toBeVisible();
  });
});

test.describe('in Paraguay', () => {
  test.use({ country: 'PY' });

  test.beforeEach(async ({ page }) => {
    test.slow();
    // Make the browser block windows that the app opens without a click, as some browsers do.
    await page.addInitScript(() => {
      // Keep the browser's own function before it is replaced below; the replacement calls it for
      // permitted windows.
      const { open } = window;
      let isClick = false;
      // Listens in the capture phase, to set the flag before the app's own click handlers run.
      window.addEventListener(
        'click',
        () => {
          isClick = true;
          // The timer ends the permission after the current click has been handled. A window
          // opened directly in a click handler is let through, but one opened later, for example
          // after the answer to a request, gets `null` like a blocked window.
          setTimeout(() => (isClick = false));
        },
        true,
      );
      window.open = (...address) => (isClick ? open.apply(window, address) : null);
    });
    // Playwright runs this handler whenever the button shows up while it is about to act or check,
    // so the tests needn't know when that happens. `exact` leaves out buttons whose names merely
    // contain the word.
    await page.addLocatorHandler(page.getByRole('button', { name: 'Aceptar', exact: true }), (button) =>
      button.click(),
    );
  });

  async function openProcessor(page: Page): Promise<Page> {
    // Start waiting before the click, because the window may open before `click` returns.
    const opened = page.waitForEvent('popup');
    await page.getByRole('button', { name: 'CONTINUAR' }).locator('visible=true').click();
    return opened;
  }
  // The button is in a frame inside the window, so it can't be found from the window's page
  // directly.
  const send = (popup: Page) => popup.frameLocator('iframe').getByRole('button', { name: 'Registrar' }).click();

  test('registers a card in the processor’s window, even if an earlier window is still open', async ({ page }) => {
    await startAs(page, 'bruno@kelda.test');
    await inView(page, '#addSubscriptionCardId').click();
    await expect((await openProcessor(page)).locator('iframe')).toBeVisible();
    // The first window stays open on purpose. `openProcessor` waits for a new `popup` event, so
    // the app has to open another window instead of returning to the old one.
    await inView(page, '#addSubscriptionCardId').click();
    await send(await openProcessor(page));
    await expect(page.getByText('¡Tarjeta añadida con éxito!')).toBeVisible();
    await expect(subscriptions(page).getByRole('listitem')).toHaveCount(3);
    // The card was registered for the bills, but it must also appear among the cards for
    // purchases.
    await openTab(page, 'Más');
    await expect(storedCards(page).getByRole('listitem')).toHaveCount(3);
  });

  test(
    'buys a package that renews itself with a newly registered card',
    { tag: '@phone' },
    async ({ page, sandbox }) => {
      const ana = sandbox.state.customer('ana');
      if (ana) ana.cards = [];
      await startAs(page, 'ana@kelda.test');
      await openTab(page, 'Compras');
      await inView(page, 'kelda-recharge-type').getByRole('button', { name: 'Paquetes semanales y mensuales' }).click();
      await page.getByRole('button', { name: /Internet 12 GB/ }).click();
      await inView(page, 'kelda-choose-payment-method').getByLabel('Renovación automática').check();
      await choosePaymentMethod(page, 'Tarjeta con Bancard');
      // In this place the click on `#addNewCard` opens the window itself, without the button that
      // `openProcessor` presses.
      const opened = page.waitForEvent('popup');
      await inView(page, '#addNewCard').click();
      await send(await opened);
      // The test types no card number in the processor's window; the card that is registered there
      // ends in 1111.
      await chooseCard(page, '1111');
      await expect(checkStep(page)).toContainText('Internet 12 GB');
      const nextPayment = /Próximo pago:\s*\d\d\/\d\d\/\d{4}/;
      await expect(checkStep(page)).toContainText(nextPayment);
      await expect(checkStep(page)).toContainText('se renovará y se cobrará automáticamente');
      await pay(page);
      await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
      await expect(summaryStep(page)).toContainText(nextPayment);
      // `toMatchObject` also compares the length of the array, so this proves that there was
      // exactly one charge.
      expect(sandbox.state.charges).toMatchObject([
        { kind: 'autopackets', product: 'Internet 12 GB', amount: 67_500, paidWith: 'VISA **** 1111' },
      ]);
    },
  );

  test('the app shows the outcome of a payment that was made in the processor’s window', async ({ page, sandbox }) => {
    await startAs(page, 'ana@kelda.test');
    await choosePackage(page, 'Internet 1 GB');
    const choice = inView(page, 'kelda-choose-payment-method');
    await choice.getByRole('button', { name: /^Pago en Bancard/ }).click();
    await send(await openProcessor(page));
    await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
    expect(sandbox.state.charges).toHaveLength(1);
  });

  test(
    'shows an order as unpaid if the customer closes the processor’s window',
    { tag: '@phone' },
    async ({ page, sandbox }) => {
      await startAs(page, 'ana@kelda.test');
      await choosePackage(page, 'Internet 1 GB');
      const choice = inView(page, 'kelda-choose-payment-method');
      await choice.getByRole('button', { name: /^Pago en Bancard/ }).click();
      // Closes the window without pressing its button, so no payment is made.
      await (await openProcessor(page)).close();
      // The app may take much longer than usual to conclude that no payment will arrive, hence the
      // long limit. The tripled time limit from `beforeEach` leaves room for it.
      await expect(summaryStep(page)).toContainText('No recibimos tu pago', { timeout: 40_000 });
      expect(sandbox.state.charges).toEqual([]);
    },
  );
});
