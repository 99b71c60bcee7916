import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { ownJourney, CREDIT_CARDS_JOURNEY } from '@core/analytics/journeys';
import { NeverFails } from '@core/analytics/never-fails';
import type { Properties } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import type { CardVerification, Verification } from '@core/payment-flow/hand-overs';
import { isPurchase, renewsItself } from '@core/payment/payment';
import { OrderReportsService, type ReportedPayment } from '../order/order-reports.service';
import { TRANSFER_JOURNEY } from '../transfer/transfer-reports.service';

/** Reports to analytics what the customer does in the check. */
@Injectable({ providedIn: 'root' })
@NeverFails
export class VerificationReportsService {
  private readonly country = inject(CountryService);
  private readonly orders = inject(OrderReportsService);
  private readonly tracking = inject(TrackingService);

  loaded(given: Verification): void {
    if (given.by === 'transfer') {
      const { enteredAmount: amount, targetMsisdn: destination_msisdn } = given.payment;
      const transfer = { amount, payment_method: given.method, destination_msisdn, journey: TRANSFER_JOURNEY };
      return this.tracking.callSegmentWithCommonProp('Order Details Loaded', {}, transfer);
    }
    const isRenewal = renewsItself(given.payment);
    this.report(isRenewal ? 'Recurring Purchase Subscription Info Loaded' : 'Order Details Loaded', given);
  }

  /** Reports that the pay button was pressed. */
  attempted(given: Verification): void {
    const reported = reportedOf(given);
    const { data, payment } = reported;
    if (given.by === 'wallet') this.orders.reportBill('Invoice Payment Attempted', reported);
    if (!(data as { amount?: unknown } | undefined)?.amount) return;
    if (renewsItself(given.payment)) {
      this.report('Recurring Purchase Subscription Attempted', given);
    } else if (isPurchase(payment)) this.orders.checkoutStarted(reported);
  }

  cancelled(given: Verification): void {
    const { payment, method } = reportedOf(given);
    const event = 'Order Cancelled';
    switch (payment.paymentFlowName) {
      case 'factura':
      case 'autopayment': {
        const bill = {
          payment_method: method,
          amount_selection: 'segmentInvoiceAmount' in payment ? payment.segmentInvoiceAmount : undefined,
          amount: payment.enteredAmount,
          currency: this.country.getCurrencyCode(),
          ...ownJourney(payment),
        };
        return this.tracking.callSegmentWithCommonProp(event, {}, bill);
      }
      case 'compras':
      case 'recargas':
        if (given.by === 'scratchCard') return this.tracking.callSegmentWithCommonProp(event, {});
        return this.report(event, given);
    }
  }

  cardEdited({ card, method }: CardVerification): void {
    if (method !== 'creditCard') return;
    this.tracking.segmentTrack('Credit Card Edit Info Clicked', {
      card_type: card.cardType,
      card_expire_date: `${card.expirationMonth}/${card.expirationYear}`,
      ...CREDIT_CARDS_JOURNEY,
    });
  }

  termsOpened(): void {
    this.tracking.segmentTrack('TAC Clicked', {}, 'nobody');
  }

  private report(event: string, given: Verification, more: Properties = {}): void {
    const reported = reportedOf(given);
    const order = given.by === 'scratchCard' ? {} : this.orders.getAddOnPropOrderDetails(reported);
    this.tracking.callSegmentWithCommonProp(event, this.orders.getSegmentInfoObject(reported), { ...order, ...more });
  }
}

/** Returns the data about a payment that the events of the check and of the summary need. */
export function reportedOf(given: Verification): ReportedPayment {
  if (given.by === 'scratchCard') return { payment: { ...given.payment, enteredAmount: '' } };
  const { payment, method } = given;
  if (given.by === 'loan') {
    const isPackage = payment.paymentFlowName === 'compras';
    return {
      payment: isPackage ? { ...payment, packageInfo: given.loan } : payment,
      method,
      data: { amount: given.loan.price },
    };
  }
  if (given.by === 'line') return { payment, method, data: given.details.data, option: given.option };
  const isCreditCardSelected = given.by === 'card' ? given.card.idcard !== undefined : undefined;
  return { payment, method, data: given.order.data, isCreditCardSelected };
}
