import { Injectable, inject } from '@angular/core';
import { Unpaid } from '@core/api/paying-request';
import type { CardVerification, Verification } from '@core/purchases/hand-overs';
import type { BillingDataForm } from '@core/records/cards';
import type { CardPaymentRequest } from '@core/records/orders';
import { CardPaymentService } from '../order/card-payment.service';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import type { PaymentEnd } from '../order/summary.service';

/** The card can't be encrypted, so that it can't pay: another try would meet the same. */
export class NoCardKey extends Unpaid {
  constructor() {
    super('no key');
  }
}

/** Pays what was checked, in the way of its method. The page provides it. */
@Injectable()
export class VerificationPaymentService {
  private readonly cards = inject(CardPaymentService);
  private readonly direct = inject(DirectPurchaseService);

  /** The work of `CheckoutService.pay`. */
  pay(given: Verification, billingData?: BillingDataForm): Promise<PaymentEnd | undefined> {
    if (given.by === 'card') return this.payByCard(given, billingData);
    return given.by === 'line' ? this.direct.buy(given) : this.direct.claim(given);
  }

  private async payByCard(given: CardVerification, billingData?: BillingDataForm): Promise<PaymentEnd | undefined> {
    const { payment, card } = given;
    let sealed: CardPaymentRequest;
    try {
      sealed = await this.cards.sealed(card);
    } catch (failure) {
      throw failure instanceof Unpaid ? failure : new NoCardKey();
    }
    if (payment.paymentFlowName === 'autopayment') return this.cards.enroll(payment, sealed);
    return this.cards.pay({ ...given, payment }, sealed, billingData);
  }
}
