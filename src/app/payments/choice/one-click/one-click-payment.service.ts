/*
 * Turns the one-tap offer of the chosen payment into a payment that is ready to run. `pay` first
 * checks that everything is present, then records the flow and method in shared state and storage,
 * and finally returns a description of the payment together with a `work` function. No request to
 * pay is made until the caller runs `work`, which goes to the card check for a card and to the
 * account service for any other method. The offer, the payment and the order details all come from
 * the choice service, so they belong to the same purchase.
 */
import { Injectable, computed, inject, linkedSignal } from '@angular/core';
import { originalRecord } from '@core/api/field-types';
import { listOf } from '@core/format/values';
import { type OneClickMethod, oneClickMethodOf } from '@core/payment/one-click-offer';
import type { OpenOrder } from '@core/payment-flow/open-order';
import type { OrderedPayment } from '@core/payment/payment';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { OneClickPaymentOffer } from '@core/records/orders';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { isAsyncPaymentFlow, paymentTypeForDeeplink } from '@core/storage/stored-keys';
import { AccountPaymentService } from '../../order/account-payment.service';
import type { PayingWork } from '../../order/checkout.service';
import type { PaidOrder } from '../../order/summary.service';
import { CardCheck } from '../../verification/card-check.service';
import { ChoiceReportsService } from '../choice-reports.service';
import { PaymentChoiceService } from '../payment-choice.service';

/** Pays with a stored method at one tap. The back end has already created the order. The page provides this service. */
@Injectable()
export class OneClickPaymentService {
  private readonly accounts = inject(AccountPaymentService);
  private readonly cards = inject(CardCheck);
  private readonly choice = inject(PaymentChoiceService);
  private readonly device = inject(DeviceIdentityService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly reports = inject(ChoiceReportsService);

  /**
   * Undefined while the customer has chosen automatic renewal, so `method` is then undefined too
   * and `pay` refuses.
   */
  readonly offer = this.choice.oneClickOffer;
  readonly method = computed(() => oneClickMethodOf(this.offer()));
  /** Customer's details for the electronic invoice. They can be changed before the payment. */
  readonly billingData = linkedSignal(() => listOf(this.offer()?.forms)[0]?.billingDataForm ?? undefined);

  /**
   * Prepares the payment with the customer's stored card or account. `work` then makes the payment. Returns undefined
   * if nothing is stored. `cvv` is the card's security code, if it is required.
   */
  pay(cvv?: string): { paid: PaidOrder; work: PayingWork } | undefined {
    const payment = this.choice.payment();
    const offer = this.offer();
    const method = this.method();
    // This check comes before the writes below, so a refused call leaves the purchase state, the
    // stored keys and the reports unchanged.
    if (!payment || payment.paymentFlowName === 'autopayment' || !offer || !method) return undefined;
    this.purchase.setPaymentFlow(payment.paymentFlowName);
    this.purchase.markPaidAtOneTap();
    isAsyncPaymentFlow.remove();
    // Store the method, so that the app knows which payment to follow when the customer returns from the bank's page.
    if (method === 'creditCard') paymentTypeForDeeplink.remove();
    else paymentTypeForDeeplink.set(method);
    this.reports.oneClickStarted(payment, method);
    const data = this.choice.details()?.data;
    // Returning here also narrows the type: below this line `method` can't be 'creditCard', as
    // `confirm` requires.
    if (method === 'creditCard') return this.byCard(payment, offer, cvv);
    return { paid: { payment, method, data }, work: () => this.confirm(payment, offer, method) };
  }

  /**
   * Builds the card's data from the offer, not from a form; only the security code comes from the
   * user.
   */
  private byCard(payment: OrderedPayment, offer: OneClickPaymentOffer, cvv?: string) {
    const { tokenizedCardId, maskedCreditCardNumber, expirationMonth, expirationYear } =
      offer.paymentMethod?.creditCard ?? {};
    // Missing values become empty strings. The fallback stands inside `String(...)`, because
    // `String(undefined)` would give the text "undefined"; a month of 5 becomes "5".
    const card = {
      idcard: originalRecord(tokenizedCardId)?.value ?? '',
      numberCard: maskedCreditCardNumber?.formattedValue ?? '',
      expirationMonth: String(expirationMonth?.value ?? ''),
      expirationYear: String(expirationYear?.value ?? ''),
      cvv,
    };
    // A shallow copy, which is an empty object if the details haven't loaded. The order and the
    // description of the payment share it.
    const data: OpenOrder['data'] = { ...this.choice.details()?.data };
    // The order already exists, so its id is taken from the offer. The lists of cards stay empty
    // because the stored card is passed separately.
    const order: OpenOrder = { id: offer.params?.purchaseorderId ?? '', cards: [], allowedCards: [], data, config: {} };
    const verification = { by: 'card', payment, method: 'creditCard', order, card } as const;
    const paid = { payment, method: verification.method, data, card, isCreditCardSelected: true };
    // The invoice form is read when `work` runs, not when `pay` is called, so a change made in
    // between is still sent.
    return { paid, work: () => this.cards.pay(verification, this.billingData()) };
  }

  private confirm(payment: OrderedPayment, offer: OneClickPaymentOffer, method: Exclude<OneClickMethod, 'creditCard'>) {
    // If the offer has no record for this method, each of these is undefined and the request goes
    // out without them. `isNative` counts only if it is exactly true.
    const { maskedAccountId, offerId, tokenId, isNative } = offer.paymentMethod?.[method] ?? {};
    const token = originalRecord(tokenId)?.value ?? undefined;
    // The device id is read and `bancolombiaBody` added only for methods with an account form;
    // otherwise the spread of `false` adds no key. The token and offer id then appear twice, at
    // the top level and in that body, with the same values.
    return this.accounts.confirm({
      payment,
      method,
      orderId: offer.params?.purchaseorderId ?? '',
      use: 'stored',
      isNative: isNative === true,
      numberSubscription: originalRecord(maskedAccountId)?.value ?? undefined,
      tokenId: token,
      offerId: offerId ?? undefined,
      ...(factsOfMethod(method).hasAccountForm && {
        bancolombiaBody: { deviceId: this.device.getDeviceId(), tokenId: token, offerId: offerId ?? undefined },
      }),
    });
  }
}
