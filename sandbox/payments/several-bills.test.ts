/*
 * Tests orders that pay several bills at once, from the offer to the charges. A fresh client with
 * its own sandbox is started before each test and stopped afterwards, so charges made by one test
 * don't reach the next. The orders are created under one line of the customer, while the bills
 * they list belong to several accounts.
 */
import type { OpenBills, PaidTogether, SeveralBillsCard } from '@core/records/billing';
import type { OrderStatus, PurchaseOrder } from '@core/records/orders';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { listOf } from '../../src/app/core/format/values';
import { startClient, type Client } from '../testing/client';

let client: Client;
beforeEach(async () => (client = await startClient('elena', 'CO')));
afterEach(() => client.sandbox.stop());

const billing = () => `/mobile/billing/uuid/${client.customer.uuid}/muliple`;
const orders = () => `/payment/mobile/invoices/subscribers/${client.customer.lines[1].account.msisdn}/purchaseorders`;

async function order(invoices: PaidTogether, amount: number): Promise<string> {
  const answer = await client.send<PurchaseOrder>('POST', `${orders()}?_format=json`, {
    accountNumber: client.customer.lines[1].account.msisdn,
    amount,
    invoices,
    isPartialPayment: false,
    paymentMethod: 'creditCard',
    deviceId: 'd',
  });
  return answer.config?.params?.purchaseorderId ?? '';
}

const all: PaidTogether = { home: ['F-504-0912'], mobile: ['F-502-0912', 'F-503-0912'] };

test('an order can pay the open bills of several accounts, and then the offer to pay them together disappears', async () => {
  const { data } = await client.send<OpenBills>('GET', `${billing()}/details?_format=json`);
  // The first home bill is selected and can't be deselected, because it is overdue. The second
  // starts out deselected, because a card pays it automatically.
  expect(listOf(data?.home).map(({ selected }) => selected)).toEqual([
    { value: true, show: false },
    { value: false, show: true },
  ]);
  const id = await order(all, 372_000);
  const card = { deviceId: 'd', tokenizedCardId: client.customer.cards[0].id };
  // The same payment is sent twice, yet the list of charges below must hold one charge per bill:
  // 180,000 + 120,000 + 72,000 = 372,000.
  await client.send('PUT', `${orders()}/${id}?_format=json`, card);
  await client.send('PUT', `${orders()}/${id}?_format=json`, card);

  const { charges } = client.sandbox.state;
  expect(charges.map(({ order, amount }) => [order, amount])).toEqual([180_000, 120_000, 72_000].map((a) => [id, a]));
  const status = await client.send<OrderStatus>('GET', `${orders()}/${id}/status?attempt=1&_format=json`);
  expect(status.data).toMatchObject({
    amount: { value: 372_000 },
    multiplePaymentInvoices: { home: [{ amount: { value: 180_000 } }], mobile: [{}, {}] },
  });
  // The bill with automatic payment is still open, but it doesn't count towards the two bills that
  // the offer needs.
  expect(await client.send<SeveralBillsCard>('GET', `${billing()}/balances?_format=json`)).toEqual({
    data: { noData: { value: 'hide' } },
  });
});

// Apart from the first case, the amounts follow the listed bills, such as 180,000 + 120,000 +
// 120,000 = 420,000 for the repeated bill. A wrong sum therefore can't hide a missing check of the
// list.
test.each<[string, PaidTogether, number]>([
  ['an amount that differs from their sum', all, 372_001],
  ['a bill that a card pays automatically', { ...all, home: [...all.home, 'F-505-0912'] }, 652_000],
  ['all bills except the overdue one', { ...all, home: [] }, 192_000],
  ['the same bill twice', { ...all, mobile: ['F-502-0912', 'F-502-0912'] }, 420_000],
  ['a mobile bill in the list of home bills', { home: [...all.home, 'F-502-0912'], mobile: [] }, 300_000],
])('refuses an order for %s', async (_, invoices, amount) => {
  await expect(order(invoices, amount)).rejects.toThrow(/^4/);
});
