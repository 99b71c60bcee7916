import { Injectable, inject } from '@angular/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { CardsApiService } from '@core/api/cards-api.service';
import { Unpaid } from '@core/api/paying-request';
import type { StatusQuestion } from '@core/api/order-addresses';
import { PaymentsApiService } from '@core/api/payments-api.service';
import { RecurringPaymentsApiService } from '@core/api/recurring-payments-api.service';
import { isDone } from '@core/api/verdict';
import { getExpiryYear } from '@core/format/cards';
import type { BillingDataForm } from '@core/records/cards';
import type { CardPaymentRequest } from '@core/records/orders';
import { encryptCardData } from '@core/payment/card-encryption';
import type { CardVerification, ChosenCard } from '@core/payment-flow/hand-overs';
import type { Enrollment, OrderedPayment } from '@core/payment/payment';
import { outcomeOf } from '@core/payment/payment-facts';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { invoiceDataOf } from '../invoice-data/invoice-data';
import { POLL_INTERVAL, type PollEnd, finalStates, pollPayment } from './order-poll';
import { OrderPoller } from './order-poller.service';
import { OrderReportsService, type ReportedPayment, billEnds } from './order-reports.service';
import { type PaymentEnd, type PaymentResult, returnTransactionData } from './summary.service';

/** Order, and the card that will pay it. */
export type CardPayment = CardVerification & { payment: OrderedPayment };

/**
 * Pays with a card, and follows the order until its outcome is known. Pages provide this service together with
 * `OrderPoller`.
 */
@Injectable()
export class CardPaymentService {
  private readonly api = inject(PaymentsApiService);
  private readonly recurring = inject(RecurringPaymentsApiService);
  private readonly cards = inject(CardsApiService);
  private readonly device = inject(DeviceIdentityService);
  private readonly poller = inject(OrderPoller);
  private readonly purchase = inject(PurchaseStateService);
  private readonly reports = inject(OrderReportsService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly tracking = inject(TrackingService);

  /**
   * Converts a card to the record that requests contain, with number and security code encrypted. Throws if the back
   * end sends no key for this.
   */
  async encryptCard(card: ChosenCard): Promise<CardPaymentRequest> {
    const deviceId = this.device.getDeviceId();
    if (card.idcard !== undefined && !card.cvv) return { tokenizedCardId: card.idcard, deviceId };
    const key = this.purchase.publicKey() ?? (await this.cards.getPublicKey());
    if (!key) throw new Unpaid();
    if (card.idcard !== undefined) {
      return encryptCardData({ tokenizedCardId: card.idcard, deviceId, cvv: card.cvv }, key);
    }
    return encryptCardData({ ...card, expirationYear: getExpiryYear(card.expirationYear), deviceId }, key);
  }

  /**
   * Pays the order with an encrypted card. After a refusal or a lost answer, the back end is asked for the outcome of
   * the order. Returns undefined if the page was left or the session ended.
   */
  async pay(
    { payment, method, order, card, enrollMe }: CardPayment,
    encryptedCard: CardPaymentRequest,
    billingData: BillingDataForm | undefined,
  ): Promise<PaymentEnd | undefined> {
    const isBill = payment.paymentFlowName === 'factura';
    const reported = { payment, method, data: order.data, isCreditCardSelected: card.idcard !== undefined };
    const body: CardPaymentRequest = {
      ...encryptedCard,
      ...(isBill ? enrollMe !== undefined && { enrollMe } : { billingData: invoiceDataOf(billingData) }),
    };
    this.reports.reportBill('Invoice Payment Attempted', reported);

    let failure: unknown;
    try {
      // Stop if the session has ended (the answer is `undefined`), because no user is left who could see the outcome.
      if ((await this.api.payOrder(payment, order.id, method, body)) === undefined) return undefined;
    } catch (thrown) {
      failure = thrown;
    }
    const plan = {
      ask: (question: StatusQuestion) => this.api.cardOrderStatus(payment, order.id, question),
      finalStates: finalStates.cardOrders(this.country),
      delay: POLL_INTERVAL,
    };
    const end = await this.poller.follow(pollPayment(plan, failure));
    if (!end) return undefined;
    this.reportEnd(reported, end);
    return returnTransactionData(end.orderStatus, end.answer);
  }

  /** Enrols the card in automatic payment: it pays all later bills. */
  async enroll(payment: Enrollment, encryptedCard: CardPaymentRequest): Promise<PaymentEnd | undefined> {
    const fields = this.tracking.autoPaySegmentPropertiesForUnara();
    this.tracking.segmentTrack('Recurring Payment Subscription Submitted', fields);
    let end: PaymentEnd;
    let enrollmentId: string | undefined;
    try {
      const answer = await this.recurring.enroll(payment, {
        ...encryptedCard,
        amount: payment.enteredAmount || undefined,
      });
      if (answer === undefined) return undefined;
      const { data, config } = answer;
      enrollmentId = data?.enrollment?.enrollmentId?.value ?? undefined;
      // An answer without a clear outcome counts as a success, unless its status is a warning.
      const isMade = isDone(answer) ?? (config?.status === 'warning' ? undefined : true);
      end = { orderStatus: outcomeOf(isMade), response: { data, config } };
    } catch (failure) {
      if (!(failure instanceof Unpaid)) end = { orderStatus: 'warning' };
      else if (!failure.reason) throw failure;
      else end = { orderStatus: 'failed', response: (failure.reason as { error?: PaymentResult }).error };
    }
    if (end.orderStatus === 'failed') {
      const error_message = end.response?.config?.description?.title;
      this.tracking.segmentTrack('Recurring Payment Subscription Failed', { ...fields, error_message });
    } else if (end.orderStatus === 'success') {
      const enabled = { automatic_payment_enabled: 'true' };
      this.tracking.segmentTrack('Recurring Payment Subscription Succeeded', { ...fields, ...enabled });
    }
    const isCreditCardSelected = encryptedCard.tokenizedCardId !== undefined;
    this.reports.updateMedalliaValues({ payment, isCreditCardSelected }, 'CREDIT_CARD', end.orderStatus, enrollmentId);
    return end;
  }

  private reportEnd(reported: ReportedPayment, { orderStatus, answer }: PollEnd): void {
    const { orderId, transactionId } = answer?.data ?? {};
    this.reports.updateMedalliaValues(reported, 'CREDIT_CARD', orderStatus, transactionId?.value);
    this.reports.reportBill(billEnds[orderStatus], reported, { order_id: orderId?.value });
  }
}
