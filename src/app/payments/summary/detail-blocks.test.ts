/*
 * Checks which rows the payment summary lists, first for single blocks and then for whole
 * summaries of different payment flows. The helpers build back-end fields and reduce the result to
 * plain texts, so that each expected layout fits in a few strings.
 */
import { expect, test } from 'vitest';
import type { PaymentSummary } from '../order/summary.service';
import { blockOf, detailsOf } from './detail-blocks';

/**
 * Without a second argument, the field is visible but has no value, so blockOf skips it.
 */
const shown = (label: string, formattedValue?: string) => ({ label, formattedValue, show: true });
/**
 * Joins the texts of each block with spaces and drops the labels: a block with the rows 900, 655
 * and $5 becomes '900 655 $5'.
 */
const details = (summary: object) => {
  const { header, columns, ...rest } = detailsOf(summary as PaymentSummary);
  const texts = (block: readonly { text: string }[]) => block.map(({ text }) => text).join(' ');
  return { header: texts(header), columns: columns.map((blocks) => blocks.map(texts)), ...rest };
};

test('keeps the later one of two fields with the same label, at the place of the first', () => {
  // The second 'Orden' replaces the value in the existing map entry, which keeps its place before
  // 'Valor'. An empty text still gives a row, whereas d and g have no value, e isn't marked as
  // visible and f doesn't exist.
  const source = {
    a: shown('Orden', '1'),
    b: shown('Valor', ''),
    c: shown('Orden', '2'),
    d: shown('Nada'),
    e: { label: 'x' },
    g: { ...shown('Nulo'), formattedValue: null },
  };
  expect(blockOf(source, ['a', 'b', 'c', 'd', 'e', 'f', 'g'])).toEqual([
    { label: 'Orden', text: '2' },
    { label: 'Valor', text: '' },
  ]);
});

// The last two fields have no label of either kind. Their rows are stored under the field names,
// so they don't overwrite each other although both labels are empty.
test('uses the app’s own labels for fields without one', () => {
  const unnamed = (formattedValue: string) => ({ ...shown('', formattedValue), label: null });
  const source = { amount: unnamed('$5'), orderId: unnamed('7'), other: unnamed('x'), more: unnamed('y') };
  expect(blockOf(source, ['amount', 'orderId', 'other', 'more'])).toEqual([
    { label: 'Total:', text: '$5' },
    { label: 'Orden:', text: '7' },
    { label: '', text: 'x' },
    { label: '', text: 'y' },
  ]);
});

/**
 * The card's last digits are the part after the space, so '**** 1111' gives the cardEnd '1111'.
 */
const order = {
  accountId: shown('Cuenta', '900'),
  accountNumber: shown('Línea', '655'),
  amount: shown('Monto', '$5'),
  maskedAccountId: shown('Tarjeta', '**** 1111'),
  transactionId: shown('Transacción', 'T1'),
};
/**
 * These bills have no amount, so each block consists of one text, H1 or M1.
 */
const bills = { home: [{ billingAccountId: shown('Cuenta', 'H1') }], mobile: [{ msisdn: shown('Línea', 'M1') }] };
const bought = { price: shown('Total', '$5'), paymentMethod: shown('Método', 'Otro') };

test.each([
  [
    'a top-up by card lists the line, the amount, the card and the transaction',
    { payment: { paymentFlowName: 'recargas' }, method: 'creditCard', orderStatus: 'success', response: order },
    { header: '655 $5', columns: [['Recarga 900 655 $5', '**** 1111'], ['T1']], amount: '$5', cardEnd: '1111' },
  ],
  [
    'several bills lists each bill',
    {
      payment: { paymentFlowName: 'factura' },
      method: 'creditCard',
      orderStatus: 'success',
      response: { ...order, multiplePaymentInvoices: bills },
    },
    {
      header: '900 655 $5',
      columns: [
        ['900 655 $5', '**** 1111'],
        ['T1', 'H1', 'M1'],
      ],
    },
  ],
  [
    'an order that is not paid lists nothing',
    { payment: { paymentFlowName: 'factura' }, method: 'creditCard', orderStatus: 'warning', response: order },
    { header: '', columns: [] },
  ],
  [
    'a purchase from the balance names the balance as the payment method',
    {
      payment: { paymentFlowName: 'compras' },
      method: 'coreBalance',
      orderStatus: 'success',
      response: { transactionDetails: { price: bought.price } },
    },
    { header: '', columns: [['$5'], ['Saldo']] },
  ],
  [
    'a top-up by printed card names the payment method that the back end sends',
    {
      payment: { paymentFlowName: 'recargas' },
      isBarCode: true,
      orderStatus: 'success',
      response: { transactionDetails: bought },
    },
    { header: '', columns: [['$5 Otro']] },
  ],
])('the summary of %s', (_, summary, expected) => {
  // Amount and cardEnd are compared too, so a flow that starts to return them fails unless its
  // case expects them.
  expect(details(summary)).toEqual(expected);
});
