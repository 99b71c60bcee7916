import { Injectable, inject } from '@angular/core';
import { QrOrdersApiService } from '@core/api/qr-orders-api.service';
import { requireNotRefused } from '@core/api/verdict';
import { moneyOf } from '@core/format/money';
import type { OrderVerification } from '@core/payment-flow/hand-overs';
import { newestPayment } from '@core/payment-flow/newest-payment';
import { openOrderOf } from '@core/payment-flow/open-order';
import type { BillingDataForm } from '@core/records/cards';
import { SETTINGS } from '@core/settings';
import { invoiceDataOf } from '../invoice-data/invoice-data';
import { DetailRowsService } from '../order/detail-rows.service';
import type { FollowingPage } from '../order/summary.service';
import { qrStep } from '../qr/qr-step';
import { orderContent } from './order-content';
import type { PaymentCheck, VerificationContent } from './payment-check';

/**
 * Content and button of the check, in which the customer confirms a payment by QR code. The button leads to the page
 * with the code, which the customer pays in any bank's app.
 */
@Injectable()
export class QrCheck implements PaymentCheck<OrderVerification> {
  private readonly api = inject(QrOrdersApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly rows = inject(DetailRowsService);

  contentOf(verification: OrderVerification): VerificationContent {
    return orderContent(verification, this.rows, true);
  }

  invoiceFormOf({ order }: OrderVerification): BillingDataForm | null | undefined {
    return order.billingDataForm;
  }

  async pay(
    { payment, method, order }: OrderVerification,
    invoice?: BillingDataForm,
  ): Promise<FollowingPage | undefined> {
    const answer = requireNotRefused(await this.api.getCode(payment, order.id, method, invoiceDataOf(invoice)));
    if (!answer) return undefined;
    const code = openOrderOf(answer, this.country);
    // The back end may have created a new order for the code: use the amount of that order.
    const newest = newestPayment(payment, code.data, moneyOf[this.country]);
    return { ...qrStep({ payment: newest, method, order: { ...code, id: code.id || order.id } }), isUnpaid: true };
  }
}
