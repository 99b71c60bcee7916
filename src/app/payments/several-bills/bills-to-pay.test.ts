/*
 * Checks which bills are offered for a joint payment, when a bill counts as overdue, and how the
 * chosen bills are summed, grouped and reported. The tests share one set of bills, in which nearly
 * each entry stands for one reason to keep a bill or leave it out.
 */
import type { OpenBills } from '@core/records/billing';
import { expect, test } from 'vitest';
import { billsToPay, inPesos, paidTogether, reportOf, totalOf } from './bills-to-pay';

const selected = { value: true, show: true };
/**
 * `more` is spread last, so a test can replace any of the default fields.
 */
const bill = (id: string, value: number | string, more = {}) => ({
  invoiceId: { value: `v-${id}`, formattedValue: id },
  dueAmount: { value, formattedValue: `$ ${value}`, show: true },
  selected,
  ...more,
});

/**
 * Of the home bills, H1 is left out because it isn't selected. Of the mobile ones, M0 has a zero
 * amount, M1 has no number and M2 has no id, so only M3 remains.
 */
const details: OpenBills = {
  data: {
    home: [
      bill('H0', 1000.9, { billingAccountId: { value: 'b0', formattedValue: '8 0', show: true } }),
      null,
      bill('H1', 5000, { selected: { value: false, show: true } }),
      bill('H2', '2.000,50', { selected: { value: true, show: false } }),
    ],
    mobile: [
      bill('M0', 0),
      bill('M1', 'pronto'),
      { ...bill('M2', 10), invoiceId: null },
      bill('M3', 300, { targetMsisdn: { value: '573', formattedValue: '3', show: false } }),
    ],
  },
};

test('lists only offered bills that have an id and an amount', () => {
  const home = billsToPay(details, 'home');
  // H2 is the fourth entry but gets number 2: the `null` is dropped before numbering, while H1 is
  // filtered out afterwards and keeps number 1.
  expect(home).toMatchObject([
    { id: 'homePayment0', amount: 1000, account: '8 0', isRequired: false },
    { id: 'homePayment2', amount: 2000, account: undefined, isRequired: true },
  ]);
  expect(billsToPay(details, 'mobile').map(({ id }) => id)).toEqual(['mobilePayment3']);
  expect(billsToPay({ data: { home: '', mobile: null } }, 'home')).toEqual([]);
});

// A bill due today isn't overdue yet, because `isPast` compares with the start of the following
// day. Unreadable or missing days give an invalid date, for which the comparison is false.
test.each([
  ['01/02/2020', true],
  ['2020-02-01', true],
  ['31/12/2999', false],
  [new Date().toLocaleDateString('es'), false],
  ['pronto', false],
  [undefined, false],
])('marks a bill that is due on %s as overdue: %s', (formattedValue, isOverdue) => {
  const home = [bill('H0', 1, { dueDate: { formattedValue, show: true } })];
  expect(billsToPay({ data: { home } }, 'home')).toMatchObject([{ isOverdue }]);
});

test('adds up whole pesos, and names the bills in the order in which they were selected', () => {
  const [first, second] = billsToPay(details, 'home');
  const bills = [...billsToPay(details, 'mobile'), second, first];
  // 300 + 2000 + 1000 = 3300, from amounts cut to whole pesos before adding. The replacement is
  // needed because currency texts can contain a non-breaking space.
  expect(inPesos(totalOf(bills)).replace(/\s/g, ' ')).toBe('$ 3.300');
  expect(paidTogether(bills)).toEqual({ home: ['H2', 'H0'], mobile: ['M3'] });
  expect(reportOf(bills)).toEqual({
    invoice_amount: 3300,
    selected_contract_id: ['v-H2', 'v-H0'],
    selected_msisdn: ['573'],
  });
  // The first bill is a mobile one, so the key for contracts has to be absent and not an empty
  // list.
  expect(Object.keys(reportOf(bills.slice(0, 1)))).toEqual(['invoice_amount', 'selected_msisdn']);
});
