/*
 * Checks which title and text `resultTexts` chooses for combinations of payment flow, status,
 * method and back-end answer. The helpers build only the fields that the function reads, and a
 * single parameterised test compares the words that come out. Expected values in capitals are
 * translation keys, because the function returns keys without translating them.
 */
import { expect, test } from 'vitest';
import type { PaymentFlowName, PaymentMethodCode } from '@core/names/payments';
import type { PaymentResult, PaymentSummary } from '../order/summary.service';
import { resultTexts } from './result-texts';

const summary = (
  flow: PaymentFlowName,
  orderStatus: PaymentSummary['orderStatus'],
  method: PaymentMethodCode,
  response?: PaymentResult,
) => ({ payment: { paymentFlowName: flow }, orderStatus, method, response }) as PaymentSummary;

/**
 * Puts the texts under `config.message`, which is used before anything in `result`.
 */
const told = (title?: string, body?: string): PaymentResult => ({ config: { message: { title, body } } });
/**
 * On a success, `show: false` hides the label `Hecho`, and the empty `formattedValue` marks the
 * text as switched off. Only this combination brings up the app's own confirmation with the e-mail
 * address or the amount. An empty answer `{}` is not switched off and leaves the text empty.
 */
const switchedOff: PaymentResult = { result: { show: false, formattedValue: '', label: 'Hecho' } };

// Some cases depend on the order of the checks. The refusal for too small a balance still shows
// its label despite `show: false`, because hiding applies to successes only. With `Async_Nequi`,
// the back end's `Listo` is dropped, since that branch returns before the back end's texts are
// used.
test.each([
  [
    'a success with the back end’s texts',
    summary('compras', 'success', 'creditCard', told('Listo', 'Disfruta')),
    'Listo',
    'Disfruta',
  ],
  [
    'a success for which the back end sends none',
    summary('compras', 'success', 'creditCard', {}),
    'SUMMARY.PRIMARYSUCCESSTITLE1',
    '',
  ],
  [
    'an emergency loan, with which no package was bought',
    summary('compras', 'success', 'emergencyLoan', {}),
    '¡Préstamo realizado con éxito!',
    '',
  ],
  [
    'a bill with a confirmation by e-mail',
    summary('factura', 'success', 'creditCard', switchedOff),
    'SUMMARY.PRIMARYSUCCESSTITLE',
    'SUMMARY.SECONDARYSUCCESSPAGARTITLE : a@b.c',
  ],
  [
    'a top-up by card',
    summary('recargas', 'success', 'creditCard', switchedOff),
    'SUMMARY.PRIMARYSUCCESSTITLE2',
    'SUMMARY.SECONDARYSUCCESSTITLE1 $5 SUMMARY.SECONDARYSUCCESSTITLE2 1111',
  ],
  [
    'an enrolment for which the back end sends none',
    summary('autopayment', 'success', 'creditCard', { data: {} }),
    'SUMMARY.PRIMARYSUCCESSTITLE3',
    '',
  ],
  [
    'a refusal',
    summary('factura', 'failed', 'creditCard', told('No se pudo', 'Sin fondos')),
    'No se pudo',
    'Sin fondos',
  ],
  [
    'a refusal with only a message',
    summary('recargas', 'failed', 'creditCard', { message: 'Tarjeta vencida' }),
    'Tarjeta vencida',
    'SUMMARY.SECONDARYFAILTITLE2',
  ],
  [
    'too small a balance',
    summary('recargas', 'failed', 'coreBalance', { result: { show: false, label: 'No', formattedValue: 'Sin saldo' } }),
    'No',
    'Sin saldo',
  ],
  [
    'a payment without any answer',
    summary('factura', 'warning', 'creditCard'),
    'SUMMARY.PRIMARYWARNINGTITLE',
    'SUMMARY.SECONDARYWARNINGTITLE',
  ],
  [
    'a purchase from the balance that is still being processed',
    summary('compras', 'warning', 'coreBalance', { transactionId: '1' }),
    'SUMMARY.PRIMARYWARNINGTITLE1',
    'SUMMARY.SECONDARYWARNINGTITLE1',
  ],
  [
    'an enrolment that is still being processed',
    summary('autopayment', 'warning', 'creditCard', {}),
    'SUMMARY.PRIMARYWARNINGTITLE3',
    'SUMMARY.SECONDARYWARNINGTITLE3',
  ],
  [
    'a payment whose outcome only the bank’s app knows',
    summary('factura', 'success', 'Async_Nequi', told('Listo')),
    '',
    'SUMMARY.ASYNCNEQUISECONDARYWARNINGTITLE',
  ],
  [
    'a subscription that was ended',
    summary('compras', 'success', 'creditCard', {
      subscriptionDeleted: true,
      titleMessage: 'Adiós',
      description: 'Ya no se renueva',
    }),
    'Adiós',
    'Ya no se renueva',
  ],
])('chooses the texts of the summary for %s', (_, shown, title, text) => {
  // Amount, card digits and e-mail are the same for every case, but only the confirmation uses
  // them: a bill takes the e-mail, a top-up the other two.
  const result = resultTexts(shown, { amount: '$5', cardEnd: '1111' }, 'a@b.c');
  expect(result.title.words.join(' ')).toBe(title);
  // A top-up returns two texts of two words each, which are joined here into one string. An empty
  // list of texts gives an empty string.
  expect(result.texts.flatMap(({ words }) => words).join(' ')).toBe(text);
});
