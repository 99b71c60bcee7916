import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import type { CountryCode } from '../names/countries';
import type { PaymentMethodCode } from '../names/payments';
import type { OrderedPayment, PackageRenewal } from '../payment/payment';
import type { UserAccount } from '../records/account';
import { deviceID, lastSelectedPaymentMethod, userUUID } from '../storage/stored-keys';
import { ORDER_TIME_LIMIT } from './paying-request';
import { AsyncOrdersApiService } from './async-orders-api.service';
import { PaymentsApiService } from './payments-api.service';
import { homeAccount, mobileLine, temporaryAccount, testApi } from './testing/test-api';
import { WalletOrdersApiService } from './wallet-orders-api.service';

const line = { selectedAccountNumber: '50588001122' };
const home = { selectedAccountNumber: '900100' };
const topUp = {
  ...line,
  paymentFlowName: 'recargas',
  enteredAmount: '10.50',
  thirdPartyNumber: '50577001122',
} as const;
const offer = { ...line, paymentFlowName: 'compras', packageInfo: { offerId: { value: 'P/1' } } } as const;
const bill = {
  ...home,
  paymentFlowName: 'factura',
  enteredAmount: 20,
  isPartialPayment: true,
  segmentInvoiceAmount: 50,
  purchaseOrderDetail: {},
  config: {},
} as const;
const renewal: PackageRenewal = { ...line, paymentFlowName: 'autoPacks', offerId: 'P1' };

const api = () => TestBed.inject(PaymentsApiService);
const asyncApi = () => TestBed.inject(AsyncOrdersApiService);
const makeAsync = (payment: OrderedPayment, method: PaymentMethodCode) => () =>
  asyncApi().create(payment, method, { deviceId: '' });
const pay = (payment: OrderedPayment) => () => api().payOrder(payment, 'PO-1', 'creditCard', {});
const ask =
  (payment: OrderedPayment, attempt: number, force = false) =>
  () =>
    api().cardOrderStatus(payment, 'PO-1', { attempt, force }).subscribe();
const askAccount = (payment: OrderedPayment) => () =>
  asyncApi().status(payment, 'PO-1', 'Async_Nequi', { attempt: 5, force: true }).subscribe();

beforeEach(() => {
  userUUID.set('user-1');
  deviceID.set('device-1');
  lastSelectedPaymentMethod.remove();
});

test.each<[string, CountryCode, UserAccount, () => unknown, string]>([
  [
    'loads the details of a package',
    'NI',
    mobileLine,
    () => api().getOrderDetails(offer),
    'GET unara/api/v2.0/mobile/upselling/subscribers/50588001122/packets/orderdetails?targetMsisdn=50588001122&packetId=P%2F1&deviceId=device-1&_format=json',
  ],
  [
    'loads the details of a package for a home account',
    'GT',
    homeAccount,
    () => api().getOrderDetails({ ...offer, ...home }),
    'GET legacy/api/v2.0/home/upselling/subscribers/S-7/packets/orderdetails?targetMsisdn=S-7&packetId=P%2F1&deviceId=device-1&_format=json',
  ],
  [
    'loads the details of a top-up',
    'CO',
    mobileLine,
    () => api().getOrderDetails(topUp, 'creditCard'),
    'GET legacy/api/v2.0/mobile/upselling/subscribers/50588001122/recharge/orderdetails?amount=10.50&targetMsisdn=50577001122&_format=json&paymentMethod=creditCard',
  ],
  [
    'loads the details of a bill',
    'GT',
    homeAccount,
    () => api().getBillDetails(bill),
    'GET cms/api/v2.0/payment/home/invoices/subscribers/S-7/orderdetails?dueamount=20&isPartialPayment=true&_format=json',
  ],

  [
    'creates an order for another line',
    'NI',
    mobileLine,
    () => api().createOrder(topUp, { deviceId: '' }),
    'POST unara/api/v2.0/payment/mobile/topups/subscribers/50588001122/purchaseorders?targetMsisdn=50577001122&_format=json',
  ],
  [
    'creates an order for a bill',
    'NI',
    temporaryAccount,
    () => api().createOrder(bill, { deviceId: '' }),
    'POST unara/api/v2.0/payment/home/invoices/uuid/user-1/purchaseorders?_format=json',
  ],
  [
    'creates an order at the address of another processor',
    'PY',
    mobileLine,
    () => api().createOrder({ ...offer, renews: true }, { deviceId: '' }, 'bancard/purchaseordersasync'),
    'POST unara/api/v2.0/payment/mobile/autopackets/subscribers/50588001122/bancard/purchaseordersasync?targetMsisdn=50588001122&_format=json',
  ],
  [
    'loads an order again',
    'GT',
    homeAccount,
    () => api().readOrder(bill, 'PO-1'),
    'GET cms/api/v2.0/payment/home/invoices/billingaccounts/900100/purchaseorders/PO-1?_format=json',
  ],
  [
    'loads again the order of a package that renews itself',
    'PY',
    mobileLine,
    () => api().readOrder({ ...offer, renews: true }, 'PO-1'),
    'GET unara/api/v2.0/payment/mobile/autopackets/subscribers/50588001122/purchaseorders/PO-1?_format=json',
  ],

  [
    'pays a top-up by card',
    'NI',
    mobileLine,
    pay(topUp),
    'PUT unara/api/v2.0/payment/mobile/topups/subscribers/50588001122/purchaseorders/PO-1?targetMsisdn=50577001122&_format=json',
  ],
  [
    'pays the renewal of a package by card',
    'NI',
    mobileLine,
    pay(renewal),
    'PUT unara/api/v2.0/payment/mobile/autopackets/subscribers/50588001122/purchaseorders/PO-1?_format=json',
  ],
  [
    'pays a bill by card',
    'GT',
    homeAccount,
    pay(bill),
    'PUT legacy/api/v2.0/payment/home/invoices/subscribers/S-7/purchaseorders/PO-1?_format=json',
  ],
  [
    'asks for the status of a package paid by card',
    'NI',
    mobileLine,
    ask(offer, 4),
    'GET unara/api/v2.0/payment/mobile/packets/subscribers/50588001122/purchaseorders/PO-1/status?targetMsisdn=50588001122&attempt=4&_format=json',
  ],
  [
    'asks for the final status of a bill paid by card',
    'NI',
    homeAccount,
    ask(bill, 5, true),
    'GET unara/api/v2.0/payment/home/invoices/billingaccounts/900100/purchaseorders/PO-1/status?targetMsisdn=900100&attempt=5&force=true&_format=json',
  ],
  [
    'asks for the status of a renewal paid by card',
    'NI',
    mobileLine,
    ask(renewal, 1),
    'GET unara/api/v2.0/payment/mobile/autopackets/subscribers/50588001122/purchaseorders/PO-1/status?attempt=1&_format=json&renew=true',
  ],

  [
    'creates an order that a bank pays',
    'NI',
    mobileLine,
    makeAsync(topUp, 'Async_PSE'),
    'POST unara/api/v2.0/payment/mobile/topups/subscribers/50588001122/purchaseordersasync?_format=json&targetMsisdn=50577001122',
  ],
  [
    'creates an order that is paid in bitcoins',
    'NI',
    mobileLine,
    makeAsync(topUp, 'Async_bitcoins'),
    'POST unara/api/v2.0/payment/mobile/topups/subscribers/50588001122/bitcoins/purchaseordersasync?targetMsisdn=50577001122&_format=json',
  ],
  [
    'creates an order that the wallet pays',
    'NI',
    mobileLine,
    makeAsync(topUp, 'norvoMoney'),
    'POST unara/api/v2.0/payment/mobile/topups/subscribers/50588001122/norvomoney/purchaseorders?targetMsisdn=50577001122&_format=json',
  ],
  [
    'creates an order for a bill that the wallet pays',
    'NI',
    homeAccount,
    makeAsync(bill, 'norvoMoney_Inv'),
    'POST unara/api/v2.0/payment/home/invoices/billingaccounts/900100/norvomoney/purchaseorders?_format=json',
  ],
  [
    'pays a package that renews itself with the wallet',
    'NI',
    mobileLine,
    () => {
      const body = { purchaseorderId: 'PO-1', paymentMethodName: 'norvoMoney' } as const;
      return TestBed.inject(WalletOrdersApiService).confirm({ ...offer, renews: true }, body);
    },
    'PUT unara/api/v2.0/payment/mobile/packets/subscribers/50588001122/norvomoney/purchaseorders/PO-1?_format=json',
  ],
  [
    'confirms the payment of a bill with Nequi',
    'GT',
    homeAccount,
    () => asyncApi().confirm(bill, 'PO-1', { paymentMethod: 'Async_Nequi' }),
    'PUT legacy/api/v2.0/payment/home/invoices/billingaccounts/900100/purchaseordersasync/PO-1?_format=json',
  ],
  [
    'asks for the status of a payment with Nequi',
    'CO',
    mobileLine,
    askAccount(topUp),
    'GET legacy/api/v2.0/payment/mobile/topups/subscribers/50588001122/purchaseorders/PO-1/status?attempt=5&_format=json&force=true&targetMsisdn=50577001122',
  ],
])('%s (%s)', (_, countryCode, account, call, expected) => {
  const { http } = testApi({ countryCode }, account);
  call();
  const { request } = http.expectOne(() => true);
  expect(`${request.method} ${request.urlWithParams.replace('https://', '')}`).toBe(expected);
  // The loading overlay covers the app during each of these requests, so none may wait without a limit.
  expect(request.timeout).toBe(ORDER_TIME_LIMIT);
});

test('requests a payment’s details for the payment method that the user last paid with, unless they have chosen one', () => {
  const { http } = testApi();
  lastSelectedPaymentMethod.set('Async_Nequi');
  void api().getOrderDetails(topUp);
  void api().getOrderDetails(topUp, 'creditCard');
  const asked = http.match(() => true).map(({ request }) => new URL(request.url).searchParams.get('paymentMethod'));
  expect(asked).toEqual(['Async_Nequi', 'creditCard']);
});
