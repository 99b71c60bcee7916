/*
 * Checks that `openOrderOf` brings differently shaped answers into one form, and when it falls
 * back to the country's card brands or to the details of the purchase.
 */
import { expect, test } from 'vitest';
import type { PurchaseOrder } from '../records/orders';
import { openOrderOf } from './open-order';

const numberCard = { show: true, validations: { allowedCreditCards: ['amex'] } };
const card = { tokenizedCardId: { value: 'tok' } };
const billingDataForm = { nit: { value: 'CF' } };

test.each<[string, PurchaseOrder['config']]>([
  ['one record', { tokenizedCards: [card], forms: { newCardForm: { numberCard }, billingDataForm } }],
  [
    'a list of records',
    { cards: { tokenizedCards: [card] }, forms: [{ newCardForm: { numberCard } }, { billingDataForm }] },
  ],
  [
    'a list that came as a record',
    { tokenizedCards: { 1: card }, forms: { 1: { newCardForm: { numberCard } }, 2: { billingDataForm } } as object },
  ],
  ['the fields themselves', { tokenizedCards: [card], forms: { numberCard, billingDataForm } as object }],
])('reads an order’s forms for a new card and for billing data from %s', (_, config) => {
  const order = openOrderOf({ config }, 'PA');
  expect(order).toMatchObject({ cards: [card], allowedCards: ['amex'], billingDataForm });
  // Only `numberCard` is compared, because fields that come without a form around them make the
  // whole merged record the `newCardForm`, including `billingDataForm`.
  expect(order.newCardForm?.numberCard).toEqual(numberCard);
});

test('leaves out a card without an id, which could not pay', () => {
  // One card lacks the id field and another has null there; both must be dropped without an error.
  const tokenizedCards = [{ maskedCreditCardNumber: { value: '411111******1111' } }, { tokenizedCardId: null }, card];
  expect(openOrderOf({ config: { tokenizedCards } }, 'PA').cards).toEqual([card]);
});

test('accepts the card brands of the country if an order has neither a form for a new card nor stored cards', () => {
  expect(openOrderOf({}, 'CO')).toMatchObject({
    cards: [],
    allowedCards: ['visa', 'mastercard', 'amex', 'dinersclub'],
  });
  // The fallback covers only the brands: the missing form stays undefined.
  expect(openOrderOf({}, 'CO').newCardForm).toBeUndefined();
});

test('takes the price of a purchase from its details if the order doesn’t name it', () => {
  const details = { data: { amount: { show: true, formattedValue: 'B/. 1.00' } } };
  const amountIn = (data: PurchaseOrder['data']) => openOrderOf({ data }, 'PA', details).data['amount'];
  expect(amountIn(null)).toEqual(details.data.amount);
  // The order's own 1.07 wins over the 1.00 of the details, which count only where the order names
  // no amount.
  expect(amountIn({ amount: { show: true, formattedValue: 'B/. 1.07' } })?.formattedValue).toBe('B/. 1.07');
});
