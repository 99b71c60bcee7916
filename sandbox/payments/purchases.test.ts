/*
 * Tests purchases from the app's side: requests go through a client to a running sandbox, and the
 * results are checked both in the answers and in the sandbox's own state. A test first calls
 * `enter`, which starts the client for a customer and, if given, a country. Most then create an
 * order with `order`, pay it with `pay` and read its state with `stateOf`; purchases from the
 * balance or with the bill use one request without an order. The helpers read the shared `client`
 * when they are called, so they work only after `enter`.
 */
import type { CurrentBill } from '@core/records/billing';
import type { CardForms } from '@core/records/cards';
import type { AvailableOffers } from '@core/records/offers';
import type { BalancePurchase, OrderDetails, OrderStatus, PurchaseOrder } from '@core/records/orders';
import { afterEach, describe, expect, test } from 'vitest';
import { moneyOf, sumIn } from '../../src/app/core/format/money';
import { listOf } from '../../src/app/core/format/values';
import { startClient, type Client } from '../testing/client';
import { specialCards } from '../world/bank';
import { owed } from '../world/lines';

let client: Client;
const enter = async (...options: Parameters<typeof startClient>) => (client = await startClient(...options));
// Stops the sandbox of the test that just ran, so charges and balances don't carry over. A test
// that left out `enter` would reach a stopped sandbox.
afterEach(() => client.sandbox.stop());

const deviceId = 'device-1';
const invoiceData = { fullname: 'Ana Morales', nit: '8-123-456', address: '', email: 'ana@kelda.test' };

/** Returns the first mobile line of a customer, by default the signed-in one. */
function lineOf(user = client.customer.user) {
  // `line` is the sandbox's live object, so its balance and bill change with purchases, and tests
  // must copy the numbers they want to compare later.
  const line = client.sandbox.state.customer(user)?.lines[0];
  if (!line?.account.msisdn) throw new Error('No mobile line');
  return { ...line.account, line, number: line.account.msisdn };
}

/**
 * The number in the path is the paying line. The receiving line goes into the query as
 * `targetMsisdn`.
 */
const orders = (kind: string, number = lineOf().number) =>
  `/payment/mobile/${kind}/subscribers/${number}/purchaseorders`;

/** Creates an order and returns its id. */
async function order(kind: string, body: object, target = lineOf().number): Promise<string> {
  const query = kind === 'invoices' ? '' : `targetMsisdn=${target}&`;
  const answer = await client.send<PurchaseOrder>('POST', `${orders(kind)}?${query}_format=json`, {
    paymentMethod: 'creditCard',
    deviceId,
    ...body,
  });
  // Without an id in the answer this returns an empty string, so the failure shows up in the next
  // request and not here.
  return answer.config?.params?.purchaseorderId ?? '';
}

const pay = (kind: string, id: string, card: object, target = lineOf().number) => {
  const query = kind === 'invoices' ? '' : `targetMsisdn=${target}&`;
  // Invoice data goes along with all payments, because the sandbox demands it for everything but
  // bills. `card` comes last and can replace it.
  return client.send('PUT', `${orders(kind)}/${id}?${query}_format=json`, { billingData: invoiceData, ...card });
};

/**
 * Calling this can change the order: the sandbox counts status requests, and `force` closes an
 * order that is still open.
 */
async function stateOf(kind: string, id: string, attempt = 1, force = false): Promise<string | null | undefined> {
  const query = `targetMsisdn=${lineOf().number}&attempt=${attempt}${force ? '&force=true' : ''}`;
  const path = `${orders(kind)}/${id}/status?${query}&_format=json`;
  return (await client.send<OrderStatus>('GET', path)).data?.stateOrder?.value;
}

/**
 * A function and not a constant, because the cards are known only once `enter` has signed a
 * customer in.
 */
const storedCard = () => ({ deviceId, tokenizedCardId: client.customer.cards[0].id });
const newCard = (numberCard: string, cvv = '123') =>
  client.encryptCard({ numberCard, cvv, name: 'ANA MORALES', expirationMonth: '12', expirationYear: '2099' });

/**
 * Keeps duplicates, so a package that was delivered twice appears twice.
 */
const packageNames = (line = lineOf().line) => line.packages.map(({ name }) => name);

describe('a package', () => {
  test('is charged once, however often the order is confirmed', async () => {
    await enter('ana');
    const id = await order('packets', { offerId: '1001' });
    await pay('packets', id, storedCard());
    // The order is no longer open, so this request succeeds without paying again.
    await pay('packets', id, storedCard());
    expect(await stateOf('packets', id)).toBe('FULFILLMENT_COMPLETE');
    expect(packageNames().filter((name) => name === 'Internet 1 GB')).toHaveLength(1);
    // Comparing the whole list proves two things at once: there is a single charge, and it has
    // exactly these fields.
    expect(client.sandbox.state.charges).toEqual([
      {
        order: id,
        customer: 'ana@kelda.test',
        kind: 'packets',
        flow: 'compras',
        product: 'Internet 1 GB',
        offerId: '1001',
        receiver: lineOf().number,
        amount: 1,
        currency: 'PAB',
        payer: lineOf().number,
        method: 'creditCard',
        paidWith: 'VISA **** 1111',
      },
    ]);
  });

  test('is bought once if the answer to the payment is lost', async () => {
    await enter('ana');
    const id = await order('packets', { offerId: '1001' });
    // The sandbox carries out the payment and only its answer is lost. The client sees an error,
    // yet the status below reports a completed order.
    client.sandbox.faults.add({ path: '/purchaseorders/', method: 'PUT', drop: 'answer', times: 1 });
    await expect(pay('packets', id, storedCard())).rejects.toThrow('terminated');
    expect(await stateOf('packets', id)).toBe('FULFILLMENT_COMPLETE');
    expect(client.sandbox.state.charges).toHaveLength(1);
  });

  test('costs the price in its details, and is refused if the balance is too small', async () => {
    await enter('ana');
    const { line, number } = lineOf();
    // Pays exactly the amount that the details show, so a difference between the displayed and the
    // expected price would make the purchase fail.
    const buy = async (packetId: string) => {
      const path = `/mobile/upselling/subscribers/${number}/packets/orderdetails?targetMsisdn=${number}`;
      const details = await client.send<OrderDetails>('GET', `${path}&packetId=${packetId}&deviceId=d&_format=json`);
      const { amount, currency } = sumIn(details.data?.amount, moneyOf.PA) ?? {};
      const purchase = await client.send<BalancePurchase>(
        'POST',
        `/mobile/upselling/subscribers/${number}/acquiredoffers?targetMsisdn=${number}&_format=json`,
        { packageId: packetId, paymentAmount: amount, paymentCurrencyId: currency, paymentMethodName: 'coreBalance' },
      );
      return { amount: Number(amount), worked: purchase.data?.result?.value };
    };
    const before = line.balance;
    const { amount, worked } = await buy('1003');
    expect([worked, line.balance]).toEqual([true, before - amount]);
    expect(packageNames()).toContain('Internet 5 GB');
    // Too small a balance is no failed request: the answer arrives with the result `false`, and
    // neither the balance nor the packages change.
    expect(await buy('1005')).toMatchObject({ worked: false });
    expect(line.balance).toBe(before - amount);
    expect(packageNames()).not.toContain('Internet 40 GB');
  });
});

describe('a payment with a test card', () => {
  // Each row gives the outcome of the card, the states seen in successive status requests and the
  // number of charges at the end. A late order is charged only when its third request settles it.
  test.each([
    ['is refused after the order was accepted', 'refused', ['PAYMENT_NON_COMPLETE'], 0],
    ['stays pending', 'pending', [1, 2, 3, 4, 5].map(() => 'PAYMENT_PENDING'), 0],
    [
      'is completed at the third status request',
      'late',
      ['PAYMENT_PENDING', 'PAYMENT_PENDING', 'FULFILLMENT_COMPLETE'],
      1,
    ],
  ] as const)('%s', async (_, outcome, states, charges) => {
    await enter('ana');
    const id = await order('packets', { offerId: '1001' });
    await pay('packets', id, await newCard(specialCards[outcome]));
    const seen = [];
    // Only the pending row is long enough for a fifth request, which is sent with `force`. It
    // shows that forcing settles late orders and closes open ones but leaves pending ones as they
    // are.
    for (let attempt = 1; attempt <= states.length; attempt++)
      seen.push(await stateOf('packets', id, attempt, attempt === 5));
    expect(seen).toEqual(states);
    expect(client.sandbox.state.charges).toHaveLength(charges);
  });

  // Here the payment request itself fails with 402, whereas the card with the outcome "refused"
  // above lets it succeed and shows the refusal only in the status.
  test.each([
    ['is declined at once', specialCards.declined, '123', '402: Tu banco rechazó la tarjeta.'],
    [
      'is declined because of its security code',
      '4111111111111111',
      '000',
      '402: El código de seguridad no es correcto.',
    ],
  ])('%s', async (_, number, code, message) => {
    await enter('ana');
    const id = await order('packets', { offerId: '1001' });
    await expect(pay('packets', id, await newCard(number, code))).rejects.toThrow(message);
    expect(await stateOf('packets', id, 1, true)).toBe('PAYMENT_NON_COMPLETE');
    expect(client.sandbox.state.charges).toEqual([]);
  });
});

test("a top-up for another line is paid from the customer's own balance", async () => {
  await enter('ana');
  const own = lineOf();
  const other = lineOf('carla');
  // Copies the two numbers, since both line objects change with the purchase.
  const before = [own.line.balance, other.line.balance];
  const path = `/mobile/upselling/subscribers/${own.number}/acquiredoffers?targetMsisdn=${other.number}&_format=json`;
  const paymentMethodName = 'coreBalance';
  const body = { packageId: 'recarga', paymentAmount: '5.50', paymentCurrencyId: 'PAB', paymentMethodName };
  await client.send('POST', path, body);
  // The text "5.50" is read as the number 5.5, which leaves one balance and arrives in full on the
  // other.
  expect([own.line.balance, other.line.balance]).toEqual([before[0] - 5.5, before[1] + 5.5]);
});

test('a purchase with the bill needs the code that was sent', async () => {
  await enter('carla', 'GT');
  const { line, number, displayId } = lineOf();
  const before = owed(line.bill);
  // Purchases with a one-time code go to the older one of Guatemala's two back ends. Their path contains the number of
  // the paying line without the dialling prefix.
  const path = `/mobile/upselling/subscribers/${displayId}/acquiredoffers?targetMsisdn=${number}&_format=json`;
  const paymentMethodName = 'invoiceChargeSecurity';
  const body = { packageId: '1001', paymentAmount: 8, paymentCurrencyId: 'GTQ', paymentMethodName };
  const payWithCode = (verificationCode: string) => client.send('POST', path, { ...body, verificationCode }, 'cms');
  // Even the right code is refused as long as none has been sent to the line.
  await expect(payWithCode('123456')).rejects.toThrow('El código');
  const message = { templateId: 'COMPRA' };
  await client.send('POST', `/mobile/otp/subscribers/${number}/code?_format=json`, message, 'cms');
  // The later success with "123456" shows that a wrong attempt doesn't use up the code.
  await expect(payWithCode('111111')).rejects.toThrow('El código');
  // Neither refused attempt may have added anything to the bill.
  expect(owed(line.bill)).toBe(before);
  await payWithCode('123456');
  expect(owed(line.bill)).toBe(before + 8);
});

describe('a bill', () => {
  const bill = async () => {
    const path = `/mobile/billing/subscribers/${lineOf().number}/balance?_format=json`;
    return (await client.send<CurrentBill>('GET', path)).data;
  };

  test('shows the rest after a part payment, and that it is paid after the full payment', async () => {
    await enter('bruno');
    const due = owed(lineOf().line.bill);
    const accountNumber = lineOf().number;
    const part = await order('invoices', { amount: '10', accountNumber, isPartialPayment: true });
    await pay('invoices', part, storedCard());
    expect((await bill())?.dueAmount?.value).toBe(due - 10);
    const rest = await order('invoices', { amount: due - 10, accountNumber, isPartialPayment: false });
    // Both orders for the rest must be created before either is paid, because a bill that is
    // already paid accepts no new order. With a bill of 30 and a part payment of 10, each is for
    // 20.
    const again = await order('invoices', { amount: due - 10, accountNumber, isPartialPayment: false });
    await pay('invoices', rest, storedCard());
    expect((await bill())?.alert?.value).toBe('Tu factura está pagada.');
    // The request succeeds, but the bill now owes 0, which is less than the amount of the order.
    // Nothing is delivered or charged, and the status reports the failure.
    await pay('invoices', again, storedCard());
    expect(await stateOf('invoices', again)).toBe('PAYMENT_NON_COMPLETE');
    expect(client.sandbox.state.charges.map(({ amount }) => amount)).toEqual([10, due - 10]);
  });

  // Bruno's bill is 30. A full payment must match it exactly, so 10 is refused; a part payment
  // must lie between 2 and 30, so 1 is refused. The last row replaces the account number that the
  // test fills in.
  test.each([
    ['another amount than the bill', { amount: 10, isPartialPayment: false }, 'La factura es de 30.'],
    ['less than the smallest part payment', { amount: 1, isPartialPayment: true }, 'entre 2 y 30'],
    ["another customer's account", { amount: 30, isPartialPayment: false, accountNumber: '50760000000' }, 'another'],
  ])('accepts no order for %s', async (_, body, message) => {
    await enter('bruno');
    await expect(order('invoices', { accountNumber: lineOf().number, ...body })).rejects.toThrow(message);
  });
});

describe('the payment of an order is refused', () => {
  test("if the request names another kind, another line or another customer's card", async () => {
    await enter('ana');
    const id = await order('packets', { offerId: '1001' });
    // The first two expected texts come from different checks in `ownOrder`: one compares the kind
    // and line in the path, the other the target in the query.
    await expect(pay('topups', id, storedCard())).rejects.toThrow('another kind');
    await expect(pay('packets', id, storedCard(), lineOf('carla').number)).rejects.toThrow('another line');
    await expect(pay('packets', id, { deviceId, tokenizedCardId: 'bruno-card-1' })).rejects.toThrow('403');
    expect(client.sandbox.state.charges).toEqual([]);
  });

  test('if it contains an unencrypted card number or security code', async () => {
    await enter('ana');
    const id = await order('packets', { offerId: '1001' });
    const card = await newCard('4111111111111111');
    // Each request spoils one field of a valid encrypted card. One order is enough for all three,
    // because these refusals leave it open; a refused order would answer with another message.
    await expect(pay('packets', id, { ...card, numberCard: '4111111111111111' })).rejects.toThrow('not encrypted');
    await expect(pay('packets', id, { ...card, cvv: '123' })).rejects.toThrow('not encrypted');
    // The card fields are valid here. The number in an additional field is enough for a refusal.
    await expect(pay('packets', id, { ...card, label: '4111111111111111' })).rejects.toThrow('in the clear');
  });
});

test("a card registered at the processor's page pays the order", async () => {
  await enter('ana', 'PY');
  const { number } = lineOf();
  const path = `${orders('packets')}?targetMsisdn=${number}&_format=json`;
  // Doesn't use `order`, because Paraguay reads the method from `paymentMethodName`.
  const made = await client.send<PurchaseOrder>('POST', path, {
    offerId: '1001',
    paymentMethodName: 'bancard',
    deviceId,
  });
  // `forms` can be a single form or a list; `flat` turns both into a list.
  const [form] = [made.config?.forms].flat() as CardForms[];
  const process = form.newBancardForm?.processId;
  await client.outside('/backend/processor/card', { process, number: '5105105105105100', month: '12', year: '2099' });

  const id = made.config?.params?.purchaseorderId ?? '';
  const again = await client.send<PurchaseOrder>('GET', `${orders('packets')}/${id}?_format=json`);
  // The new card is expected at the end of the list. The check of its last digits makes sure that
  // no older card pays.
  const card = listOf(again.config?.tokenizedCards).at(-1);
  expect(card?.maskedCreditCardNumber?.formattedValue).toBe('**** 5100');
  await pay('packets', id, { deviceId, tokenizedCardId: card?.tokenizedCardId?.value });
  expect(client.sandbox.state.charges[0]?.paidWith).toBe('Mastercard **** 5100');
});

test.each([
  ['CO', 'recargas', '1001-TC'],
  ['GT', 'recharges', '1001'],
] as const)('%s has its own names for top-up offers and ids for ordered packages', async (country, topUps, offerId) => {
  await enter('ana', country);
  const { number } = lineOf();
  const path = `/mobile/upselling/subscribers/${number}/availableoffers?_format=json`;
  const { data } = await client.send<AvailableOffers>('GET', path);
  expect(listOf(data?.sections).at(-1)?.class).toBe(topUps);
  // Both ids stand for the same offer: Colombia's orders add "-TC" to "1001", Guatemala's use the
  // id unchanged. Either way "Internet 1 GB" must arrive.
  const id = await order('packets', { offerId });
  await pay('packets', id, storedCard());
  expect(packageNames()).toContain('Internet 1 GB');
});
