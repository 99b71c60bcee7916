import { Injectable, inject } from '@angular/core';
import { Unpaid } from '@core/api/paying-request';
import type { StatusQuestion } from '@core/api/order-addresses';
import { AsyncOrdersApiService } from '@core/api/async-orders-api.service';
import type { PaymentMethodCode } from '@core/names/payments';
import type { BackendValue } from '@core/records/backend';
import type { AsyncOrderAnswer, AsyncOrderUpdate } from '@core/records/orders';
import { progressHandOver } from '@core/payment-flow/hand-overs';
import type { FollowedPayment } from '@core/payment/payment';
import { type AccountUse, factsOfMethod, mayHavePaid } from '@core/payment/payment-facts';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { finalStates, pollAtBackEndPace, pollOrder, pollPayment } from './order-poll';
import { OrderPoller } from './order-poller.service';
import { OrderReportsService } from './order-reports.service';
import { type FollowingPage, type PaymentEnd, returnTransactionData } from './summary.service';

/** Account at a bank or wallet that will pay an order. */
export interface AccountPayment {
  payment: FollowedPayment;
  method: PaymentMethodCode;
  orderId: string;
  use: AccountUse;
  /** Used only for Nequi. True if the customer pays in Nequi's app, false if they pay elsewhere. True by default. */
  isNative?: boolean;
  /** Phone number or masked number of the paying account. A stored account also has a token. */
  numberSubscription?: string;
  tokenId?: string;
  offerId?: string | number;
  /** Fields of the request that pays the order from a Bancolombia account. */
  bancolombiaBody?: Omit<AsyncOrderUpdate, 'paymentMethod'>;
}

/**
 * Pays an order from an account at a bank or wallet, and follows the order until its outcome is known. Pages provide
 * this service together with `OrderPoller`.
 */
@Injectable()
export class AccountPaymentService {
  private readonly api = inject(AsyncOrdersApiService);
  private readonly device = inject(DeviceIdentityService);
  private readonly poller = inject(OrderPoller);
  private readonly reports = inject(OrderReportsService);

  /**
   * Pays an order. Call this within `CheckoutService.pay`, and for Nequi pass `isAsyncNequiNative` to that method.
   * After a refusal or a lost answer, the back end is asked for the outcome of the order. A refusal by Yappy is thrown
   * instead, because the page shows it. Returns undefined if the page was left or the session ended.
   */
  async confirm(account: AccountPayment): Promise<PaymentEnd | FollowingPage | undefined> {
    let answer: AsyncOrderAnswer | undefined;
    try {
      answer = await this.api.confirm(account.payment, account.orderId, this.bodyOf(account), account.use);
    } catch (failure) {
      const { method, use } = account;
      if (failure instanceof Unpaid) {
        if (factsOfMethod(method).refusedOnPage) throw failure;
      } else if (!mayHavePaid(method, use)) throw new Unpaid(failure);
      return this.follow(account, failure);
    }
    if (!answer) return undefined;
    const { purchaseOrderId, redirectUrl } = answer.data ?? {};
    const order = { ...account, orderId: purchaseOrderId?.value ?? account.orderId };
    const { method, payment } = order;
    const { place, confirmedHere } = factsOfMethod(method);
    if (!confirmedHere && (place === 'phone' || redirectUrl?.value)) {
      return progressOf(order, { redirectUrl: redirectUrl ?? undefined });
    }
    const { show: isWaiting, actions } = answer.config?.pending ?? {};
    if (!confirmedHere || order.use === 'accepted' || !isWaiting || !actions) return this.follow(order);
    const waiting = { payment, method, purchaseOrderId: order.orderId, actions };
    return { handOver: progressHandOver.of(waiting), isUnpaid: true };
  }

  private async follow(account: AccountPayment, failure?: unknown): Promise<PaymentEnd | FollowingPage | undefined> {
    const { payment, method, orderId, use } = account;
    const isLost = failure !== undefined && !(failure instanceof Unpaid);
    // If the answer to the payment was lost, don't make the back end settle the order: that could close it while the
    // bank still decides or asks the customer for consent.
    const isOpen = isLost && use !== 'accepted';
    const isAtBackEndPace = factsOfMethod(method).status === 'atBackEndPace';
    const plan = {
      ask: (question: StatusQuestion) => this.api.status(payment, orderId, method, question),
      finalStates: finalStates.accountOrders,
      settles: !isOpen,
    };
    const end = await this.poller.follow(pollPayment(plan, failure, isAtBackEndPace ? pollAtBackEndPace : pollOrder));
    if (!end) return undefined;
    const { orderStatus, answer } = end;
    if (orderStatus === 'warning' && (isAtBackEndPace || isOpen))
      return progressOf(account, { isTokenBoxBanColumbiaTokenisedCardPay: isAtBackEndPace });
    this.reports.updateMedalliaValues({ payment, method }, method, orderStatus, answer?.data?.transactionId?.value);
    return returnTransactionData(orderStatus, answer);
  }

  private bodyOf(account: AccountPayment): AsyncOrderUpdate {
    const {
      method: paymentMethod,
      payment,
      use,
      isNative = true,
      numberSubscription,
      tokenId,
      bancolombiaBody,
    } = account;
    const deviceId = this.device.getDeviceId();
    if (bancolombiaBody) return { deviceId, ...bancolombiaBody, paymentMethod };
    const { confirmedHere } = factsOfMethod(paymentMethod);
    const isFirst = confirmedHere && use !== 'accepted' && isNative;
    return {
      paymentMethod,
      ...(confirmedHere && { confirmSubscription: use === 'accepted', isNative: true }),
      ...((isFirst || !confirmedHere) && { deviceId, numberSubscription }),
      ...(isFirst && subjectOf(payment, account.offerId)),
      ...(tokenId && { tokenId }),
    };
  }
}

function progressOf(
  { payment, method, orderId }: AccountPayment,
  more: { redirectUrl?: BackendValue<string>; isTokenBoxBanColumbiaTokenisedCardPay?: boolean },
): FollowingPage {
  const handOver = progressHandOver.of({ payment, method, purchaseOrderId: orderId, ...more });
  return { handOver };
}

function subjectOf(payment: FollowedPayment, offerId: AccountPayment['offerId']): Partial<AsyncOrderUpdate> {
  if (payment.paymentFlowName === 'recargas') return { amount: payment.enteredAmount };
  if (payment.paymentFlowName !== 'factura') return { offerId };
  return { amount: payment.enteredAmount, isPartialPayment: payment.isPartialPayment };
}
