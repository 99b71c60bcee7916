/*
 * Turns the outcome of a payment into analytics events. `report` first lets `isReported` decide
 * whether the payment belongs here, then picks the event names by `orderStatus` and sends them
 * with the product and the order's properties. Those come from `orderProperties`, which adds the
 * kind of checkout and, after a failure, what the back end said about it. No record is kept of
 * what was sent, so a second call with the same summary sends the events again.
 */
import { Injectable, inject } from '@angular/core';
import { EngagementService } from '@core/analytics/engagement.service';
import { NeverFails } from '@core/analytics/never-fails';
import { renewsItself } from '@core/payment/payment';
import type { Properties } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import { CheckoutMethod } from '@core/names/payments';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { OrderResultConfig } from '@core/records/orders';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { OrderReportsService, type ReportedPayment } from '../order/order-reports.service';
import type { PaymentSummary } from '../order/summary.service';

/**
 * First the event for the outcome that is shown, then the one for a purchase that renews itself. A
 * payment in progress has its own first event but counts as a subscription that succeeded.
 */
const events = {
  success: ['Order Completed Displayed', 'Recurring Purchase Subscription Succeeded'],
  warning: ['Payment in Progress Loaded', 'Recurring Purchase Subscription Succeeded'],
  failed: ['Order Failed Displayed', 'Recurring Purchase Subscription Failed'],
} as const;

/** Reports to analytics when a customer sees the outcome of a purchase. */
@Injectable({ providedIn: 'root' })
@NeverFails
export class SummaryReportsService {
  private readonly engagement = inject(EngagementService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly reports = inject(OrderReportsService);
  private readonly tracking = inject(TrackingService);

  report(summary: PaymentSummary): void {
    if (!isReported(summary)) return;
    const { orderStatus } = summary;
    const product = this.reports.getSegmentInfoObject(summary);
    const order = this.orderProperties(summary);
    const [shown, renewal] = events[orderStatus];
    // While the outcome is open (`warning`), no other method is suggested and no Braze event is
    // sent. `suggested` is then `false`, and spreading `false` adds no properties.
    const isDecided = orderStatus !== 'warning';
    const suggested = isDecided && { payment_method_suggested: this.reports.suggestedMethod() };
    this.tracking.callSegmentWithCommonProp(shown, product, { ...order, ...suggested });
    if (isDecided) this.engagement.callAppboyEvent(`Braze ${shown}`);
    if (renewsItself(summary.payment)) this.tracking.callSegmentWithCommonProp(renewal, product, order);
  }

  private orderProperties(summary: PaymentSummary & ReportedPayment): Properties {
    const { payment, method, response, orderStatus } = summary;
    // A loan for a package ('compras') is described by payment and method, any other purchase by
    // the whole summary.
    const isLoan = method !== undefined && factsOfMethod(method).group === 'loan';
    const isOneClick = this.purchase.isPaidAtOneTap();
    return {
      ...(isLoan && payment.paymentFlowName === 'compras'
        ? this.reports.getAddOnPropWithPackage(payment, method)
        : this.reports.getAddOnPropOrderDetails(summary)),
      checkout_method: isOneClick ? CheckoutMethod.oneClickPay : CheckoutMethod.traditionalPayment,
      ...(orderStatus === 'failed' && {
        error_type: 'error',
        error_id: (response?.['error'] as { code?: unknown } | undefined)?.code,
        error_message: response?.config?.message?.body,
        order_status: stateOf(response?.config?.status) ?? response?.message,
      }),
    };
  }
}

/**
 * Whether the summary reports the outcome of the payment to analytics. Bills and enrolments in automatic payment are
 * usually reported before the summary opens.
 */
function isReported(summary: PaymentSummary): summary is PaymentSummary & ReportedPayment {
  // Bar codes are ruled out first, whatever the flow. A payment outside the three purchase flows
  // passes if its method belongs to the group 'qr', and is dropped if it has no method.
  const { payment, method, isBarCode } = summary;
  if (isBarCode) return false;
  const isPurchase = ['compras', 'recargas', 'autoPacks'].includes(payment.paymentFlowName);
  return isPurchase || (method !== undefined && factsOfMethod(method).group === 'qr');
}

/**
 * `typeof null` is 'object', too, hence the `?.` after the check. For a status that isn't an
 * object the result is undefined, and `order_status` falls back to the answer's message.
 */
function stateOf(status: OrderResultConfig['status']): string | null | undefined {
  return typeof status === 'object' ? status?.stateOrder : undefined;
}
