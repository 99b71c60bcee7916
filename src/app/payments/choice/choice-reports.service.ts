/*
 * Turns what happens while a customer chooses a payment method into analytics events. Most methods
 * build a product and a set of properties with the help of the order reports, and pass both to the
 * tracking service; some also send an event to the engagement service. The private methods supply
 * the parts that depend on the flow: amount, currency, account and journey. Nothing is stored
 * here, and the journey is read from the shared purchase state at the moment of the report.
 */
import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { EngagementService } from '@core/analytics/engagement.service';
import { purchasesJourney, ownJourney } from '@core/analytics/journeys';
import { NeverFails } from '@core/analytics/never-fails';
import type { Properties } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import { CheckoutMethod, type PaymentMethodCode } from '@core/names/payments';
import type { OfferedMethod, Payment } from '@core/payment/payment';
import type { OrderDetails } from '@core/records/orders';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { OrderReportsService } from '../order/order-reports.service';
import type { Frequency } from './payment-methods-offered';

/**
 * A chosen method together with its payment. `details` decides how `orderedSelected` reports the
 * choice; `directSelected` and `lowBalance` don't read it.
 */
export interface ReportedChoice {
  payment: Payment;
  option: OfferedMethod;
  details?: OrderDetails;
}

/**
 * Used as it stands for tracking, and with "Braze " in front for the engagement service.
 */
const SELECTED = 'Payment Info Selected';

/** Reports to analytics what the customer does while choosing a payment method. */
@Injectable({ providedIn: 'root' })
@NeverFails
export class ChoiceReportsService {
  private readonly country = inject(CountryService);
  private readonly engagement = inject(EngagementService);
  private readonly orders = inject(OrderReportsService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly tracking = inject(TrackingService);

  /** Reports to analytics that the page for choosing a payment method has loaded the details of the payment. */
  infoLoaded(payment: Payment, frequency: Frequency | undefined): void {
    // The order of the spreads matters: later fields replace earlier ones of the same name. The
    // journey for a frequency therefore wins over one from `subjectOf`, which stays if there is no
    // frequency.
    const properties = {
      ...this.orders.destinationOf(payment, 'self'),
      payment_method_suggested: this.orders.suggestedMethod(),
      ...this.subjectOf(payment),
      ...(frequency && { journey: this.journeyOf(frequency) }),
    };
    const product = this.orders.getSegmentInfoObject({ payment });
    this.tracking.callSegmentWithCommonProp('Payment Info Loaded', product, properties);
    this.engagement.callAppboyEvent('Braze Payment Info Loaded');
  }

  /** Reports to analytics that the customer has pressed the button that pays with a stored method. */
  oneClickStarted(payment: Payment, method: PaymentMethodCode): void {
    const properties = {
      ...this.orders.destinationOf(payment, 'self'),
      payment_method_suggested: this.orders.suggestedMethod(),
      ...this.subjectOf(payment),
      payment_method: method,
      checkout_method: CheckoutMethod.oneClickPay,
    };
    const product = this.orders.getSegmentInfoObject({ payment });
    // A single press both starts and attempts the checkout, so the two events go out together with
    // equal properties.
    for (const event of ['Checkout Started', 'Checkout Attempted']) {
      this.tracking.callSegmentWithCommonProp(event, product, properties);
    }
  }

  /**
   * Reports a recurring purchase. The journey is set after the spread, so it is fixed whatever the
   * details contain; without details, the order fields are built from undefined data.
   */
  recurringSelected(payment: Payment, details: OrderDetails | undefined): void {
    this.tracking.callSegmentWithCommonProp(
      'Recurring Purchase Product Selected',
      this.orders.getSegmentInfoObject({ payment }),
      {
        ...this.orders.getAddOnPropOrderDetails({ payment, data: details?.data }),
        journey: 'recurrent purchases',
      },
    );
  }

  /** Reports to analytics that the customer has chosen a payment method that needs an order. */
  orderedSelected({ payment, option, details }: ReportedChoice): void {
    const method = option.paymentMethodName;
    // With details, the event describes the product and the order. Without them, it carries the
    // flat properties of a bill and no product.
    if (details) {
      const reported = { payment, method, data: details.data };
      const order = this.orders.getAddOnPropOrderDetails(reported);
      this.tracking.callSegmentWithCommonProp(SELECTED, this.orders.getSegmentInfoObject(reported), order);
    } else {
      this.tracking.segmentTrack(SELECTED, this.billProperties(payment, method));
    }
    this.engagement.callAppboyEvent(`Braze ${SELECTED}`);
  }

  /** Reports to analytics that the customer has chosen a payment method that buys a package without an order. */
  directSelected({ payment, option }: ReportedChoice): void {
    // Other flows than the purchase of a package send neither of the two events.
    if (payment.paymentFlowName !== 'compras') return;
    const order = this.orders.getAddOnPropWithPackage(payment, option.paymentMethodName);
    this.tracking.callSegmentWithCommonProp(SELECTED, this.orders.getSegmentInfoObject({ payment, option }), order);
    this.engagement.callAppboyEvent(`Braze ${SELECTED}`);
  }

  /**
   * Reports that the customer was told about a balance that is too small, for packages alone.
   */
  lowBalance({ payment, option }: ReportedChoice): void {
    if (payment.paymentFlowName !== 'compras') return;
    const product = this.orders.getSegmentInfoObject({ payment, option });
    this.tracking.callSegmentWithCommonProp('Low Balance Notified', product);
  }

  /**
   * The parameter is spelled like the property in the event, and the event name is sent a second
   * time as `flag`.
   */
  topUpLinkOpened(webview_path: string): void {
    const flag = 'Saldo RECARGAR';
    this.tracking.segmentTrack(flag, { flag, webview_path });
  }

  /**
   * Also accepts payments that aren't bills: the amount is then undefined and the selection
   * "total". For a bill of 20 of which the customer pays 5, this reports 20 as "partial amount",
   * whereas `subjectOf` reports the 5. Fields from `ownJourney` come last and replace the general
   * ones.
   */
  private billProperties(payment: Payment, payment_method: PaymentMethodCode): Properties {
    const bill = payment.paymentFlowName === 'factura' ? payment : undefined;
    return {
      payment_method,
      amount: bill?.segmentInvoiceAmount,
      amount_selection: bill?.isPartialPayment ? 'partial amount' : 'total',
      currency: this.country.getCurrencyCode(),
      ...this.orders.destinationOf(payment),
      journey: purchasesJourney(this.purchase),
      ...ownJourney(payment),
    };
  }

  /**
   * Returns the amount, currency and account of a bill or package. Other flows get an empty
   * object, so spreading the result adds nothing to their events.
   */
  private subjectOf(payment: Payment): Properties {
    const { selectedAccountNumber: payment_account } = payment;
    if (payment.paymentFlowName === 'factura') {
      const currency = this.country.getCurrencyCode();
      return { amount: payment.enteredAmount, currency, payment_account, ...ownJourney(payment) };
    }
    if (payment.paymentFlowName !== 'compras') return {};
    // The price may be missing, hence the optional access. A package without a label is reported
    // with null, which keeps the property in the event.
    const { price } = payment.packageInfo;
    return {
      amount: this.orders.amountIn(price),
      currency: this.country.getCurrencyForAmount(price?.value, price?.formattedValue),
      payment_account,
      product_label: payment.productLabel ?? null,
    };
  }

  /**
   * A purchase on the third-purchases journey is reported as such whatever its frequency.
   * Otherwise "once" gives "purchases", and another frequency gives "recurrent purchases".
   */
  private journeyOf(frequency: Frequency): string {
    if (this.purchase.isJourneyThirdPurchases()) return 'third_purchases';
    return frequency === 'once' ? 'purchases' : 'recurrent purchases';
  }
}
