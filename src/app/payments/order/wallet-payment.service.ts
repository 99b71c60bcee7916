import { Injectable, inject } from '@angular/core';
import { TrackingService } from '@core/analytics/tracking.service';
import type { StatusQuestion } from '@core/api/order-addresses';
import { Unpaid } from '@core/api/paying-request';
import { WalletOrdersApiService } from '@core/api/wallet-orders-api.service';
import type { OrderVerification } from '@core/purchases/hand-overs';
import type { WalletConfirmation } from '@core/records/orders';
import { POLL_INTERVAL, finalStates, pollPayment } from './order-poll';
import { OrderPoller } from './order-poller.service';
import { OrderReportsService, billEnds } from './order-reports.service';
import { type PaymentEnd, returnTransactionData } from './summary.service';

/** What the order asked for: PIN, codes, and the data that go with them. */
export type WalletSecrets = Omit<WalletConfirmation, 'purchaseorderId' | 'paymentMethodName'>;

/** Pays an order from the operator's wallet, and follows it. A page provides it together with `OrderPoller`. */
@Injectable()
export class WalletPaymentService {
  private readonly api = inject(WalletOrdersApiService);
  private readonly poller = inject(OrderPoller);
  private readonly reports = inject(OrderReportsService);
  private readonly tracking = inject(TrackingService);

  /**
   * The work of `CheckoutService.pay`. Refused secrets can be typed anew, so they throw `Unpaid`; any other refusal is
   * an end. `onTaken`: there is nothing more to type. Nothing when the page was left or the session ended.
   */
  async pay(given: OrderVerification, secrets?: WalletSecrets, onTaken?: () => void): Promise<PaymentEnd | undefined> {
    const { payment, method, order } = given;
    let failure: unknown;
    if (secrets) this.reportPin('Attempted', given);
    try {
      const body = { purchaseorderId: order.id, paymentMethodName: method, ...secrets };
      if (!(await this.api.confirm(payment, body))) return undefined;
      if (secrets) this.reportPin('Succeeded', given);
    } catch (thrown) {
      if (secrets && thrown instanceof Unpaid) {
        this.reportPin('Failed', given);
        throw thrown;
      }
      failure = thrown;
    }
    onTaken?.();
    return this.follow(given, failure);
  }

  private async follow(given: OrderVerification, failure: unknown): Promise<PaymentEnd | undefined> {
    const { payment, method, order } = given;
    const plan = {
      ask: (question: StatusQuestion) => this.api.status(payment, order.id, method, question),
      finalStates: finalStates.accountOrders,
      delay: POLL_INTERVAL,
    };
    const end = await this.poller.follow(pollPayment(plan, failure));
    if (!end) return undefined;
    const { orderStatus, answer } = end;
    const reported = { payment, method, data: order.data };
    const { orderId, transactionId } = answer?.data ?? {};
    this.reports.updateMedalliaValues(reported, method, orderStatus, transactionId?.value);
    this.reports.reportBill(billEnds[orderStatus], reported, { order_id: orderId?.value });
    return returnTransactionData(orderStatus, answer);
  }

  /** Of the wallet that asks for its PIN before each purchase. */
  private reportPin(outcome: 'Attempted' | 'Succeeded' | 'Failed', given: OrderVerification): void {
    const { payment, method, order } = given;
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
