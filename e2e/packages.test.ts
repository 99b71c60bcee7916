/*
 * Buys packages in several countries and checks the way from the choice to the new balance, and
 * also what the app sends and stores of a card. The purchases run through the shared steps, and
 * the sandbox then tells what was charged. For the tests about card data, `recordTraces` must
 * start before the app opens, so that nothing escapes it. The sandbox's keys open the encrypted
 * payment afterwards, which shows that the right data arrived in it.
 */
import { expect, startAs, test } from './app';
import {
  chooseCard,
  choosePackage,
  checkStep,
  goBackToStart,
  inView,
  openTab,
  pay,
  choosePaymentMethod,
  summaryStep,
  typeNewCard,
  futureExpiry,
} from './purchases';
import { tracesContaining, recordTraces } from './traces';

// The price is taken from the balance: in PA it falls to 11.00, while the purchase by card below
// leaves it at 12.00.
for (const [country, balance, tag] of [
  ['PA', 'B/. 11.00', '@desktop'],
  ['CO', '$ 44.000', '@phone'],
] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test('buys a package from the balance, and shows it at once', { tag }, async ({ page, sandbox }) => {
      await startAs(page, 'ana@kelda.test');
      await choosePackage(page, 'Internet 1 GB');
      await choosePaymentMethod(page, 'Saldo');
      await expect(checkStep(page)).toContainText('Saldo de recargas');
      await pay(page);

      await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
      expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 1 GB', paidWith: 'balance' }]);
      await goBackToStart(page);
      await openTab(page, 'Consumos');
      // Both the lower balance and the new package must be visible without a reload, so the app
      // has to refresh them after the purchase.
      await expect(inView(page, 'kelda-master-component')).toContainText(balance);
      await expect(inView(page, 'kelda-master-component')).toContainText('Internet 1 GB');
    });
  });
}

test('buys a package with a stored card, and sends and stores its code only encrypted', async ({ page, sandbox }) => {
  const traces = await recordTraces(page);
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '4444', '7391');
  await pay(page);

  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 1 GB', paidWith: 'Mastercard **** 4444' }]);
  // The path also serves requests with other methods. The PUT is the one that carries the card's
  // data.
  const [payment] = sandbox.requests.to('/purchaseorders/').filter(({ method }) => method === 'PUT');
  expect(sandbox.state.cardKeys.decryptCardData(JSON.parse(payment.body))).toMatchObject({ cvv: '7391' });
  // First prove that the recorder saw the payment. Without this check, an empty recording would
  // also pass the search for the code below.
  expect(traces.some((trace) => trace.includes(payment.body))).toBe(true);
  expect(tracesContaining(traces, '7391')).toEqual([]);
  await goBackToStart(page);
  // The balance must stay untouched, because the card has paid.
  await expect(inView(page, 'kelda-master-component')).toContainText('B/. 12.00');
  await expect(inView(page, 'kelda-master-component')).toContainText('Internet 1 GB');
});

test('asks for missing data of the invoice at the check', { tag: '@phone' }, async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  const customer = sandbox.state.customer('ana');
  // Change the sandbox's customer in place, before the purchase begins. Each field emptied here
  // must appear in the notice below under its label.
  if (customer) Object.assign(customer, { givenName: '', familyName: '', email: undefined, documents: [] });
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
  // This first press doesn't buy: it leads to the notice, and the customer stays at the check.
  await pay(page);
  const notice = checkStep(page).getByRole('alert');
  await expect(notice).toContainText('Datos que faltan: Nombre completo, RUC, Correo electrónico.');

  await inView(page, '#editInvoiceDetails').click();
  // The keys are the ids of the form's fields. What the notice calls RUC goes into the field
  // `nit`.
  for (const [id, text] of Object.entries({ fullname: 'Ana Morales', nit: '8123456', email: 'ana@kelda.test' }))
    await inView(page, `#${id}`).fill(text);
  await inView(page, '#updateInvoiceDetails').click();
  await expect(checkStep(page)).toContainText('8123456');
  await expect(notice).toBeHidden();
  // The same button completes the purchase now, so the correction must not make the customer start
  // again.
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
});

// The form for a new card asks for different additional data in each country: a document number in
// CO and an address in GT.
for (const [country, more, tag] of [
  ['CO', { documentNumber: '1020304050' }, '@desktop'],
  ['GT', { address: '6a avenida 10-20' }, '@phone'],
] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test('pays with a new card, and never sends or stores it unencrypted', { tag }, async ({ page, sandbox }) => {
      const card = { number: '4242424242424242', code: '983' };
      const traces = await recordTraces(page);
      await startAs(page, 'ana@kelda.test');
      await choosePackage(page, 'Internet 1 GB');
      await choosePaymentMethod(page, 'Tarjeta');
      await typeNewCard(page, card, more);
      await expect(checkStep(page)).toContainText('4242');
      await pay(page);

      await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
      expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 1 GB', paidWith: 'VISA **** 4242' }]);
      const [payment] = sandbox.requests.to('/purchaseorders/').filter(({ method }) => method === 'PUT');
      const opened = sandbox.state.cardKeys.decryptCardData(JSON.parse(payment.body));
      // The app must complete the year before encrypting it. `slice(2)` drops the first two digits
      // of the expiry, so `1230` would give `2030`.
      expect(opened).toMatchObject({
        numberCard: card.number,
        cvv: card.code,
        expirationYear: `20${futureExpiry.slice(2)}`,
      });
      expect(traces.some((trace) => trace.includes(payment.body))).toBe(true);
      // Search for the number and the code separately, since either could leak alone. Joined in
      // one list, the traces found appear in the message if the check fails.
      expect([...tracesContaining(traces, card.number), ...tracesContaining(traces, card.code)]).toEqual([]);
    });
  });
}
