import { Injectable, inject } from '@angular/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { AsyncOrdersApiService } from '@core/api/async-orders-api.service';
import { Unpaid } from '@core/api/paying-request';
import { type BankStep, type TransactionProgress, progressHandOver } from '@core/payment-flow/hand-overs';
import { orderIdOf } from '@core/payment-flow/open-order';
import { AsyncOrdersService } from '../order/async-orders.service';
import { OrderReportsService } from '../order/order-reports.service';
import { outsidePageOf } from '../order/outside-page';
import type { FollowingPage } from '../order/summary.service';

/** Data of the payer, by the names that the bank's requests use. */
export type Payer = Record<string, string | undefined>;

/** Pays orders at a bank or wallet: on its page, or with the one-time code that it sends to the customer. */
@Injectable({ providedIn: 'root' })
export class BankPaymentService {
  private readonly api = inject(AsyncOrdersApiService);
  private readonly orders = inject(AsyncOrdersService);
  private readonly reports = inject(OrderReportsService);
  private readonly tracking = inject(TrackingService);

  /** Sends the payer's data. After that, the bank's page opens, or DaviPlata sends the customer a one-time code. */
  async sendPayer(step: BankStep, payer: Payer): Promise<FollowingPage | undefined> {
    const { payment, option, order } = step;
    this.report(step, payer['bankCode']);
    const { offerId, amount } = this.orders.subjectOf(payment, option);
    const answer = await this.orders.sendPayer(payment, orderIdOf(order), {
      ...payer,
      paymentMethod: option.paymentMethodName,
      ...(payment.paymentFlowName === 'factura' || payment.paymentFlowName === 'recargas' ? { amount } : { offerId }),
    });
    return answer && progressOf(step, { redirectUrl: outsidePageOf(answer, option.paymentMethodName) });
  }

  /**
   * Requests another one-time code, with which the customer confirms the payment. This needs a new order, whose amount
   * may differ from that of the old one.
   */
  async orderAgain(step: BankStep, payer: Payer): Promise<BankStep | undefined> {
    const ordered = await this.orders.create(step.originalPayment, step.option);
    if (!ordered) return undefined;
    const renewed = { ...step, ...ordered };
    return (await this.sendPayer(renewed, payer)) && renewed;
  }

  /**
   * Pays the order with the one-time code that the customer has typed. Call this within `CheckoutService.pay`. After a
   * refusal it throws `Unpaid`, and the customer can type the code again. After any other answer, or none, the progress
   * page asks the back end for the outcome of the order.
   */
  async pay(step: BankStep, code: string): Promise<FollowingPage | undefined> {
    const { payment, option, order } = step;
    this.report(step);
    const { offerId } = this.orders.subjectOf(payment, option);
    const body = { paymentMethod: option.paymentMethodName, offerId, code };
    try {
      return (await this.api.confirm(payment, orderIdOf(order), body)) && progressOf(step);
    } catch (failure) {
      if (failure instanceof Unpaid) throw failure;
      return progressOf(step, { asyncDaviplataTransactionStatusFailed: failure });
    }
  }

  reportCancelled({ payment, option, details }: BankStep): void {
    const reported = { payment, method: option.paymentMethodName, data: details?.data };
    const product = this.reports.getSegmentInfoObject(reported);
    this.tracking.callSegmentWithCommonProp(
      'Order Cancelled',
      product,
      this.reports.getAddOnPropOrderDetails(reported),
    );
  }

  private report({ payment, option, details }: BankStep, payment_bank?: string): void {
    this.reports.checkoutStarted({ payment, method: option.paymentMethodName, data: details?.data }, { payment_bank });
  }
}

function progressOf({ payment, option, order }: BankStep, more: Partial<TransactionProgress> = {}): FollowingPage {
  const progress = { payment, method: option.paymentMethodName, purchaseOrderId: orderIdOf(order), ...more };
  return { handOver: progressHandOver.of(progress) };
}
