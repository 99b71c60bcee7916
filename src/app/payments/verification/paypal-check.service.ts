/*
 * Describes an order that is to be paid with PayPal and prepares the way to the outside page. The
 * rows combine the payment, the order's data and the billing form. When the customer confirms, the
 * device id and invoice data go to the back end, and its answer supplies the address for the
 * progress step that follows.
 */
import { Injectable, inject } from '@angular/core';
import { AsyncOrdersApiService } from '@core/api/async-orders-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { type PaypalVerification, progressHandOver } from '@core/payment-flow/hand-overs';
import type { BillingDataForm } from '@core/records/cards';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { invoiceDataOf } from '../invoice-data/invoice-data';
import { DetailRowsService } from '../order/detail-rows.service';
import { outsidePageOf } from '../order/outside-page';
import type { FollowingPage } from '../order/summary.service';
import { type PaymentCheck, type VerificationContent, commonContent } from './payment-check';

/**
 * `contentOf` adds `invoiceDetail` to the order's data under this very name, so the two must
 * change together.
 */
const fields = [
  'categoryName',
  'description',
  'validity',
  'offerId',
  'targetAccountNumber',
  'amount',
  'transaction',
  'invoiceDetail',
] as const;

/**
 * Content and pay button of the last step, the check, for payments with PayPal. The button leads to PayPal's page, on
 * which the customer pays.
 */
@Injectable()
export class PaypalCheck implements PaymentCheck<PaypalVerification> {
  private readonly api = inject(AsyncOrdersApiService);
  private readonly device = inject(DeviceIdentityService);
  private readonly rows = inject(DetailRowsService);

  contentOf({ payment, order: { data, config, billingDataForm } }: PaypalVerification): VerificationContent {
    const { label, formattedValue } = config.paymentMethod ?? {};
    // The titles are read from `config` itself, whereas `orderContent` takes them from
    // `config.confirmation`.
    return {
      ...commonContent(config),
      details: this.rows.paidRowsOf(payment, { ...data, invoiceDetail: billingDataForm?.detail }, fields),
      method: [{ label, value: formattedValue }],
      actions: config.actions ?? {},
    };
  }

  invoiceFormOf({ order }: PaypalVerification): BillingDataForm | null | undefined {
    return order.billingDataForm;
  }

  async pay(verification: PaypalVerification, invoice?: BillingDataForm): Promise<FollowingPage | undefined> {
    const { payment, method, order } = verification;
    // Missing fields become empty strings, so the request carries all four keys even if there is
    // no invoice form.
    const { fullname = '', nit = '', address = '', email = '' } = invoiceDataOf(invoice) ?? {};
    const body = { deviceId: this.device.getDeviceId(), billingData: { fullname, nit, address, email } };
    const answer = requireNotRefused(await this.api.openPaypal(payment, order.id, body));
    // Without an answer there is no address to lead to, so the caller gets no following page.
    if (!answer) return undefined;
    const page = { payment, method, purchaseOrderId: order.id, redirectUrl: outsidePageOf(answer, method) };
    // The order is only opened at this point, and the customer still has to pay on the outside
    // page, hence `isUnpaid`.
    return { handOver: progressHandOver.of(page), isUnpaid: true };
  }
}
