/*
 * Checks the requests that create orders and the steps that open after them. The first test covers
 * how country, payment method and kind of payment together choose the body and the address. The
 * second one answers the request and follows the result to the navigator, where the page, the data
 * and the kind of hand-over must fit together.
 */
import { TestBed } from '@angular/core/testing';
import { KeyValueStore } from '@platform/key-value-store';
import { beforeEach, expect, test, vi } from 'vitest';
import { testApi } from '../api/testing/test-api';
import type { CountryCode } from '../names/countries';
import type { PaymentMethodCode } from '../names/payments';
import { deviceID, secureLogin } from '../storage/stored-keys';
import { LoadingService } from '../ui/loading.service';
import { NavigatorService } from '../ui/navigator.service';
import { cardStepHandOver, accountStepHandOver } from './hand-overs';
import type { OrderedPayment } from '../payment/payment';
import { PaymentRoutesService } from './payment-routes.service';
import { PurchaseOrdersService } from './purchase-orders.service';

const line = { selectedAccountNumber: '50588001122' };
const offer: OrderedPayment = { ...line, paymentFlowName: 'compras', packageInfo: { offerId: { value: 'P1' } } };
const topUp: OrderedPayment = { ...line, paymentFlowName: 'recargas', enteredAmount: '5.50' };
const bill: OrderedPayment = {
  ...line,
  paymentFlowName: 'factura',
  enteredAmount: 20,
  isPartialPayment: true,
  segmentInvoiceAmount: 50,
  purchaseOrderDetail: {},
  config: {},
};
/**
 * Offers the package under a separate id for cards. Only a package order in Colombia uses it: the
 * same offer is ordered as `P1` in Panama and as `P1-TC` in Colombia.
 */
const details = {
  config: {
    actions: { paymentMethods: [{ CREDITCARD: { paymentMethodName: 'creditCard' as const, offerId: 'P1-TC' } }] },
  },
};

// Each request body contains this id, so both tests expect `deviceId: 'd'`.
beforeEach(() => deviceID.set('d'));

// The method is sent as `paymentMethodName` for a wallet or in Paraguay, otherwise as
// `paymentMethod`. For example, `norvoMoney` in Guatemala gets the first name because of its
// group, `bancard` in Paraguay because of the country. A QR payment goes to `purchaseordersasync`
// for a bill, but to `qr/purchaseorders` for a package.
test.each<[CountryCode, PaymentMethodCode, OrderedPayment, object, string]>([
  ['PA', 'creditCard', offer, { offerId: 'P1', paymentMethod: 'creditCard' }, '/purchaseorders?'],
  ['CO', 'creditCard', offer, { offerId: 'P1-TC', paymentMethod: 'creditCard' }, '/purchaseorders?'],
  [
    'PY',
    'bancard',
    topUp,
    { amount: '5.50', accountNumber: '50588001122', paymentMethodName: 'bancard' },
    '/bancard/purchaseordersasync?',
  ],
  ['GT', 'norvoMoney', offer, { offerId: 'P1', paymentMethodName: 'norvoMoney' }, '/purchaseorders?'],
  [
    'BO',
    'qrPayment',
    bill,
    { amount: 20, accountNumber: '50588001122', isPartialPayment: true, paymentMethod: 'qrPayment' },
    '/purchaseordersasync?',
  ],
  [
    'CO',
    'creditCard',
    { ...bill, isPartialPayment: false, invoices: { home: ['F1'], mobile: ['F2'] } },
    {
      amount: 20,
      accountNumber: '50588001122',
      isPartialPayment: false,
      invoices: { home: ['F1'], mobile: ['F2'] },
      paymentMethod: 'creditCard',
    },
    '/purchaseorders?',
  ],
  ['BO', 'qrPayment', offer, { offerId: 'P1', paymentMethod: 'qrPayment' }, '/qr/purchaseorders?'],
])('creates an order in %s for the payment method %s (%#)', (countryCode, method, payment, body, endpoint) => {
  TestBed.configureTestingModule({ providers: [{ provide: KeyValueStore, useValue: {} }] });
  const { http } = testApi({ countryCode });
  // Simulate a session that was opened without a password.
  secureLogin.set('false');
  // Not awaited, because the request is never answered here and the promise would stay pending.
  void TestBed.inject(PurchaseOrdersService).handlePurchaseOrder(payment, method, details);
  const { request } = http.expectOne(() => true);
  // `toEqual` ignores properties that are undefined, so a bill without `invoices` matches although
  // the service sets that key.
  expect(request.body).toEqual({ ...body, deviceId: 'd' });
  expect(request.url).toContain(endpoint);
});

/**
 * The order id `PO-1` is read from this answer. A renewal without an id or a message would throw
 * instead of opening the card step.
 */
const form = { config: { params: { purchaseorderId: 'PO-1' } } };
// The renewal passes on an order made from the answer, while the subscription passes the answer
// itself as `nequiForm`.
test.each([
  [
    'a renewal',
    (orders: PurchaseOrdersService) => orders.continueRenewAutoPack('creditCard', 'Tarjeta', 'P1'),
    '/autopackets/subscribers/50588001122/purchaseorders?_format=json&renew=true',
    { offerId: 'P1', deviceId: 'd' },
    'autoPacks cardStep',
    cardStepHandOver,
    { payment: { ...line, paymentFlowName: 'autoPacks', offerId: 'P1' }, order: { id: 'PO-1' } },
  ],
  [
    'a subscription for an account at a bank',
    (orders: PurchaseOrdersService) =>
      orders.continueNewPaymentSubscription({ paymentMethodName: 'Async_Nequi', label: 'Nequi' }, 2),
    '/me/subscription/newsubscription?',
    { paymentMethod: 'Async_Nequi', deviceId: 'd' },
    'factura accountStep',
    accountStepHandOver,
    { method: 'Async_Nequi', methodLabel: 'Nequi', nequiForm: form, wompiSubscriptionCount: 2 },
  ],
])('opens the next step after creating %s', async (_, begin, address, body, page, kind, handOver) => {
  // Records the path and hand-over of each step that is opened, without navigating.
  const forward = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: NavigatorService, useValue: { forward } },
      {
        provide: PaymentRoutesService,
        useValue: { getPaymentRoute: (flow: string, step: string) => `${flow} ${step}` },
      },
    ],
  });
  const { http, tracking } = testApi();
  // A renewal asks for the journey before it sends its request, so the fake tracking needs this
  // method.
  Object.assign(tracking, { purchasesJourney: () => '' });
  const begun = begin(TestBed.inject(PurchaseOrdersService));
  // Nothing is awaited before this line, so the request must already have been sent when `begin`
  // returns its promise.
  const sent = http.expectOne(() => true);
  expect(sent.request.urlWithParams).toContain(address);
  expect(sent.request.body).toEqual(body);
  sent.flush(form);
  await begun;
  // The page is the flow and step joined by the fake routes, and the step comes from the hand-over
  // itself. `toMatchObject` allows further properties in the data, such as the method and its
  // label in a renewal.
  expect(forward.mock.calls).toMatchObject([[page, { value: handOver }]]);
  // Compares by identity, because matching data alone wouldn't show which step the hand-over was
  // made for.
  expect(forward.mock.lastCall?.[1].kind).toBe(kind);
});
