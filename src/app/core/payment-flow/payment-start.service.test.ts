/*
 * Checks that a payment start is remembered per flow and opens the right address, or is refused if
 * a bill can't be paid. The navigator is replaced by one that only records paths in `opened`, and
 * the fake routes build each path from start page, flow and step.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import { TabsService } from '../tabs/tabs.service';
import { SETTINGS } from '../settings';
import { NavigatorService } from '../ui/navigator.service';
import type { BillPayment, PackagePurchase, TopUp } from '../payment/payment';
import { PaymentRoutesService } from './payment-routes.service';
import { PaymentStartService } from './payment-start.service';

const offer = (id: string, name = ''): PackagePurchase => ({
  paymentFlowName: 'compras',
  selectedAccountNumber: '1',
  packageInfo: { offerId: { value: id }, offerName: { class: name } },
});
const topUp: TopUp = { paymentFlowName: 'recargas', selectedAccountNumber: '1', enteredAmount: 5 };

let opened: string[];
let payments: PaymentStartService;

beforeEach(() => {
  opened = [];
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { countryCode: 'PA' } },
      { provide: NavigatorService, useValue: { forward: async (path: string) => void opened.push(path) } },
      { provide: TabsService, useValue: { pathUnderTab: () => '/movil/facturacion/' } },
      {
        provide: PaymentRoutesService,
        useValue: {
          // Puts the start page in front without a separator, so a path in `opened` shows whether
          // a start page was passed: `compras-choice` has none,
          // `/movil/facturacion/factura-choice` has the one from the tabs.
          getPaymentRoute: (flow: string, step: string, start = '') => `${start}${flow}-${step}`,
          isPaymentFromComprasTab: (flow: string) => flow !== 'factura',
        },
      },
    ],
  });
  payments = TestBed.inject(PaymentStartService);
});

test('the payment of a package replaces the unfinished payment of another package, but not that of a top-up', async () => {
  await payments.start(topUp);
  await payments.start(offer('P1'), 'creditCard');
  await payments.start(offer('P2'));
  // The method `creditCard` belonged to the start of P1. It must disappear together with that
  // package, or P2 would open with a choice made for another payment.
  expect(payments.latest('compras')).toEqual({ payment: offer('P2'), selectedPaymentMethodName: undefined });
  // Each flow has its own entry, so the two package starts leave the top-up as it was. `toBe`
  // holds because only bills are rebuilt before they are stored.
  expect(payments.latest('recargas')?.payment).toBe(topUp);
  expect(opened).toEqual(['recargas-choice', 'compras-choice', 'compras-choice']);
});

/**
 * Builds a bill whose ways to pay come only from `config`, because `purchaseOrderDetail` is empty.
 */
const billWith = (config: BillPayment['config']): BillPayment => ({
  paymentFlowName: 'factura',
  selectedAccountNumber: '1',
  enteredAmount: 5,
  isPartialPayment: false,
  segmentInvoiceAmount: 5,
  purchaseOrderDetail: {},
  config,
});

test('opens the payment of a bill below its tab, even if the purchases page was open', async () => {
  await payments.start(billWith({ actions: { paymentMethods: [{ creditCard: { show: true } }] } }));
  expect(opened).toEqual(['/movil/facturacion/factura-choice']);
});

test('opens a bill that only a stored card can pay, but not one that no method can pay', async () => {
  const oneClickPayment = { show: true, params: { purchaseorderId: 'PO-1' }, paymentMethod: { creditCard: {} } };
  await payments.start(billWith({ oneClickPayment }));
  // The check runs before anything is stored or opened, so the rejected start adds no path and
  // `opened` keeps the single entry of the first bill.
  await expect(payments.start(billWith({ oneClickPayment: { ...oneClickPayment, show: false } }))).rejects.toThrow();
  expect(opened).toHaveLength(1);
});
