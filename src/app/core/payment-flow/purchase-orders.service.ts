import { Injectable, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import { TrackingService } from '../analytics/tracking.service';
import { AsyncOrdersApiService } from '../api/async-orders-api.service';
import type { OrderEndpoint } from '../api/order-addresses';
import { PaymentsApiService } from '../api/payments-api.service';
import { RecurringPaymentsApiService } from '../api/recurring-payments-api.service';
import { UnusableAnswer } from '../api/verdict';
import { moneyOf } from '../format/money';
import type { PaymentMethodCode } from '../names/payments';
import type { OrderDetails, PurchaseOrderRequest } from '../records/orders';
import { DeviceIdentityService } from '../state/device-identity.service';
import { SETTINGS } from '../settings';
import { paymentTypeForDeeplink, secureLogin } from '../storage/stored-keys';
import { LoadingService } from '../ui/loading.service';
import { ReadingService } from '../ui/reading.service';
import { type CardOrder, accountStepHandOver, cardStepHandOver } from './hand-overs';
import { type PaymentWithOrder, combineWithOrder } from './newest-payment';
import { type OpenOrder, openOrderOf } from './open-order';
import type { OfferedMethod, OrderedPayment, PackageRenewal, Payment } from '../payment/payment';
import { factsOfMethod, offeredMethod } from '../payment/payment-facts';
import { PaymentStepsService } from './payment-steps.service';

/** Creates orders that a later step pays. An order costs nothing, so one that is never paid needs no clean-up. */
@Injectable({ providedIn: 'root' })
export class PurchaseOrdersService {
  private readonly api = inject(PaymentsApiService);
  private readonly recurring = inject(RecurringPaymentsApiService);
  private readonly asyncOrders = inject(AsyncOrdersApiService);
  private readonly accounts = inject(AccountsService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly device = inject(DeviceIdentityService);
  private readonly loading = inject(LoadingService);
  private readonly money = moneyOf[this.country];
  private readonly reading = inject(ReadingService);
  private readonly steps = inject(PaymentStepsService);
  private readonly tracking = inject(TrackingService);

  /**
   * Creates an order for a payment. Returns undefined if the session has ended meanwhile. `details` is the back end's
   * answer with the price and payment methods of a package or top-up. Other payments have none.
   */
  async handlePurchaseOrder<P extends OrderedPayment>(
    payment: P,
    method: PaymentMethodCode,
    details?: OrderDetails,
  ): Promise<PaymentWithOrder<P, OpenOrder> | undefined> {
    const body = {
      ...this.subjectOf(payment, details),
      [this.getPaymentMethodName(method)]: method,
      deviceId: this.device.getDeviceId(),
    };
    const answer = await this.api.createOrder(payment, body, this.endpointOf(payment, method));
    return answer && this.requirePayable(payment, openOrderOf(answer, this.country, details));
  }

  /**
   * Creates the order for the step on which the customer chooses a card. To enrol in automatic payment, it only loads
   * the cards and the form for a new one.
   */
  async createCardOrder(
    payment: CardOrder['payment'],
    method: PaymentMethodCode,
    details?: OrderDetails,
  ): Promise<CardOrder | undefined> {
    if (payment.paymentFlowName === 'autoPacks') return this.renewal(payment);
    if (payment.paymentFlowName !== 'autopayment') return this.handlePurchaseOrder(payment, method, details);
    const form = await this.recurring.getEnrollmentForm(payment);
    return form && combineWithOrder(payment, openOrderOf(form, this.country), this.money);
  }

  /** Returns the order with the current list of cards, which includes newly registered ones. */
  async reloadCards(payment: Payment, order: OpenOrder): Promise<OpenOrder> {
    const answer =
      payment.paymentFlowName === 'autopayment'
        ? await this.recurring.getEnrollmentForm(payment)
        : await this.api.readOrder(payment, order.id);
    if (!answer?.config) return order;
    const { id, cards, newBancardForm } = openOrderOf(answer, this.country);
    return { ...order, id: id || order.id, cards, newBancardForm };
  }

  /** Creates an order for renewing a package, and opens the step for choosing a card. */
  continueRenewAutoPack(
    method: PaymentMethodCode,
    methodLabel: string,
    offerId: string | number,
    packageInfo?: PackageRenewal['packageInfo'],
  ): Promise<void> {
    return this.reading.during(async () => {
      this.tracking.segmentTrack('Recurring Purchase Subscription Renew Clicked', {
        automatic_payment_enabled: true,
        journey: this.tracking.purchasesJourney(true),
      });
      const selectedAccountNumber = this.accounts.selectedAccountNumber();
      const ordered = await this.renewal({
        paymentFlowName: 'autoPacks',
        selectedAccountNumber,
        offerId,
        packageInfo,
      });
      if (ordered) await this.steps.open('autoPacks', cardStepHandOver.of({ ...ordered, method, methodLabel }));
    });
  }

  /** Requests the form for an account at a bank or wallet that will pay later bills, and opens its step. */
  continueNewPaymentSubscription(
    { paymentMethodName: method, label }: OfferedMethod,
    wompiSubscriptionCount?: number,
  ): Promise<void> {
    return this.loading.during('payment-handle-3', async () => {
      paymentTypeForDeeplink.set(method);
      const nequiForm = await this.asyncOrders.subscribe(method, this.device.getDeviceId());
      if (!nequiForm) return;
      await this.steps.open(
        'factura',
        accountStepHandOver.of({ method, methodLabel: label ?? '', nequiForm, wompiSubscriptionCount }),
      );
    });
  }

  private async renewal(payment: PackageRenewal): Promise<PaymentWithOrder<PackageRenewal, OpenOrder> | undefined> {
    const { selectedAccountNumber, offerId } = payment;
    const body = { offerId, deviceId: this.device.getDeviceId() };
    const answer = await this.api.renewAutoPack(selectedAccountNumber, body);
    return answer && this.requirePayable(payment, openOrderOf(answer, this.country));
  }

  /**
   * Combines the order with the app's own record of the payment. An order without an id can't be paid, but it may have
   * a message that says what the customer has to do first. Throws if both are missing.
   */
  private requirePayable<P extends OrderedPayment>(payment: P, order: OpenOrder): PaymentWithOrder<P, OpenOrder> {
    if (!order.id && !order.config.message) throw new UnusableAnswer('No order');
    return combineWithOrder(payment, order, this.money);
  }

  private subjectOf(payment: OrderedPayment, details?: OrderDetails): Partial<PurchaseOrderRequest> {
    switch (payment.paymentFlowName) {
      case 'factura':
        return {
          amount: payment.enteredAmount,
          accountNumber: payment.selectedAccountNumber,
          isPartialPayment: payment.isPartialPayment,
          invoices: payment.invoices,
        };
      case 'recargas':
        return { amount: payment.enteredAmount, accountNumber: payment.selectedAccountNumber };
      case 'compras':
        return { offerId: this.cardOfferId(details) ?? payment.packageInfo.offerId?.value ?? undefined };
      case 'autoPacks':
        return { offerId: payment.offerId };
    }
  }

  /** Returns the offer id to use if a package is paid by card in Colombia. Undefined in other countries. */
  private cardOfferId(details?: OrderDetails): string | number | null | undefined {
    const methods = details?.config?.actions?.paymentMethods;
    return this.country === 'CO' ? offeredMethod(methods, 'creditCard')?.offerId : undefined;
  }

  private getPaymentMethodName(method: PaymentMethodCode): 'paymentMethodName' | 'paymentMethod' {
    const isWallet = factsOfMethod(method).group === 'wallet';
    return isWallet || this.country === 'PY' ? 'paymentMethodName' : 'paymentMethod';
  }

  private endpointOf({ paymentFlowName }: OrderedPayment, method: PaymentMethodCode): OrderEndpoint {
    const { group, usesProcessor } = factsOfMethod(method);
    if (usesProcessor && secureLogin.get() === 'false') return 'bancard/purchaseordersasync';
    if (group !== 'qr') return 'purchaseorders';
    return paymentFlowName === 'factura' ? 'purchaseordersasync' : 'qr/purchaseorders';
  }
}
