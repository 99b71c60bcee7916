/*
 * Checks who may borrow, and how the card turns a loan balance into texts, a tracking event and a
 * repayment button. `answer` delivers the back end's reply, and `went` records where a press
 * leads.
 */
import { expect, test } from 'vitest';
import { planKindOf } from '@core/accounts/account-rules';
import type { CountryCode } from '@core/names/countries';
import { testWidget } from '../testing/test-widget';
import { BalanceCardComponent, canBorrow } from './balance-card.component';

const account = { businessUnit: 'mobile', msisdn: '1', billingType: 'PRE' } as const;
/**
 * The card decides by `amount` whether there is a debt, but shows and tracks `formattedValue`.
 */
const sum = (amount: number, formattedValue: string) => ({
  label: 'Total',
  formattedValue,
  value: [{ amount }],
  show: true,
});
const config = { actions: { actions: { purchase: { show: true, label: 'Pagar' } } } };

test.each<[string, CountryCode, boolean]>([
  ['PRE', 'CO', true],
  ['PRE', 'NI', false],
  ['HYB', 'PY', true],
  ['HYB', 'CO', false],
  ['POS', 'PA', false],
])('a line of the plan %s in %s may borrow: %s', (billingType, country, expected) => {
  // Plan and country count together: "PRE" may borrow in CO but not in NI, and "HYB" in PY but not
  // in CO.
  expect(canBorrow(planKindOf({ businessUnit: 'mobile', billingType }), country)).toBe(expected);
});

test('shows debt and credit, and offers to repay the debt', async () => {
  const { answer, card, press, went, events, text } = await testWidget(BalanceCardComponent, { account });
  await answer({ data: { totalDebt: sum(2, '$2'), creditAvailable: sum(5, '$5') }, config });
  expect(text()).toContain('$2');
  expect(events).toContainEqual(['Loan Balance Loaded', { credit_available: '$5', debt_amount: '$2' }]);
  await press('#buttonLabel0');
  expect(went).toHaveBeenCalledWith('purchases', 'recharges');
  expect(card.querySelector('#dueTotalAmount0')?.textContent).toBe('$2');
});

test('shows no repayment button if the debt is zero', async () => {
  const { answer, card } = await testWidget(BalanceCardComponent, { account });
  // The debt has `show: true`, so the card stays although there is no credit. Its amount of 0
  // isn't above zero, so the button gets no label.
  await answer({ data: { totalDebt: sum(0, '$0'), creditAvailable: null }, config });
  expect(card.querySelector('#dueTotalAmount0')).not.toBeNull();
  expect(card.querySelector('#buttonLabel0')).toBeNull();
});
