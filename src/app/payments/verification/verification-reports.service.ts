/*
 * Turns what the customer does in the check into analytics events, from the loaded page to the
 * pressed pay button or the cancelled order. Events about an order go through `report`, which
 * joins the segment info with the order details. Transfers, bills and card edits build their own
 * properties. All variants of a verification are first brought to one shape by `reportedOf`, which
 * the page also uses to describe a payment to the checkout.
 */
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

/** Reports to analytics what the customer does in the check, the last step before paying. */
@Injectable({ providedIn: 'root' })
@NeverFails
export class VerificationReportsService {
  private readonly country = inject(CountryService);
  private readonly orders = inject(OrderReportsService);
  private readonly tracking = inject(TrackingService);

  loaded(verification: Verification): void {
    // A transfer returns early with its own properties, so neither the check for renewal nor the
    // order details are applied to it.
    if (verification.by === 'transfer') {
      const { enteredAmount: amount, targetMsisdn: destination_msisdn } = verification.payment;
      const transfer = { amount, payment_method: verification.method, destination_msisdn, journey: TRANSFER_JOURNEY };
      return this.tracking.callSegmentWithCommonProp('Order Details Loaded', {}, transfer);
    }
    const isRenewal = renewsItself(verification.payment);
    this.report(isRenewal ? 'Recurring Purchase Subscription Info Loaded' : 'Order Details Loaded', verification);
  }

  /** Reports to analytics that the customer has pressed the pay button. */
  attempted(verification: Verification): void {
    const reported = reportedOf(verification);
    const { data, payment } = reported;
    // Stands before the check of the amount, so the attempt with a wallet is reported even if the
    // order has no amount.
    if (verification.by === 'wallet') this.orders.reportBill('Invoice Payment Attempted', reported);
    // Without an amount, neither event below is sent. A scratch card, for example, has no data in
    // `reportedOf` and stops here.
    if (!(data as { amount?: unknown } | undefined)?.amount) return;
    // A renewing payment gets only the subscription event, even if it is a purchase too. Payments
    // that are neither send nothing here.
    if (renewsItself(verification.payment)) {
      this.report('Recurring Purchase Subscription Attempted', verification);
    } else if (isPurchase(payment)) this.orders.checkoutStarted(reported);
  }

  cancelled(verification: Verification): void {
    const { payment, method } = reportedOf(verification);
    const event = 'Order Cancelled';
    // A flow outside the four listed sends no event for the cancellation.
    switch (payment.paymentFlowName) {
      case 'factura':
      case 'autopayment': {
        // Not every payment of these flows has `segmentInvoiceAmount`, hence the check with `in`.
        // The journey is spread last, so its properties win over equal names.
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
        // A scratch card has no order to describe, so the event goes out without order properties.
        if (verification.by === 'scratchCard') return this.tracking.callSegmentWithCommonProp(event, {});
        return this.report(event, verification);
    }
  }

  cardEdited({ card, method }: CardVerification): void {
    // The page calls this for every payment by card, but only the method 'creditCard' is reported.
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

  private report(event: string, verification: Verification, more: Properties = {}): void {
    const reported = reportedOf(verification);
    // The order details are skipped for a scratch card, whose reported payment has neither data
    // nor method.
    const order = verification.by === 'scratchCard' ? {} : this.orders.getAddOnPropOrderDetails(reported);
    this.tracking.callSegmentWithCommonProp(event, this.orders.getSegmentInfoObject(reported), { ...order, ...more });
  }
}

/** Returns the data about a payment that the analytics events of the check and of the summary contain. */
export function reportedOf(verification: Verification): ReportedPayment {
  // Neither `method` nor `data` is set here, so code that reads the result must cope with
  // undefined.
  if (verification.by === 'scratchCard') return { payment: { ...verification.payment, enteredAmount: '' } };
  const { payment, method } = verification;
  // The price of the loan serves as the amount. For 'compras' the loan also becomes the package,
  // in a copy, so that the payment itself stays unchanged.
  if (verification.by === 'loan') {
    const isPackage = payment.paymentFlowName === 'compras';
    return {
      payment: isPackage ? { ...payment, packageInfo: verification.loan } : payment,
      method,
      data: { amount: verification.loan.price },
    };
  }
  if (verification.by === 'line')
    return { payment, method, data: verification.details.data, option: verification.option };
  // Has three values: true for a card with an `idcard`, false for a card without one, and
  // undefined if the payment isn't made by card.
  const isCreditCardSelected = verification.by === 'card' ? verification.card.idcard !== undefined : undefined;
  return { payment, method, data: verification.order.data, isCreditCardSelected };
}
