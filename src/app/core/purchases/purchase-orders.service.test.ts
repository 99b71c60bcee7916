/*
 * Checks the request with which each payment method orders, by country and by kind of payment. A
 * table gives the payment, the expected body and a part of the address; one test body sends the
 * order and compares the only request that went out. The device's id is set beforehand, as it is
 * expected in every body.
 */
import { TestBed } from '@angular/core/testing';
import { KeyValueStore } from '@platform/key-value-store';
import { beforeEach, expect, test } from 'vitest';
import { testApi } from '../api/testing/test-api';
import type { CountryCode } from '../names/countries';
import type { PaymentMethodCode } from '../names/payments';
import { deviceID, secureLogin } from '../storage/stored-keys';
import type { OrderedPayment } from './payment';
import { PurchaseOrdersService } from './purchase-orders.service';

const line = { selectedAccountNumber: '50588001122' };
const offer: OrderedPayment = { ...line, paymentFlowName: 'compras', packageInfo: { offerId: { value: 'P1' } } };
const topUp: OrderedPayment = { ...line, paymentFlowName: 'recargas', enteredAmount: '5.50' };
/**
 * A part of 20 is paid of a bill of 50. The body is expected to carry the 20 and the mark for a
 * partial payment, but not the 50.
 */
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
 * The offer has an id of its own for credit cards. The first two rows differ in the country alone:
 * PA orders with P1, CO with P1-TC.
 */
const details = {
  config: {
    actions: { paymentMethods: [{ creditCard: { paymentMethodName: 'creditCard' as const, offerId: 'P1-TC' } }] },
  },
};

beforeEach(() => deviceID.set('d'));

// An amount keeps its type on the way: the typed "5.50" stays a text, the bill's 20 a number.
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
  ['BO', 'qrPayment', offer, { offerId: 'P1', paymentMethod: 'qrPayment' }, '/qr/purchaseorders?'],
])('%s: %s orders in its own way (%#)', (countryCode, method, payment, body, door) => {
  TestBed.configureTestingModule({ providers: [{ provide: KeyValueStore, useValue: {} }] });
  const { http } = testApi({ countryCode });
  // A session without a password.
  secureLogin.set('false');
  // Not awaited, because no answer is ever given to the request.
  void TestBed.inject(PurchaseOrdersService).handlePurchaseOrder(payment, method, details);
  // Accepts any request, but fails unless exactly one is out.
  const { request } = http.expectOne(() => true);
  expect(request.body).toEqual({ ...body, deviceId: 'd' });
  // The question mark in the expected part ends the path, so "purchaseorders" can't pass for
  // "purchaseordersasync".
  expect(request.url).toContain(door);
});
