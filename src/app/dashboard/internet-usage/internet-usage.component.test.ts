/*
 * Checks the data widget's gauge, the way it opens the details, and its card for an answer without
 * usage. The address of the details can expire, so several tests control when each request is
 * answered and then look at `went` to see what was opened.
 */
import { expect, test } from 'vitest';
import { testWidget } from '../testing/test-widget';
import { InternetUsageComponent } from './internet-usage.component';

/**
 * Half of the data is left: 1536 of 3072. `fields` replaces whole top-level entries such as `data`
 * or `config`, while `showDetail` changes single properties of the details action.
 */
const usage = (fields: object = {}, showDetail: object = {}) => ({
  data: {
    summaryRemainingValue: { value: '1536', formattedValue: '1.5 GB', show: true },
    summaryReservedAmount: { value: '3072', formattedValue: '3 GB', label: 'de', show: true },
  },
  config: { actions: { showDetail: { show: true, type: 'link', label: 'Ver', ...showDetail } } },
  ...fields,
});

// 100 * 1536 / 3072 gives 50 %. In the second case the back end sends no text for the value 0, so
// the widget has to write "0GB" itself.
test.each([
  ['1536', '1.5 GB', '50 %', '1.5 GB'],
  ['0', '', '0 %', '0GB'],
])(
  'if %s of 3072 MB are left and the back end’s text is "%s", the data widget shows %s and "%s"',
  async (value, formattedValue, share, text) => {
    const { answer, card } = await testWidget(InternetUsageComponent);
    const { data, config } = usage();
    await answer({ data: { ...data, summaryRemainingValue: { value, formattedValue, show: true } }, config });
    expect(card.querySelector('[role=meter]')?.getAttribute('aria-valuetext')).toBe(share);
    // Non-breaking spaces count as `\s`, so replacing them lets the expected text use ordinary
    // spaces.
    expect(card.querySelector('kelda-gauge')?.textContent?.replace(/\s/g, ' ')).toBe(`${text}de 3 GB`);
  },
);

// An outside page needs both the type "link" and an address. Each case lacks one of them.
test.each([
  ['of type "button"', { type: 'button', externalUrl: 'https://x/1' }],
  ['without an address', {}],
])('a details action %s opens the page below the tab', async (_, showDetail) => {
  const { answer, press, went } = await testWidget(InternetUsageComponent);
  await answer(usage({}, showDetail));
  await press('#verDetallesBtnClick');
  expect(went).toHaveBeenCalledWith('page', '/movil/consumos/datos');
});

test("loads an expired answer again before the details open, and doesn't open them if that fails", async () => {
  const stale = usage({ expirationDate: '2020-01-01T00:00:00Z' }, { externalUrl: 'https://x/old' });
  const { answer, fail, press, went } = await testWidget(InternetUsageComponent);
  await answer(stale);
  await press('#verDetallesBtnClick');
  // The press has started a new request, which this answers. It brings the new address but keeps
  // the expired date, so the next press has to load again as well.
  await answer({ ...stale, config: usage({}, { externalUrl: 'https://x/new' }).config });
  // The old address must not appear among the calls.
  expect(went.mock.calls).toEqual([['outside', 'https://x/new', 'Consumo de Internet', undefined, true]]);

  await press('#verDetallesBtnClick');
  await fail();
  // Still the one call from before: after the failed load the outdated address isn't used.
  expect(went).toHaveBeenCalledOnce();
});

test('the data widget shows the back end’s message and the allowed buttons if the answer contains no usage', async () => {
  const { answer, press, text, went } = await testWidget(InternetUsageComponent);
  // The details action is hidden and the purchase action allowed, so just one of the two buttons
  // may appear in the card's text.
  const actions = { purchase: { show: true, label: 'Comprar' }, showDetail: { show: false } };
  await answer({ data: { noData: { value: 'empty' } }, config: { message: 'Sin paquetes', actions } });
  expect(text()).toBe('Consumo de InternetSin paquetes Comprar Consumo de Internet');
  await press('#comprarBtn');
  expect(went).toHaveBeenCalledWith('purchases', 'megapack-internet');
});
