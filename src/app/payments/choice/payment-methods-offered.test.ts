/*
 * Checks how the back end's description of payment methods and purchase frequencies becomes the
 * lists, labels and notices that the customer sees. The functions under test are pure, so each
 * case passes a small config and compares the result, without Angular's injector or mocks.
 */
import type { PaymentMethodMap } from '@core/records/orders';
import { noticeOf } from '@core/payment/payment-facts';
import { expect, test } from 'vitest';
import { frequenciesOf, methodsOf, preselectedFrequency } from './payment-methods-offered';

/**
 * Each entry covers one rule. `CREDITCARD` is found regardless of case, while `Async_Nueva` is
 * dropped because its key is unknown, although the name inside it is a known one. `Async_PSE` is
 * hidden, `bancard` has no data, and `Async_Wompi` is left out although it is shown and recurrent.
 */
const methods: PaymentMethodMap = {
  Async_Wompi: { paymentMethodName: 'Async_Wompi', show: true, isRecurrent: true },
  coreBalance: { paymentMethodName: 'coreBalance', show: true },
  CREDITCARD: { paymentMethodName: 'creditCard', show: true, isRecurrent: true },
  Async_PSE: { paymentMethodName: 'Async_PSE', show: false },
  Async_Nueva: { paymentMethodName: 'Async_Nequi', show: true },
  bancard: undefined,
};

// `coreBalance` has no `isRecurrent`, so it disappears from the second list.
test.each([
  ['once', false, ['coreBalance', 'creditCard']],
  ['repeatedly', true, ['creditCard']],
])('lists the methods that can pay a package bought %s, in the given order', (_, renews, expected) => {
  const config = { actions: { paymentMethods: [methods] } };
  expect(methodsOf(config, renews).map((option) => option.paymentMethodName)).toEqual(expected);
  expect(noticeOf(config.actions.paymentMethods)).toBeUndefined();
});

// `paymentMethods` may hold a single notice instead of a list. The label wins over the value, and
// a hidden notice gives no text; in none of these cases may a method be listed.
test.each([
  [{ show: true, label: 'Hoy no hay pagos', value: 'x' }, 'Hoy no hay pagos'],
  [{ show: true, value: 'Vuelve mañana' }, 'Vuelve mañana'],
  [{ show: false, label: 'Hoy no hay pagos' }, undefined],
  [undefined, undefined],
])('returns the notice that the back end sends instead of methods: %o', (paymentMethods, text) => {
  expect(noticeOf(paymentMethods)).toBe(text);
  expect(methodsOf({ actions: { paymentMethods } })).toEqual([]);
});

// A null label falls back to the name of the method's group, or else to its code without the
// prefix, as `Async_Nequi` becomes "Nequi".
test('names a method that has no label', () => {
  const bare = { show: true, label: null };
  const paymentMethods = [{ creditCard: bare, Async_Nequi: bare, coreBalance: { show: true, label: 'Mi saldo' } }];
  const names = methodsOf({ actions: { paymentMethods } }).map(({ label }) => label);
  expect(names).toEqual(['Tarjeta de crédito o débito', 'Nequi', 'Mi saldo']);
});

test('lists "once" first, and preselects the marked frequency', () => {
  // `recurrent` is declared first on purpose of the check: the expected order can't come from the
  // order of the keys.
  const options = {
    recurrent: { show: true, value: true, label: 'Siempre' },
    once: { show: true, value: false, label: 'Una vez' },
  };
  const config = (show: boolean) => ({ actions: { purchaseFrecuency: { show, options } } });
  expect(frequenciesOf(config(true)).map(({ label }) => label)).toEqual(['Una vez', 'Siempre']);
  expect(preselectedFrequency(config(true))).toBe('recurrent');
  // If the back end hides the choice of a purchase frequency, none is preselected.
  expect(preselectedFrequency(config(false))).toBeUndefined();
});
