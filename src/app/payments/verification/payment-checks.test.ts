/*
 * Tests what the customer reads before paying and where the QR button leads. Small builders create
 * payments by card and by loan, and `paidOf` sends each payment through the check that `checkOf`
 * selects, then flattens the result to strings that a table can compare. The remaining tests call
 * the helpers for commitments, button labels and invoice fields directly, or answer the request
 * for a QR code by hand.
 */
import { TestBed } from '@angular/core/testing';
import { testApi } from '@core/api/testing/test-api';
import type { OpenOrder } from '@core/payment-flow/open-order';
import type { CardVerification, LoanVerification, Verification } from '@core/payment-flow/hand-overs';
import { PaidSubjectService } from '@core/payment-flow/paid-subject.service';
import { webPlatform } from '@platform/web';
import { describe, expect, test } from 'vitest';
import { invoiceRows, missingInvoiceFields } from '../invoice-data/invoice-data';
import { CardPaymentService } from '../order/card-payment.service';
import { OrderPoller } from '../order/order-poller.service';
import { commitmentOf, submitButtonLabel } from './payment-check';
import { checkOf, paymentChecks } from './payment-checks';

/**
 * Gives `value` and `formattedValue` the same text. Cases that need a raw number, such as a due
 * amount of 19, override `value` afterwards.
 */
const shown = (label: string, formattedValue: string) => ({ label, formattedValue, value: formattedValue, show: true });
const card = { idcard: 'tok-1', numberCard: '**** 1111', expirationMonth: '12', expirationYear: '2030' };
const order: OpenOrder = { id: 'PO-1', cards: [], allowedCards: [], data: {}, config: {} };
const payer = { selectedAccountNumber: '50588001122' };
const topUp = { paymentFlowName: 'recargas', ...payer, enteredAmount: 5 } as const;
/**
 * The first row names the paying line, so a top-up of 77001122 shows whether the check puts the
 * receiver's number in its place.
 */
const data = { msisdn: shown('Línea:', '88001122'), amount: shown('Total:', 'C$ 5.00') };

/** Returns what the check shows about a payment: the text at the head of the page, and the rows below it. */
function paidOf(given: Verification): string[] {
  // The providers are registered before the first injection, because TestBed refuses further
  // configuration once its injector exists.
  TestBed.configureTestingModule({ providers: [webPlatform, CardPaymentService, OrderPoller, ...paymentChecks] });
  testApi();
  // `checkOf` calls `inject`, so it needs an injection context. The head describes the chosen
  // payment unless the content names another one in `paid`.
  const { paid = given.payment, details } = TestBed.runInInjectionContext(() => checkOf(given)).contentOf(given);
  const { product, buyer, receiver, cost } = TestBed.inject(PaidSubjectService).of(paid);
  // Absent parts are dropped before joining. A printed card has no cost here, so its head is
  // "Recarga 88001122 para 77001122" without a trailing space.
  const head = [product, buyer && `${buyer} para`, receiver, cost?.text].filter(Boolean).join(' ');
  return [head, ...details.map(({ label, value }) => `${label} ${String(value)}`)];
}
/**
 * Without `data` the order is empty, so whatever the test still finds must come from the payment
 * itself.
 */
const byCard = (more: Pick<CardVerification, 'payment'> & { data?: OpenOrder['data'] }): CardVerification => ({
  by: 'card',
  method: 'creditCard',
  card,
  payment: more.payment,
  order: { ...order, data: more.data ?? {} },
});

test.each<[string, Verification, string[]]>([
  [
    'a top-up of the user’s own line',
    byCard({ payment: topUp, data }),
    ['Recarga 88001122 C$\u00a05.00', 'Línea: 88001122', 'Total: C$ 5.00'],
  ],
  [
    'a top-up of another line, although the order names the user’s own',
    byCard({ payment: { ...topUp, thirdPartyNumber: '50577001122' }, data }),
    ['Recarga 88001122 para 77001122 C$\u00a05.00', 'Línea: 77001122', 'Total: C$ 5.00'],
  ],
  ['a top-up whose order has no details', byCard({ payment: topUp }), ['Recarga 88001122 C$\u00a05.00']],
  [
    'the code of a printed card for another line',
    {
      by: 'scratchCard',
      payment: { paymentFlowName: 'recargas', ...payer, thirdPartyNumber: '50577001122' },
      barCodeInput: '123',
    },
    ['Recarga 88001122 para 77001122', 'Tipo de producto: Recargas', 'Número de línea: 77001122'],
  ],
  [
    'a part of the bill, with the amount from the order',
    byCard({
      payment: {
        paymentFlowName: 'factura',
        ...payer,
        enteredAmount: 5,
        isPartialPayment: true,
        segmentInvoiceAmount: 19,
        purchaseOrderDetail: {
          productType: shown('Producto:', 'Factura'),
          accountId: shown('Cuenta:', '900100'),
          dueAmount: { ...shown('A pagar:', 'C$ 19'), value: 19 },
        },
        config: {},
      },
      data: { dueAmount: shown('A pagar:', 'C$ 5') },
    }),
    [
      'text of BILLPAY.PRODUCT_DETAILS_VALUE 88001122 C$\u00a05.00',
      'Producto: Factura',
      'Cuenta: 900100',
      'A pagar: C$ 5',
    ],
  ],
  [
    'a part of the bill, if the order names the whole bill',
    byCard({
      payment: {
        paymentFlowName: 'factura',
        ...payer,
        enteredAmount: 5,
        isPartialPayment: true,
        segmentInvoiceAmount: 19,
        purchaseOrderDetail: { dueAmount: { value: 19 } },
        config: {},
      },
      data: { productType: shown('Producto:', 'Factura'), dueAmount: shown('A pagar:', 'C$ 19') },
    }),
    ['text of BILLPAY.PRODUCT_DETAILS_VALUE 88001122 C$\u00a05.00', 'Producto: Factura', 'Total de la factura: C$ 19'],
  ],
  [
    'a package that renews itself, whose order has no details',
    byCard({
      payment: {
        paymentFlowName: 'autoPacks',
        ...payer,
        offerId: 'P1',
        packageInfo: { offerName: { value: 'Internet 5 GB' }, price: { value: 120 } },
      },
    }),
    ['Internet 5 GB 88001122 C$\u00a0120.00'],
  ],
  [
    'a loan with few details',
    {
      by: 'loan',
      method: 'Loan_Packets',
      payment: { paymentFlowName: 'compras', ...payer, packageInfo: {} },
      loan: { offerName: { formattedValue: 'Internet 5 GB' }, price: { value: [{ amount: 132 }] } },
      confirmation: {},
    },
    ['Internet 5 GB 88001122 C$\u00a0132.00', 'Número de línea: 88001122', 'Total del préstamo: C$\u00a0132.00'],
  ],
])('names what is paid, for whom and how much: %s', (_, given, rows) => {
  expect(paidOf(given)).toEqual(rows);
});

const packageOf = (price: number) => ({
  paymentFlowName: 'compras' as const,
  ...payer,
  packageInfo: { offerName: { value: 'Internet 5 GB' }, price: { value: [{ amount: price }] } },
});
/**
 * By default the customer borrows for 132 a package that costs 120 otherwise. The overrides
 * replace whole properties and aren't merged into them, so a case that passes its own `loan`
 * without `offerName` has no offer name at all.
 */
const loanOf = (more: Partial<LoanVerification>): LoanVerification => ({
  by: 'loan',
  method: 'Loan_Packets',
  payment: packageOf(120),
  loan: { offerName: { value: 'Internet 5 GB' }, price: { value: [{ amount: 132 }] } },
  confirmation: {},
  ...more,
});

// A fee from the back end, 10.00, takes precedence over the computed one, 132 − 120 = 12. In the
// last case, 200 − 120 would compare the prices of two different products, so no fee may be
// listed.
test.each<[string, LoanVerification, string | undefined]>([
  [
    'the one that the back end names',
    loanOf({
      loan: { price: { value: 132 }, fee: { formattedValue: 'C$ 10.00' } },
      confirmation: { feeAmount: { label: 'Cargo:', show: true } },
    }),
    'Cargo: C$ 10.00',
  ],
  ['the difference to the price without credit', loanOf({}), 'Comisión: C$\u00a012.00'],
  [
    'none if the loan is for another product',
    loanOf({ loan: { offerName: { value: 'Internet 9 GB' }, price: { value: 200 } } }),
    undefined,
  ],
])('lists the fee of a loan: %s', (_, given, row) => {
  expect(paidOf(given).find((text) => /Comisión|Cargo/.test(text))).toBe(row);
});

// `byCard` doesn't set `enrollMe`, so the package and the single purchase get past the branch for
// cards and depend on `renewsItself` alone.
test.each<[string, Verification, RegExp | undefined]>([
  ['a loan', loanOf({}), /préstamo/],
  ['a package that renews itself', byCard({ payment: { ...packageOf(5), renews: true } }), /se renovará/],
  ['a bill whose card pays later ones', { ...byCard({ payment: topUp }), enrollMe: true }, /próximas facturas/],
  ['a single purchase', byCard({ payment: topUp }), undefined],
])('tells the customer whether %s commits them to more than this payment', (_, given, text) => {
  if (text) expect(commitmentOf(given)).toMatch(text);
  else expect(commitmentOf(given)).toBeUndefined();
});

describe('the QR code of an order', () => {
  // Returns the promise without awaiting it, because the payment can't finish before the request
  // is answered. The request must leave as soon as `pay` is called, since `expectOne` looks for it
  // right afterwards.
  function payWith(data: object) {
    TestBed.configureTestingModule({ providers: [webPlatform, OrderPoller, ...paymentChecks] });
    const { http } = testApi();
    const given: Verification = { by: 'qr', method: 'qrPayment', payment: topUp, order };
    const paying = TestBed.runInInjectionContext(() => checkOf(given)).pay?.(given);
    http.expectOne(({ method }) => method === 'PUT').flush({ data });
    return paying;
  }

  test('fails if the answer has no code', () => expect(payWith({ url: null })).rejects.toThrow('No code to scan'));

  // An order number in the answer replaces PO-1, because the back end may have created a new order
  // for the code. Without one, the id falls back to the original order.
  test.each([
    [{ purchaseorderId: { value: 'PO-2' } }, 'PO-2'],
    [{}, 'PO-1'],
  ])('is shown for the order that the answer names, or else for the original one: %o', async (named, id) => {
    const page = await payWith({ url: { value: 'https://qr' }, ...named });
    expect(page).toMatchObject({ handOver: { value: { order: { id } } } });
  });
});

// The order of the names decides, not `show`: "Comprar" of `purchase` wins although only `confirm`
// is marked as shown. An explicit `show: false` hides the button despite its label.
test.each([
  [
    'the first label that the back end sends, even if another button is shown',
    { purchase: { label: 'Comprar' }, confirm: { show: true } },
    'Comprar',
  ],
  ['the app’s own label if the back end sends none', { submit: { label: null, show: true } }, 'GENERIC.CONFIRM'],
  ['nothing if the back end hides it', { submit: { label: 'Pagar', show: false } }, undefined],
])('labels the pay button with %s', (_, actions, label) => expect(submitButtonLabel(actions)).toBe(label));

// Only the name remains: the NIT has a value but is hidden, and the address is shown but empty.
test('lists only those details for the invoice that the back end shows and that have a value', () => {
  const form = {
    fullname: shown('Nombre', 'Ana'),
    nit: { ...shown('NIT', 'CF'), show: false },
    address: shown('Dir.', ''),
  };
  expect(invoiceRows(form)).toEqual([{ label: 'Nombre', value: 'Ana' }]);
});

test('counts only required fields that are shown and empty as missing for the invoice', () => {
  const required = { validations: { required: true } };
  // The NIT is hidden and the address isn't required, so neither counts. The email holds a single
  // space, which counts as empty, and its blank label is replaced by the app's own text.
  const form = {
    fullname: { ...shown('Nombre', 'Ana'), ...required },
    nit: { ...shown('NIT', ''), ...required, show: false },
    address: shown('Dir.', ''),
    email: { ...shown('', ' '), ...required },
    identificationNumber: { ...shown('Cédula', ''), ...required },
  };
  expect(missingInvoiceFields(form)).toEqual(['Correo electrónico', 'Cédula']);
});
