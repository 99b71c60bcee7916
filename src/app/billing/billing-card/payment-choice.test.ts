/*
 * Checks which sum `amountToPay` returns for a bill of 100 whose oldest pending invoice is 40.
 * Each row of the table gives the bill's payment options, the choice, the typed text and the
 * expected amount, where undefined means that nothing can be paid.
 */
import { expect, test } from 'vitest';
import type { BillPaymentOption, CurrentBill } from '@core/records/billing';
import { moneyOf } from '@core/format/money';
import { amountToPay } from './payment-choice';

const total = { value: 'total', show: true } as const;
const part = { value: 'partial', show: true, isEditable: true } as const;
/**
 * One limit is a number and the other a string, so both forms must be read before they are
 * compared.
 */
const limited = { ...part, minPayment: 5, maxPayment: '100' };
const bill = (...payment: BillPaymentOption[]): CurrentBill => ({
  data: { dueAmount: { value: 100 }, oldestPendingInvoiceAmount: { value: 40 } },
  config: { options: { payment } },
});

// Both limits are inclusive: "5" and "100" pass, while "4.99" and "101" don't. The typed "7" is
// ignored when the whole bill is chosen (100) or the part is fixed (40).
test.each([
  ['the total', bill(total, limited), 'total', '7', 100],
  ['a part', bill(total, limited), 'partial', '12.50', '12.50'],
  ['a part typed with a comma', bill(total, limited), 'partial', '12,50', '12.50'],
  ['the smallest part', bill(total, limited), 'partial', '5', '5'],
  ['the greatest part', bill(total, limited), 'partial', '100', '100'],
  ['less than the smallest part', bill(total, limited), 'partial', '4.99', undefined],
  ['more than the greatest part, where the part is listed first', bill(limited, total), 'partial', '101', undefined],
  ['a part without limits', bill(total, part), 'partial', '1000', '1000'],
  ['a part whose limits are null', bill({ ...part, minPayment: null, maxPayment: null }), 'partial', '1000', '1000'],
  ['a part of zero', bill(total, part), 'partial', '0.00', undefined],
  ['a negative part', bill(total, part), 'partial', '-5', undefined],
  ['a part without a number', bill(total, part), 'partial', '1.2.3', undefined],
  ['the part that the back end fixed', bill(total, { ...part, isEditable: false }), 'partial', '7', 40],
  ['a part where none is offered', bill(total, { ...limited, show: false }), 'partial', '7', undefined],
] as const)('returns the amount to pay for %s', (_, shown, choice, typed, paid) => {
  // `toBe` is strict: amounts from the bill stay numbers, while typed ones stay strings.
  expect(amountToPay(shown, choice, typed, moneyOf.PA)?.amount).toBe(paid);
});

test('the bill has no amount to pay if the customer has a credit', () => {
  expect(amountToPay({ ...bill(total), data: { dueAmount: { value: -20 } } }, 'total', '', moneyOf.PA)).toBeUndefined();
});
