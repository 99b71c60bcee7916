import { Injectable, inject } from '@angular/core';
import { TrackingService } from '@core/analytics/tracking.service';
import type { StatusQuestion } from '@core/api/order-addresses';
import { Unpaid } from '@core/api/paying-request';
import { WalletOrdersApiService } from '@core/api/wallet-orders-api.service';
import type { OrderVerification } from '@core/payment-flow/hand-overs';
import type { WalletConfirmation } from '@core/records/orders';
import { POLL_INTERVAL, type PollEnd, type PollPlan, finalStates, pollOrder, pollPayment } from './order-poll';
import { OrderPoller } from './order-poller.service';
import { OrderReportsService, type ReportedPayment, billEnds } from './order-reports.service';
import { type PaymentEnd, returnTransactionData } from './summary.service';

/** Secrets that a wallet requires for a payment, such as a PIN or a one-time code. */
export type WalletSecrets = Omit<WalletConfirmation, 'purchaseorderId' | 'paymentMethodName'>;

type WalletOrder = Pick<OrderVerification, 'payment' | 'method'> & Pick<ReportedPayment, 'data'>;

/**
 * Pays an order from the operator's wallet, and follows it until its outcome is known. Pages provide this service
 * together with `OrderPoller`.
 */
@Injectable()
export class WalletPaymentService {
  private readonly api = inject(WalletOrdersApiService);
  private readonly poller = inject(OrderPoller);
  private readonly reports = inject(OrderReportsService);
  private readonly tracking = inject(TrackingService);

  /**
   * Pays an order from the wallet. Callers pass this method to `CheckoutService.pay` as `work`. If the wallet refuses
   * the PIN or code, throws `Unpaid`, so that the user can correct it. After any other failure, asks for the state of
   * the order. `onAccepted` is called once the wallet needs no more input. Returns undefined if the user has left the
   * page or the session has ended.
   */
  async pay(
    verification: OrderVerification,
    secrets?: WalletSecrets,
    onAccepted?: () => void,
  ): Promise<PaymentEnd | undefined> {
    const { payment, method, order } = verification;
    let failure: unknown;
    if (secrets) this.reportPin('Attempted', verification);
    try {
      const body = { purchaseorderId: order.id, paymentMethodName: method, ...secrets };
      if (!(await this.api.confirm(payment, body))) return undefined;
      if (secrets) this.reportPin('Succeeded', verification);
    } catch (thrown) {
      if (secrets && thrown instanceof Unpaid) {
        this.reportPin('Failed', verification);
        throw thrown;
      }
      failure = thrown;
    }
    onAccepted?.();
    return this.follow(verification, failure);
  }

  /**
   * Returns the outcome of an order, or undefined while it can still be paid. Asking for the outcome doesn't close the
   * order.
   */
  async endOf(order: WalletOrder, orderId: string): Promise<PaymentEnd | undefined> {
    const end = await this.poller.follow(pollOrder({ ...this.planOf(order, orderId), checks: 1, settles: false }));
    return end && end.orderStatus !== 'warning' ? this.reportEnd(order, end) : undefined;
  }

  private async follow(
    { order, ...verification }: OrderVerification,
    failure: unknown,
  ): Promise<PaymentEnd | undefined> {
    const paid = { ...verification, data: order.data };
    const plan = { ...this.planOf(paid, order.id), delay: POLL_INTERVAL };
    const end = await this.poller.follow(pollPayment(plan, failure));
    return end && this.reportEnd(paid, end);
  }

  private planOf({ payment, method }: WalletOrder, orderId: string): PollPlan {
    const ask = (question: StatusQuestion) => this.api.status(payment, orderId, method, question);
    return { ask, finalStates: finalStates.accountOrders };
  }

  private reportEnd({ payment, method, data }: WalletOrder, { orderStatus, answer }: PollEnd): PaymentEnd {
    const reported = { payment, method, data };
    const { orderId, transactionId } = answer?.data ?? {};
    this.reports.updateMedalliaValues(reported, method, orderStatus, transactionId?.value);
    this.reports.reportBill(billEnds[orderStatus], reported, { order_id: orderId?.value });
    return returnTransactionData(orderStatus, answer);
  }

  /**
   * Reports to analytics that the user has entered the wallet's PIN, and whether it was accepted. Only the wallet
   * `norvoMoney` asks for a PIN.
   */
  private reportPin(outcome: 'Attempted' | 'Succeeded' | 'Failed', verification: OrderVerification): void {
    const { payment, method, order } = verification;
    if (method !== 'norvoMoney') return;
    const reported = { payment, method, data: order.data };
    const product = this.reports.getSegmentInfoObject(reported);
    this.tracking.callSegmentWithCommonProp(
      `PIN Validation ${outcome}`,
      product,
      this.reports.getAddOnPropOrderDetails(reported),
    );
  }
}
