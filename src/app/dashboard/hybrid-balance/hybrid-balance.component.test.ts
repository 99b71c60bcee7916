/*
 * Runs the balance widget with successful and failed loads and checks its reports, its texts and
 * the places its buttons lead to. `went` records each navigation with its kind first, such as
 * `page`, `outside` or `purchases`, followed by the arguments.
 */
import { expect, test } from 'vitest';
import type { CountryCode } from '@core/names/countries';
import { testWidget } from '../testing/test-widget';
import { HybridBalanceComponent } from './hybrid-balance.component';

/**
 * The address depends on the type: with an empty or missing type the action has no address either,
 * which is how the cases below test the fallback.
 */
const action = (type?: string) => ({ show: true, label: 'Ir', type, externalUrl: type && 'https://x/1' });
/**
 * The balance has no actions unless a test passes them, and one further balance called "Bono".
 */
const balance = (actions: object = {}) => ({
  data: {
    coreBalance: { value: 12, formattedValue: '$12', show: true },
    BucketsBalanceList: [{ name: { formattedValue: 'Bono', show: true } }],
  },
  config: { details: { label: 'Otros', show: true }, actions },
});

// The number stands for the `refreshCard` input. When it is set, the same load is reported under
// the names for a refresh, and a start event comes before the outcome. The order of the events is
// checked, too.
test.each<[number | undefined, 'answer' | 'fail', string[]]>([
  [undefined, 'answer', ['Balance Loaded']],
  [undefined, 'fail', ['Server Response Failed', 'Balance Failed', 'Message Displayed']],
  [7, 'answer', ['Balance Refresh Started', 'Balance Refresh Completed']],
  [7, 'fail', ['Balance Refresh Started', 'Server Response Failed', 'Balance Refresh Failed', 'Message Displayed']],
])(
  'if the user’s last refresh was at %s, a load with the outcome "%s" is reported as %o',
  async (refreshCard, outcome, expected) => {
    const widget = await testWidget(HybridBalanceComponent, { inputs: { refreshCard } });
    await widget[outcome](balance());
    expect(widget.events.map(([event]) => event)).toEqual(expected);
  },
);

test('the balance widget offers to try again after a failure, and then shows the balance', async () => {
  const { fail, answer, press, text } = await testWidget(HybridBalanceComponent);
  // The failure must come before the press, because the button pressed here is the one that
  // repeats the request. The second outcome then answers that new request.
  await fail();
  await press('button');
  await answer(balance());
  expect(text()).toContain('$12');
});

// Colombia's transfer opens a page of the app even though the action has an address. For a top-up
// the address decides: with one the outside page opens, without one the purchase section, whose
// name differs by country.
test.each<[CountryCode, string, string, unknown[]]>([
  ['CO', '#transferLabel', 'link', ['page', 'saldoTransfer choice']],
  ['GT', '#transferLabel', 'link', ['outside', 'https://x/1', 'Ir', undefined, true]],
  // If the back end sends no address for the button, `openBrowser` tells the user that the page isn't available.
  ['GT', '#transferLabel', '', ['outside', undefined]],
  ['GT', '#reloadLabel', 'link', ['outside', 'https://x/1', 'Ir', undefined, true]],
  ['GT', '#reloadLabel', '', ['purchases', 'recharges']],
  ['CO', '#reloadLabel', '', ['purchases', 'recargas']],
])('in %s the button %s with an action of type "%s" opens %o', async (country, button, type, expected) => {
  const { answer, press, went } = await testWidget(HybridBalanceComponent, { country });
  await answer(balance({ transfer: action(type), reload: action(type) }));
  await press(button);
  // Compares only as many arguments as the case lists, so a case can leave out those that don't
  // matter to it.
  expect(went.mock.calls[0]?.slice(0, expected.length)).toEqual(expected);
});

// A label of null must give the default heading, not hide the list.
test.each([
  ['Otros', { show: true, label: 'Otros' }],
  ['Otros saldos', { show: true, label: null }],
])('other balances unfold below "%s"', async (heading, details) => {
  const { answer, press, text } = await testWidget(HybridBalanceComponent);
  const { data, config } = balance();
  await answer({ data, config: { ...config, details } });
  expect(text()).toContain(heading);
  // "Bono" is in the answer from the start, so its absence here proves that the list is folded.
  expect(text()).not.toContain('Bono');
  await press('#detailsLabel');
  expect(text()).toContain('Bono');
});
