/*
 * Runs the steps for bank and account methods against a fake API and checks where each order
 * leads. `choose` starts `nextStep`, answers the POST that creates the order and hands back the
 * pending result. If the order has to be confirmed, the test must then await `confirmation` and
 * flush that PUT before it awaits `next`, which would otherwise stay pending.
 */
import { TestBed } from '@angular/core/testing';
import { testApi } from '@core/api/testing/test-api';
import type { PaymentMethodCode } from '@core/names/payments';
import { accountStepHandOver, bankFormHandOver, progressHandOver } from '@core/payment-flow/hand-overs';
import type { BankForms } from '@core/records/orders';
import { expect, test, vi } from 'vitest';
import { OrderReportsService } from '../../order/order-reports.service';
import { ChoiceReportsService } from '../choice-reports.service';
import { AsyncSteps } from './async-steps.service';

/**
 * There is no `showForm` here, so an order with these forms is confirmed at once unless the method
 * has an account step. Cases that need the bank form add `showForm: true`.
 */
const known: BankForms = { asyncForm: { customerName: { value: 'Ana' }, phoneNumber: { value: '300' } } };

function choose(paymentMethodName: PaymentMethodCode, forms: BankForms, isNative?: boolean) {
  TestBed.configureTestingModule({
    providers: [
      { provide: ChoiceReportsService, useValue: { orderedSelected: vi.fn() } },
      { provide: OrderReportsService, useValue: { checkoutStarted: vi.fn() } },
    ],
  });
  const { http } = testApi();
  const payment = { paymentFlowName: 'recargas', selectedAccountNumber: '573001234567', enteredAmount: 5000 } as const;
  // The promise is not awaited here, because it can't settle until the POST below has an answer.
  const next = TestBed.inject(AsyncSteps).nextStep({ payment, option: { paymentMethodName, isNative } });
  const config = { params: { purchaseorderId: 'PO-1', fingerPrint: { link: 'https://f' } }, forms };
  http.expectOne(({ method }) => method === 'POST').flush({ config });
  // The PUT is sent some promise turns after the POST is answered, so `waitFor` repeats
  // `expectOne` until the request is there.
  return { next, confirmation: () => vi.waitFor(() => http.expectOne(({ method }) => method === 'PUT')) };
}

// Nequi gets the account step here because `isNative` is true, and that choice comes before
// `showForm` is read. Each order carries the same fingerprint link, but PSE passes it on and
// DaviPlata doesn't.
test.each<[PaymentMethodCode, BankForms, boolean | undefined, object]>([
  ['Async_Yappy', known, undefined, { handOver: { kind: accountStepHandOver } }],
  ['Async_Nequi', { ...known, showForm: true }, true, { handOver: { kind: accountStepHandOver } }],
  [
    'Async_PSE',
    { ...known, showForm: true },
    undefined,
    { handOver: { kind: bankFormHandOver }, fingerprint: 'https://f' },
  ],
  [
    'Async_Daviplata',
    { ...known, showForm: true },
    undefined,
    { handOver: { kind: bankFormHandOver }, fingerprint: undefined },
  ],
])('opens the right step for an order of %s with %o', async (method, forms, isNative, step) => {
  // No PUT is answered here, so the result also shows that these orders lead to a step without
  // being confirmed.
  expect(await choose(method, forms, isNative).next).toMatchObject(step);
});

test('sends the payer’s data from the order if there is no form, and opens the bank’s page', async () => {
  // Without `isNative`, Nequi has no account step, and `known` asks for no form, so the order is
  // confirmed directly.
  const { next, confirmation } = choose('Async_Nequi', known);
  const sent = await confirmation();
  // Fields that the order's form lacks are sent as empty strings, not left out. The device ID is
  // checked by type alone.
  expect(sent.request.body).toEqual({
    paymentMethod: 'Async_Nequi',
    deviceId: expect.any(String),
    ...{ customerName: 'Ana', email: '', phone: '300', address: '', documentType: '', documentNumber: '' },
    amount: 5000,
  });
  sent.flush({ data: { redirectUrl: { value: 'https://bank' } } });
  const value = { purchaseOrderId: 'PO-1', redirectUrl: { value: 'https://bank' } };
  expect(await next).toMatchObject({ handOver: { kind: progressHandOver, value } });
});

test('opens the bank form after an empty answer for DaviPlata, and passes on the message of a refusal', async () => {
  const daviplata = choose('Async_Daviplata', known);
  // An empty body still counts as an answer. DaviPlata then needs a code, so the bank form opens
  // and no page address is looked for.
  (await daviplata.confirmation()).flush(null);
  expect(await daviplata.next).toMatchObject({ handOver: { kind: bankFormHandOver } });

  // `choose` configures the test module again, which Angular refuses once services have been
  // injected from it.
  TestBed.resetTestingModule();
  const pse = choose('Async_PSE', known);
  (await pse.confirmation()).flush({ success: false, message: 'Banco fuera de servicio' });
  await expect(pse.next).rejects.toMatchObject({ error: { message: 'Banco fuera de servicio' } });
});

test('rejects an order without its page, as nobody could pay it', async () => {
  const clave = choose('Async_ClaveCard', known);
  // The confirmation itself succeeds here. The rejection comes from the missing address, which is
  // needed because this method continues on an outside page.
  (await clave.confirmation()).flush({ data: { redirectUrl: null } });
  await expect(clave.next).rejects.toMatchObject({ message: 'No page to pay on' });
});
