import { Injectable, inject } from '@angular/core';
import type { CardVerification, DirectVerification, Verification } from '@core/purchases/hand-overs';
import { factsOfMethod } from '@core/purchases/payment-facts';
import type { BillingDataForm } from '@core/records/cards';
import type { BalancePurchaseRequest, CardPaymentRequest } from '@core/records/orders';
import { LoadingService } from '@core/ui/loading.service';
import { CardPaymentService } from '../order/card-payment.service';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import type { UNPAID } from '../order/pay-once.service';
import type { PaymentEnd } from '../order/summary.service';
import { OneTimeCodeService } from './one-time-code.service';

/** The card can't be encrypted, so that it can't pay: another try would meet the same. */
export class NoCardKey extends Error {}

/** Pays what was checked, in the way of its method. The page provides it. */
@Injectable()
export class VerificationPaymentService {
  private readonly cards = inject(CardPaymentService);
  private readonly codes = inject(OneTimeCodeService);
  private readonly direct = inject(DirectPurchaseService);
  private readonly loading = inject(LoadingService);

  /** Throws when it is certain that nothing was paid. Nothing comes back when the page was left or the session ended. */
  pay(given: Verification, billingData?: BillingDataForm): Promise<PaymentEnd | typeof UNPAID | undefined> {
    if (given.by === 'line' && factsOfMethod(given.method).pays === 'withCode') return this.codes.buy(given);
    return this.loading.during('verify-detail-1', () => {
      if (given.by === 'card') return this.payByCard(given, billingData);
      return given.by === 'line' ? this.direct.buy(given) : this.direct.claim(given);
    });
  }

  /** From the balance, once the user has typed the code that was sent to them. */
  payWithToken(given: DirectVerification, otpValidation: BalancePurchaseRequest['otpValidation']) {
    return this.loading.during('verify-detail-1', () => this.direct.buy(given, otpValidation));
  }

  private async payByCard(given: CardVerification, billingData?: BillingDataForm): Promise<PaymentEnd | undefined> {
    const { payment, card } = given;
    let sealed: CardPaymentRequest;
    try {
      sealed = await this.cards.sealed(card);
    } catch {
      throw new NoCardKey();
    }
    if (payment.paymentFlowName === 'autopayment') return this.cards.enroll(payment, sealed);
    return this.cards.pay({ ...given, payment }, sealed, billingData);
  }
}
