/*
 * Checks which amount in a back end's answer becomes the payment's cost, and what is kept from
 * before. The records at the top are shared inputs: `newestPayment` returns a copy when the cost
 * changes, so later results can still be compared with the same `bill`.
 */
import { expect, test } from 'vitest';
import { moneyOf } from '../format/money';
import type { BillPayment, FollowedPayment, OrderedPayment } from '../payment/payment';
import { newestPayment } from './newest-payment';
import { costOf } from './price';

const payer = { selectedAccountNumber: '1' };
const bill: BillPayment = {
  ...payer,
  paymentFlowName: 'factura',
  enteredAmount: 25.5,
  isPartialPayment: false,
  segmentInvoiceAmount: 25.5,
  purchaseOrderDetail: {},
  config: {},
};
/**
 * `told` is the debt in the bill's details, while the part to pay is 10. If `told` is 10 too, the
 * two match and a later `dueAmount` of 12 is taken. If it is 25.5, they differ, so a `dueAmount`
 * of 30 counts as the whole debt and is ignored.
 */
const part = (told: number): BillPayment => ({
  ...bill,
  enteredAmount: 10,
  isPartialPayment: true,
  purchaseOrderDetail: { dueAmount: { value: told } },
});
const topUp: OrderedPayment = { ...payer, paymentFlowName: 'recargas', enteredAmount: '10' };
const offer: OrderedPayment = { ...payer, paymentFlowName: 'compras', packageInfo: { price: { value: 8 } } };

test.each<[string, OrderedPayment, object, object]>([
  ['a debt that changed', bill, { dueAmount: { value: 5.5 } }, { ordered: 5.5, cost: 5.5, before: 25.5 }],
  ['the same debt', bill, { dueAmount: { value: '25.50' } }, { ordered: 25.5 }],
  ['a debt without an amount', bill, { dueAmount: { show: false } }, { ordered: 25.5 }],
  [
    'a part of a bill, if the back end names the part',
    part(10),
    { dueAmount: { value: 12 } },
    { ordered: 12, cost: 12, before: 10 },
  ],
  ['a part of a bill, if the back end names the whole debt', part(25.5), { dueAmount: { value: 30 } }, { ordered: 10 }],
  ['a price that changed', offer, { amount: { value: [{ amount: 9 }] } }, { cost: 9, before: 8 }],
  ['taxes on top of a price', offer, { amount: { value: 9 }, subtotalAmount: { value: 8 } }, { cost: 9 }],
  [
    'a top-up that costs more than the line gets',
    topUp,
    { amount: { value: 11 } },
    { ordered: '10', cost: 11, before: 10 },
  ],
])('shows and sends the latest amount to pay that the back end has named: %s', (_, payment, told, expected) => {
  const newest = newestPayment(payment, told, moneyOf.PA);
  const ordered = 'enteredAmount' in newest ? newest.enteredAmount : undefined;
  // `toEqual` treats a missing key like undefined, so a row without `before` also asserts that no
  // former cost is set. In the row with taxes, the subtotal of 8 equals the known price, hence no
  // `before`.
  expect({ ordered, cost: newest.cost?.value, before: newest.formerCost?.value }).toEqual(expected);
});

test('uses the currency that was shown before for an amount that names none', () => {
  const inDollars = { ...bill, cost: { value: 25.5, amount: 25.5, currency: 'USD', text: 'US$ 25.50' } };
  // The 25.5 in the answer takes over USD from the known cost, so nothing differs and the very
  // same object comes back.
  expect(newestPayment(inDollars, { dueAmount: { value: 25.5 } }, moneyOf.NI)).toBe(inDollars);
  expect(newestPayment(inDollars, { dueAmount: { value: 30 } }, moneyOf.NI).cost?.text).toBe('US$\u00a030.00');
});

test('a payment whose amount has changed twice contains the previous amount and the original payment', () => {
  const once = newestPayment(bill, { dueAmount: { value: 5 } }, moneyOf.PA);
  const twice = newestPayment(once, { dueAmount: { value: 6 } }, moneyOf.PA);
  // The amounts run 25.5, 5, 6: `formerCost` moves on to 5, while `madeFrom` stays at the first
  // record.
  expect([twice.formerCost?.value, twice.madeFrom]).toEqual([5, bill]);
  expect(newestPayment(twice, { dueAmount: { value: 6 } }, moneyOf.PA)).toBe(twice);
});

test.each([
  ['an order with another amount', { amount: { value: 9 } }, { cost: 9, before: 8 }],
  ['a part of a bill, if the order names the whole bill', { dueAmount: { value: 30 } }, { cost: 8 }],
])('after an outside page, shows the latest amount to pay that the back end has named: %s', (_, told, expected) => {
  const subject = { cost: { value: 8, amount: 8, currency: 'PAB', text: 'B/. 8.00' } };
  // A cost in `subject` rules out `dueAmount`, so 30 is ignored and 8 stays, whereas `amount` is
  // still used.
  const followed: FollowedPayment = { ...payer, paymentFlowName: 'factura', subject };
  const newest = newestPayment(followed, told, moneyOf.PA);
  expect({ cost: costOf(newest, undefined, moneyOf.PA)?.value, before: newest.formerCost?.value }).toEqual(expected);
});
