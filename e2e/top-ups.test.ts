/*
 * Tops up lines and compares three places: the texts on the page, the recorded charges and the
 * balances in the sandbox. The flow goes from the amount, or first the number of another line,
 * through the payment method and the check to the summary. Loops repeat some tests for several
 * countries, whose currencies and amounts differ.
 */
import { expect, startAs, test } from './app';
import {
  chooseCard,
  checkStep,
  goBackToStart,
  inView,
  openTab,
  openTopUps,
  pay,
  choosePaymentMethod,
  summaryStep,
} from './purchases';

test('tops up the customer’s own line by card with a typed amount', { tag: '@phone' }, async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  await openTopUps(page);
  await inView(page, '#otherValueLabel').click();
  // Types key by key, so that the field handles each character as it does for a customer; `fill`
  // would set the whole value at once.
  await inView(page, '#amount').pressSequentially('10.50');
  await inView(page, '#moveTopayment').click();
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  await expect(checkStep(page)).toContainText('B/. 10.50');
  await pay(page);

  await expect(summaryStep(page)).toContainText('¡Recarga realizada con éxito!');
  const own = sandbox.state.customer('ana')?.lines[0].account.msisdn;
  // The charge holds the number 10.5, although the customer typed `10.50`.
  expect(sandbox.state.charges).toMatchObject([{ receiver: own, amount: 10.5, paidWith: 'VISA **** 1111' }]);
  await goBackToStart(page);
  await openTab(page, 'Consumos');
  // The card pays, so the balance only grows: 12.00 + 10.50 = 22.50.
  await expect(inView(page, 'kelda-master-component')).toContainText('B/. 22.50');
});

// `dollar` converts the sandbox's starting balances into the local currency: 12 × 4000 = 48,000
// for ana in `CO`, and 12 × 8 = 96 in `GT`.
for (const [country, dollar, tag] of [
  ['CO', 4000, '@desktop'],
  ['GT', 8, '@phone'],
] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test('names the other line at every step of a top-up for it', { tag }, async ({ page, sandbox }) => {
      const { displayId = '', msisdn } = sandbox.state.customer('carla')?.lines[0].account ?? {};
      await startAs(page, 'ana@kelda.test');
      await openTopUps(page);
      await inView(page, '#thirdPartyRecharge').click();
      await inView(page, '#phoneNo').fill(displayId);
      await inView(page, '#thirdPartyContinueBtn').click();
      await expect(inView(page, '#labelPhoneNumber')).toHaveText(displayId);
      await inView(page, '#radioItemValue0').check();
      await inView(page, '#moveTopayment').click();
      await expect(inView(page, 'kelda-choose-payment-method')).toContainText(displayId);
      await choosePaymentMethod(page, 'Saldo');
      await expect(checkStep(page)).toContainText(displayId);
      await pay(page);

      await expect(summaryStep(page)).toContainText(displayId);
      // The first offered amount depends on the country, so it is read from the charge instead of
      // being written here.
      const [{ amount }] = sandbox.state.charges;
      expect(sandbox.state.charges).toMatchObject([{ receiver: msisdn, kind: 'topups', paidWith: 'balance' }]);
      const [own, other] = ['ana', 'carla'].map((name) => sandbox.state.customer(name)?.lines[0].balance ?? 0);
      // What ana loses, carla gains. With an amount of 8,000 in `CO`, ana would have 48,000 −
      // 8,000 = 40,000 left, and carla 20,000 + 8,000 = 28,000.
      expect([own, other]).toEqual([12 * dollar - amount, 5 * dollar + amount]);
    });
  });
}

for (const [country, tag] of [
  ['PA', '@phone'],
  ['GT', '@desktop'],
  ['BO', '@phone'],
  ['CO', '@desktop'],
] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test('activates a double top-up for the line that is entitled to it', { tag }, async ({ page, sandbox }) => {
      // These objects belong to the sandbox's state, so the check at the end sees what the back
      // end has changed in the meantime.
      const [ana, carla] = ['ana', 'carla'].map((user) => sandbox.state.customer(user)?.lines[0]);
      await startAs(page, 'ana@kelda.test');
      await openTopUps(page);
      // Wait for the amounts first: a count of 0 would also hold while the page is still loading.
      await expect(inView(page, '#radioItemValue0')).toBeVisible();
      await expect(inView(page, '#doubleRecharge')).toHaveCount(0);
      await inView(page, '#thirdPartyRecharge').click();
      await inView(page, '#phoneNo').fill(carla?.account.displayId ?? '');
      await inView(page, '#thirdPartyContinueBtn').click();

      await inView(page, '#doubleRecharge').click();
      await expect(page.locator('ion-alert')).toContainText(carla?.account.displayId ?? '');
      // Lose the answer after the back end has activated the double top-up: the app must still show the success.
      sandbox.faults.add({ path: '/recharge/double', method: 'POST', drop: 'answer', times: 1 });
      await page.locator('ion-alert').getByRole('button', { name: 'Activar' }).click();
      await expect(page.getByText('Tu recarga doble está activa')).toBeVisible();
      // Once the double top-up is active, it must not be offered again.
      await expect(inView(page, '#doubleRecharge')).toHaveCount(0);
      expect([ana?.doubleTopUp, carla?.doubleTopUp]).toEqual([undefined, 'active']);
    });
  });
}

test('loads the amounts and the balance again at one press', { tag: '@phone' }, async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  // Wait for the first balance before adding the faults, so that they hit the later requests and
  // not this one.
  await expect(inView(page, 'kelda-master-component')).toContainText('B/. 12.00');
  // Without `times`, these faults last until they are cleared, so repeated requests fail too.
  for (const path of ['/balances', '/rechargeamounts']) sandbox.faults.add({ path, status: 500 });
  await openTopUps(page);
  const retry = inView(page, 'kelda-recargas').getByRole('button', { name: 'INTENTAR DE NUEVO' });
  await expect(retry).toBeVisible();
  // An unknown balance appears as `--`, not as zero or as the old amount.
  await expect(inView(page, 'kelda-modal-popup-header')).toContainText('--');
  sandbox.faults.clear();
  // A single click has to load both again, since the amounts and the balance are checked without
  // another one.
  await retry.click();
  await expect(inView(page, '#radio0')).toBeVisible();
  await expect(inView(page, 'kelda-modal-popup-header')).toContainText('B/. 12.00');
});
