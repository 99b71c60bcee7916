/*
 * Checks which rows `DetailRowsService` makes from the fields of a back end, and under which
 * labels and amounts. The first table calls `rowsOf`, which depends on the given data and field
 * names alone. The second table and the last test call `paidRowsOf`, which also compares the data
 * with the payment itself and may add, relabel or reprice rows. The settings name Panama, so
 * amounts without a currency of their own come out in balboas unless the payment has another
 * currency.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { SETTINGS } from '@core/settings';
import type { FollowedPayment, Payment } from '@core/payment/payment';
import { beforeEach, expect, test } from 'vitest';
import { type DetailField, DetailRowsService } from './detail-rows.service';

const shown = (label: string, formattedValue: string) => ({ label, formattedValue, show: true });

beforeEach(() => {
  // The stubbed translation gives the same text for any key. It becomes the product name of the
  // bills below, which the service also searches for among the sent fields.
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { countryCode: 'PA' } },
      { provide: TranslateService, useValue: { instant: () => 'Pago de factura' } },
    ],
  });
});

// Each case holds its title, the data, the requested fields and the expected rows. In the first,
// `c` is dropped because it repeats the label of `a` and neither name is an amount field, while
// `subtotalAmount` and `amount` both stay since their values differ. An amount with `show: null`
// still gets a row, because only `false` hides a needed field. For the loan, `loanAmount` is
// missing in the other record, so the value comes from `price`.
test.each<[string, object, (DetailField | string)[], object[]]>([
  [
    'shown fields, each label once',
    { a: shown('Total:', '5'), b: { ...shown('Nota:', 'x'), show: false }, c: shown('Total:', '6') },
    ['a', 'b', 'c', 'absent'],
    [{ label: 'Total:', value: '5' }],
  ],
  [
    'another line instead of the user’s own',
    { msisdn: shown('Línea:', '60001234') },
    [{ keyName: 'msisdn', thirdPartyAccountNumber: '50765554444' }],
    [{ label: 'Línea:', value: '65554444' }],
  ],
  [
    'fields without a label under the app’s own labels, each once',
    {
      detail: { show: true, formattedValue: 'Internet' },
      msisdn: { show: true, label: null, formattedValue: '60001234' },
      amount: { show: true, label: '', formattedValue: 'B/. 4.00' },
      other: { show: true, formattedValue: 'x' },
      more: { show: true, formattedValue: 'y' },
    },
    ['detail', 'msisdn', 'amount', 'other', 'more'],
    [
      { label: 'Detalle:', value: 'Internet' },
      { label: 'Número de línea:', value: '60001234' },
      { label: 'Total:', value: 'B/. 4.00' },
      { label: undefined, value: 'x' },
      { label: undefined, value: 'y' },
    ],
  ],
  [
    'two amounts with the same label',
    { subtotalAmount: shown('Valor:', 'B/. 5'), amount: shown('Valor:', 'B/. 6') },
    ['subtotalAmount', 'amount'],
    [
      { label: 'Valor:', value: 'B/. 5' },
      { label: 'Valor:', value: 'B/. 6' },
    ],
  ],
  [
    'an amount that has no text',
    { amount: { show: null, value: [{ amount: 4.5 }] } },
    ['amount'],
    [{ label: 'Total:', value: 'B/.\u00a04.50' }],
  ],
  [
    'the price of a loan from another record',
    {},
    [
      {
        keyName: 'loanAmount',
        currentDataObj: { price: { value: { amount: 4, currencyId: 'USD' } } },
        currentDataAltKey: 'price',
      },
    ],
    [{ label: 'Total del préstamo:', value: 'US$\u00a04.00' }],
  ],
  ['no field that the back end hides', { accountId: { show: false } }, ['accountId'], []],
])('the details of a payment contain %s', (_, data, fields, expected) => {
  const rows = TestBed.inject(DetailRowsService).rowsOf(data, fields);
  // Rows also carry the name of their field, so they are cut down to label and value before the
  // exact comparison.
  expect(rows.map(({ label, value }) => ({ label, value }))).toEqual(expected);
});

const bill = { paymentFlowName: 'factura', selectedAccountNumber: '50760001234', enteredAmount: 5 } as const;
/**
 * Rows follow this order. No record below contains `invoiceAmount`, and its row is dropped because
 * a needed field that isn't marked as shown must have a value.
 */
const billFields = ['productType', 'accountId', 'dueAmount', 'invoiceAmount'];

// The bill costs 5. A `dueAmount` of 19 differs from that, so it counts as the whole debt and gets
// the label of `invoiceAmount`. With a `cost` of 6 and a `formerCost` of 5, a `dueAmount` of 5
// equals the former price: its label stays and its value becomes the new 6.00. "PAGO DE FACTURA"
// matches the product name regardless of case, so that field is reused with its own label
// "Pagas:".
test.each<[string, Payment | FollowedPayment, object, string[]]>([
  [
    'a bill under the labels of the back end',
    bill,
    { productType: shown('Producto:', 'Factura'), accountId: shown('Cuenta:', '900'), dueAmount: shown('Debes:', '5') },
    ['Producto: Factura', 'Cuenta: 900', 'Debes: B/.\u00a05.00'],
  ],
  [
    'the product and the line of a bill that the back end does not name',
    bill,
    { dueAmount: shown('Debes:', 'B/. 5') },
    ['Tipo de producto: Pago de factura', 'Número de línea: 60001234', 'Debes: B/. 5'],
  ],
  [
    'the product and the line of a bill from other fields',
    bill,
    { kind: shown('Pagas:', 'PAGO DE FACTURA'), line: shown('Línea:', '60001234') },
    ['Pagas: PAGO DE FACTURA', 'Línea: 60001234'],
  ],
  [
    'the whole debt under another label if only a part is paid',
    bill,
    { productType: shown('Producto:', 'Factura'), dueAmount: shown('A pagar:', 'B/. 19.00') },
    ['Producto: Factura', 'Total de la factura: B/. 19.00'],
  ],
  [
    'the new amount if the order has changed it',
    {
      ...bill,
      cost: { value: 6, amount: 6, currency: 'PAB', text: 'B/. 6.00' },
      formerCost: { value: 5, amount: 5, currency: 'PAB', text: 'B/. 5.00' },
    },
    { productType: shown('Producto:', 'Factura'), dueAmount: shown('A pagar:', 'B/. 5') },
    ['Producto: Factura', 'A pagar: B/. 6.00'],
  ],
  [
    'the kind of product if the order does not name it',
    { paymentFlowName: 'compras', selectedAccountNumber: '1', packageInfo: {} },
    {},
    ['Tipo de producto: Paquetes'],
  ],
])('the details of a payment contain %s', (_, payment, data, expected) => {
  const rows = TestBed.inject(DetailRowsService).paidRowsOf(payment, data, billFields);
  expect(rows.map(({ label, value }) => `${label} ${String(value)}`)).toEqual(expected);
});

test('shows an amount without a currency in the currency of the payment', () => {
  const price = { value: [{ amount: 5, currencyId: 'USD' }] };
  const payment = { paymentFlowName: 'compras', selectedAccountNumber: '1', packageInfo: { price } } as const;
  // Neither amount names a currency. The price of the package is in USD, and `paidRowsOf` passes
  // that currency on to `rowsOf`, so 4.5 becomes "US$ 4.50" instead of an amount in balboas.
  const data = { subtotalAmount: { value: 4.5, show: true }, amount: { value: 5, show: true } };
  const rows = TestBed.inject(DetailRowsService).paidRowsOf(payment, data, Object.keys(data));
  expect(rows.map(({ value }) => value)).toEqual(['US$\u00a04.50', 'US$\u00a05.00']);
});
