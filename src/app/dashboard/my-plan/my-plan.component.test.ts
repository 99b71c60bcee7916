/*
 * Feeds simulated answers to the plan widget and compares what it renders: the amounts and their
 * note, the address behind the button to change the plan, and the element ids of the texts.
 */
import { expect, test } from 'vitest';
import { testWidget } from '../testing/test-widget';
import { MyPlanComponent } from './my-plan.component';

/**
 * The extra fields are spread last, so a case can override the defaults, for example to hide an
 * amount.
 */
const sum = (formattedValue: string, fields: object = {}) => ({
  label: 'Cargo',
  formattedValue,
  show: true,
  ...fields,
});

// In the second case the note is the description of the basic amount, "sin roaming", and it
// follows both amounts. The third case also passes an empty string where a list of products is
// expected, which must not add a row or break the widget.
test.each<[string, object, string]>([
  ['one amount', { monthlyAmount: sum('$30', { description: 'con impuestos' }) }, 'Mi plan Cargo $30 con impuestos'],
  [
    'several amounts and their total',
    { basicMonthlyAmount: sum('$20', { description: 'sin roaming' }), monthlyAmount: sum('$30') },
    'Mi plan Cargo $20 Cargo $30 sin roaming',
  ],
  [
    'no amount that the back end hides',
    { monthlyAmount: sum('$30', { show: false }), productOfferingList: '' },
    'Mi plan',
  ],
])('the plan widget shows %s', async (_, data, expected) => {
  const { answer, card } = await testWidget(MyPlanComponent);
  await answer({ data });
  const texts = [...card.querySelectorAll('h2, dt, dd, p')].map(({ textContent }) => textContent?.trim());
  expect(texts.join(' ')).toBe(expected);
});

// The button carries both addresses in each case, so only its type can decide which one opens.
test.each([
  ['link', 'https://x/outside'],
  ['button', 'https://x/own'],
])('the button to change the plan opens the address meant for the type "%s"', async (type, address) => {
  const { answer, press, went, events } = await testWidget(MyPlanComponent);
  const updatePlanButton = {
    show: true,
    label: 'Cambiar',
    type,
    externalUrl: 'https://x/outside',
    url: 'https://x/own',
  };
  // The data is empty but present. Without it the widget would be hidden and there would be no
  // button to press.
  await answer({ data: {}, config: { actions: { updatePlanButton } } });
  await press('#openWebViewCambiar');
  expect(went).toHaveBeenCalledWith('outside', address, 'Cambiar', undefined, true);
  expect(events).toContainEqual([
    'Webview Clicked',
    { flag: 'Mi plan CAMBIAR', webview_path: address, journey: 'webview' },
  ]);
});

test('the texts of the plan have the ids by which hosts find them', async () => {
  const { answer, card } = await testWidget(MyPlanComponent);
  await answer({
    data: {
      accountState: sum('Activa'),
      productOfferingList: [sum('Ilimitado')],
      billingCycle: sum('Del 1 al 30'),
      endDate: sum('12/12'),
      basicMonthlyAmount: sum('$20'),
      monthlyAmount: sum('$30'),
    },
  });
  // Only the texts are compared, in the order of the page. The id "internet" is expected twice,
  // for the account state and for the basic amount.
  const texts = [...card.querySelectorAll('dd')].map(({ id, textContent }) => [id, textContent]);
  expect(texts).toEqual([
    ['internet', 'Activa'],
    ['itemformattedValue', 'Ilimitado'],
    ['billingCycleFormattedValue', 'Del 1 al 30'],
    ['endDateFormattedValue', '12/12'],
    ['internet', '$20'],
    ['monthlyAmountFormattedValue', '$30'],
  ]);
});
