/*
 * Feeds answers to the widget for calls or messages, and checks its text, its buttons and what it
 * reports. The first argument that `went` records tells the kind of destination: an outside
 * address, a page of the app, a web component or the purchases.
 */
import { expect, test } from 'vitest';
import type { CountryCode } from '@core/names/countries';
import { testWidget } from '../testing/test-widget';
import { CallsMessagesComponent } from './calls-messages.component';

/**
 * `isFor` selects the half of the answer that is shown. The title stands in as the heading if the
 * answer brings none.
 */
const calls = { title: 'Llamadas', isFor: 'callData' };
const messages = { title: 'Mensajes', isFor: 'messageData' };
const link = { show: true, type: 'link', label: 'Ver', externalUrl: 'https://x/1' };
const webComponent = { show: true, label: 'Más', slug: 'usage', supportedVersions: { min: '', max: '' } };
const purchase = { show: true, label: 'Comprar' };

test('the widget for messages lists no minutes', async () => {
  const { answer, text } = await testWidget(CallsMessagesComponent, { inputs: messages });
  const balance = (name: string) => [{ friendlyName: { formattedValue: name, show: true } }];
  // Both lists are filled, so the text proves that the widget picks one and ignores the other.
  await answer({ data: { voiceBalance: balance('Minutos'), smsBalance: balance('SMS') } });
  expect(text()).toBe('Mensajes SMS');
});

// With an address, the link opens it outside under the title's translation key. Without one, it
// opens a page below the current tab, and the query carries the encoded path of that tab for the
// way back.
test.each<[string, object, unknown[]]>([
  ['its address', { showDetail: link }, ['outside', 'https://x/1', 'USAGEDETAILS.DETAILTITLECALL', undefined, true]],
  [
    'the page below the tab if it has no address',
    { showDetail: { ...link, externalUrl: undefined } },
    ['page', '/movil/consumos/llamadas?previousRoute=%2Fmovil%2Fconsumos&data=llamadas'],
  ],
])('the details link opens %s', async (_, actions, expected) => {
  const { answer, press, went } = await testWidget(CallsMessagesComponent, { inputs: calls });
  await answer({ data: { voiceBalance: [] }, config: { actions } });
  await press('#verDetallesBtnClick');
  expect(went).toHaveBeenCalledWith(...expected);
});

test('a link to a web component replaces the details link', async () => {
  const { answer, card, press, went } = await testWidget(CallsMessagesComponent, { inputs: calls });
  // Both links have `show: true`, so the missing details button shows that the web component takes
  // precedence.
  await answer({ data: {}, config: { actions: { showDetail: link, showDetailWebComponent: webComponent } } });
  expect(card.querySelector('#verDetallesBtnClick')).toBeNull();
  await press('#showDetailWebComponentBtnClick');
  expect(went).toHaveBeenCalledWith('component', 'usage');
});

/**
 * With this value the purchase button belongs to the card for missing data, which chooses its
 * section separately.
 */
const empty = { noData: { value: 'empty' } };
// Only CO has different sections for the two buttons: "minutos" beside balances, but "minutes-sms"
// on the card without data. In PA the section depends on calls or messages instead, and stays the
// same with and without data.
test.each<[CountryCode, object, object, string]>([
  ['CO', calls, {}, 'minutos'],
  ['CO', calls, empty, 'minutes-sms'],
  ['PA', calls, {}, 'roaming'],
  ['PA', calls, empty, 'roaming'],
  ['PA', messages, {}, 'minutes-sms'],
  ['PA', messages, empty, 'minutes-sms'],
  ['GT', messages, {}, 'minutos'],
  ['GT', messages, empty, 'minutos'],
])('in %s the purchase button of %o with %o opens "%s"', async (country, inputs, data, section) => {
  const { answer, press, went } = await testWidget(CallsMessagesComponent, { country, inputs: { ...inputs } });
  await answer({ data, config: { actions: { purchase } } });
  await press('#comprarBtn');
  expect(went).toHaveBeenLastCalledWith('purchases', section);
});

// The event must be sent although nothing is displayed. The whole list is compared, so a further
// event would fail the test too.
test('hides the widget if the answer says "hide", and reports this', async () => {
  const { answer, text, events } = await testWidget(CallsMessagesComponent, { inputs: calls });
  await answer({ data: { noData: { value: 'hide' } }, config: { title: { value: 'Llamadas', show: true } } });
  expect(text()).toBe('');
  expect(events).toEqual([
    ['Message Displayed', { error_event: 'hide', message: 'Llamadas - ', event_type: 'No Data' }],
  ]);
});
