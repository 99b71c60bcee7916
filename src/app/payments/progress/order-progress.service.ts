import { Injectable, inject } from '@angular/core';
import { EngagementService } from '@core/analytics/engagement.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { AsyncOrdersApiService } from '@core/api/async-orders-api.service';
import type { StatusQuestion } from '@core/api/order-addresses';
import type { TransactionProgress } from '@core/payment-flow/hand-overs';
import { type Outcome, factsOfMethod } from '@core/payment/payment-facts';
import { SETTINGS } from '@core/settings';
import { type PollEnd, finalStates, pollAtBackEndPace, pollOrder, pollPayment } from '../order/order-poll';
import { OrderPoller } from '../order/order-poller.service';
import { OrderReportsService } from '../order/order-reports.service';
import { PayOnceService } from '../order/pay-once.service';
import { SummaryService, returnTransactionData } from '../order/summary.service';
import { statusPlan } from './status-plan';

/**
 * Asks for the state of a payment that is made outside the app, and opens its summary. Pages provide this service
 * together with `OrderPoller`.
 */
@Injectable()
export class OrderProgressService {
  private readonly api = inject(AsyncOrdersApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly engagement = inject(EngagementService);
  private readonly payOnce = inject(PayOnceService);
  private readonly poller = inject(OrderPoller);
  private readonly reports = inject(OrderReportsService);
  private readonly summary = inject(SummaryService);
  private readonly tracking = inject(TrackingService);

  /** Number of the latest request for the payment's state. The app sends this number with the request. */
  private attempt = 0;
  private isReopened = false;

  /**
   * Asks for the state of a payment, and opens the summary if that state is final. Returns the outcome that the summary
   * shows, or undefined if the payment is still being processed. The customer may then ask again.
   */
  async check(transaction: TransactionProgress, isPressed = false): Promise<Outcome | undefined> {
    this.reportProgress('Payment Status Check Clicked', transaction);
    const end = await this.poller.follow(this.pollOf(transaction, isPressed));
    if (!end) return undefined;
    const { status, confirmedHere } = factsOfMethod(transaction.method);
    this.isReopened ||= status === 'atBackEndPace';
    // If the customer has accepted the payment in another app, open the summary even while it is being processed,
    // because their page has no button that asks for the outcome again.
    if (end.orderStatus !== 'warning' || confirmedHere) return this.showSummary(transaction, end);
    this.reportState(transaction, end);
    return undefined;
  }

  /**
   * Asks for the state of a payment once, while the customer is asked on their phone to accept it. Opens the summary
   * only if the state is final. Unlike `check`, never closes the order, and reports nothing to analytics while the
   * payment is being processed.
   */
  async checkQuietly(transaction: TransactionProgress): Promise<Outcome | undefined> {
    const end = await this.poller.follow(pollOrder({ ...this.questionsOf(transaction), checks: 1, settles: false }));
    return end && end.orderStatus !== 'warning' ? this.showSummary(transaction, end) : undefined;
  }

  reportLoaded(transaction: TransactionProgress): void {
    this.reportProgress('Payment in Progress Loaded', transaction);
  }

  private async showSummary(transaction: TransactionProgress, end: PollEnd): Promise<Outcome | undefined> {
    const { payment, method } = transaction;
    const { orderStatus, answer } = end;
    this.reportState(transaction, end);
    this.payOnce.markSent(payment);
    this.reportBill(transaction, end);
    const result = { payment, method, data: answer?.data, ...returnTransactionData(orderStatus, answer) };
    return (await this.summary.show(result)) ? orderStatus : undefined;
  }

  private reportState(transaction: TransactionProgress, { orderStatus, answer }: PollEnd): void {
    const { method } = transaction;
    if (method) this.reports.updateMedalliaValues(transaction, method, orderStatus, answer?.data?.transactionId?.value);
  }

  private questionsOf(transaction: TransactionProgress) {
    const { payment, method, purchaseOrderId, isTokenBoxBanColumbiaTokenisedCardPay } = transaction;
    const isReopened = this.isReopened || isTokenBoxBanColumbiaTokenisedCardPay;
    return {
      ask: (question: StatusQuestion) => {
        this.attempt = question.attempt;
        return this.api.progress(payment, purchaseOrderId, method, question);
      },
      finalStates: isReopened ? finalStates.accountOrders : finalStates.pendingPayments(method, this.country),
      firstAttempt: this.attempt + 1,
    };
  }

  private pollOf(transaction: TransactionProgress, isPressed: boolean) {
    if (!isPressed) this.attempt = 0;
    const plan = this.questionsOf(transaction);
    if (isPressed) return pollOrder({ ...plan, checks: 1 });
    const { asyncDaviplataTransactionStatusFailed: failure, method } = transaction;
    const { status = 'usual' } = factsOfMethod(method);
    if (status === 'atBackEndPace') return pollAtBackEndPace(plan);
    return pollPayment({ ...plan, ...statusPlan(status, this.country) }, failure);
  }

  /** Reports the outcome of a bill's payment to analytics. For purchases, the summary does that. */
  private reportBill(transaction: TransactionProgress, { orderStatus, answer }: PollEnd): void {
    const { payment, method } = transaction;
    const { keepsAccounts } = factsOfMethod(method);
    if (payment.paymentFlowName !== 'factura' || orderStatus === 'warning' || keepsAccounts) return;
    this.track(
      orderStatus === 'success' ? 'Invoice Payment Succeeded' : 'Invoice Payment Failed',
      transaction,
      answer?.data,
    );
  }

  private reportProgress(event: string, transaction: TransactionProgress): void {
    this.track(event, transaction);
    this.engagement.callAppboyEvent(`Braze ${event}`);
  }

  private track(event: string, { payment, method }: TransactionProgress, data?: object | null): void {
    const reported = { payment, method, data };
    const product = this.reports.getSegmentInfoObject(reported);
    this.tracking.callSegmentWithCommonProp(event, product, this.reports.getAddOnPropOrderDetails(reported));
  }
}
