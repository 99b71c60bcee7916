/*
 * Runs the page for paying several bills with a stubbed back end, navigation and payment start,
 * and operates it through clicks on its real template. Before each test the page is created anew
 * and entered, which selects both bills. The tests then cover the started payment, repeated
 * presses, leaving during a request, a refusal, an empty selection and a return after a payment.
 */
import { CUSTOM_ELEMENTS_SCHEMA } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { PaymentsApiService } from '@core/api/payments-api.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import type { OpenBills } from '@core/records/billing';
import type { InvoiceOrderDetails } from '@core/records/orders';
import { DataService } from '@core/state/data.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { beforeEach, expect, test, vi } from 'vitest';
import { MultipleAccountPaymentDetailsComponent } from './multiple-account-payment-details.component';

/**
 * Each amount is cut to 1000 before adding, so the total is 2000 and not 2001 from the sum
 * 2001.20.
 */
const bills: OpenBills = {
  data: {
    mobile: ['M0', 'M1'].map((id) => ({
      invoiceId: { formattedValue: id },
      dueAmount: { value: '1000.60' },
      selected: { value: true, show: true },
    })),
  },
  config: { actions: { payment: { show: true, label: 'Pagar' } } },
};

const start = vi.fn();
const backTo = vi.fn();
const getSeveralBillsDetails = vi.fn();
let fixture: ComponentFixture<MultipleAccountPaymentDetailsComponent>;
let page: HTMLElement;

/**
 * The timer lets the promise callbacks of a click handler run first. `whenStable` then waits until
 * Angular has settled, so that the page can be read.
 */
const settled = async () => {
  await new Promise((done) => setTimeout(done));
  await fixture.whenStable();
};
const press = async (selector: string) => {
  page.querySelector<HTMLElement>(selector)?.click();
  await settled();
};

beforeEach(async () => {
  // The mocks live at module level. The reset drops both their recorded calls and their answers,
  // so each test has to set the answer that it needs.
  vi.resetAllMocks();
  // Only the alert stays a real component, because the tests read its text. The schema lets the
  // template keep the tags of the components that were removed. The override has to come before
  // the component is created.
  TestBed.overrideComponent(MultipleAccountPaymentDetailsComponent, {
    set: { imports: [AlertComponent], schemas: [CUSTOM_ELEMENTS_SCHEMA] },
  });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode: 'CO' } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
      { provide: PaymentsApiService, useValue: { getSeveralBillsDetails } },
      { provide: PaymentStartService, useValue: { start } },
      { provide: PaymentRoutesService, useValue: { getStartRoute: () => '/movil/facturacion' } },
      { provide: LayoutService, useValue: { isDesktop: () => false } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: NavigatorService, useValue: { received: () => bills, backTo } },
    ],
  });
  TestBed.inject(DataService).selectedAccount.set({ businessUnit: 'mobile', msisdn: '573' });
  fixture = TestBed.createComponent(MultipleAccountPaymentDetailsComponent);
  page = fixture.nativeElement;
  // No Ionic outlet runs in the test, so the hook is called by hand. Without it no bill would be
  // selected, and the pay button would do nothing.
  fixture.componentInstance.ionViewWillEnter();
  await settled();
});

test('starts a payment of the total of the selected bills, with their details from the back end', async () => {
  // Differs from the page's own total on purpose: the payment must carry 2000 from the selected
  // bills, and pass these details on unchanged.
  const data = { dueAmount: { value: 2001.2, formattedValue: '$ 2.001,20' } };
  getSeveralBillsDetails.mockResolvedValue({ data });
  expect(page.querySelector('#totalAmount')?.textContent).toMatch(/^\$\s2\.000$/);
  await press('#payBills');
  expect(start).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      enteredAmount: 2000,
      isPartialPayment: false,
      invoices: { home: [], mobile: ['M0', 'M1'] },
      purchaseOrderDetail: data,
    }),
  );
});

test('sends one request for two presses, and ignores an answer after the page was left', async () => {
  // Keeps the promise's `resolve`, so that the test decides when the back end answers.
  let answer: (details: InvoiceOrderDetails) => void = () => undefined;
  getSeveralBillsDetails.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  await press('#payBills');
  // The first request is still open, so `canPay` is false and this press is ignored.
  await press('#payBills');
  // Ionic sends this event to the element of a page that is being left. The answer comes only
  // afterwards, so `pay` has to stop before it starts the payment.
  fixture.nativeElement.dispatchEvent(new Event('ionViewWillLeave'));
  answer({ data: {} });
  await settled();
  expect(getSeveralBillsDetails).toHaveBeenCalledOnce();
  expect(start).not.toHaveBeenCalled();
});

test('shows why a request was refused, and lets the customer try again', async () => {
  getSeveralBillsDetails.mockRejectedValue({ error: { message: 'Hoy no' } });
  await press('#payBills');
  expect(page.querySelector('[role=alert]')?.textContent).toContain('Hoy no');
  // Works only if the failed attempt has released the block on further presses, which happens in
  // the `finally` of `pay`.
  await press('#payBills');
  expect(getSeveralBillsDetails).toHaveBeenCalledTimes(2);
});

test('does not pay without a selected bill, and closes the outdated list of bills after a payment', async () => {
  // Both bills start out selected, so one press on each deselects it. The ids are made of the
  // kind, "Payment" and the position in the list.
  await press('#mobilePayment0');
  await press('#mobilePayment1');
  await press('#payBills');
  expect(getSeveralBillsDetails).not.toHaveBeenCalled();
  // Changes the time of the last payment after the page has stored the earlier one, so the next
  // entry finds a difference.
  TestBed.inject(PurchaseStateService).markPaid();
  fixture.componentInstance.ionViewWillEnter();
  expect(backTo).toHaveBeenCalledWith('/movil/facturacion', undefined, { replaceUrl: true });
});
