import { Injectable, inject } from '@angular/core';
import type { ScratchCardVerification } from '@core/payment-flow/hand-overs';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import { type PaymentCheck, type VerificationContent, commonContent } from './payment-check';

/** A top-up with the code of a printed card. */
@Injectable()
export class ScratchCardCheck implements PaymentCheck<ScratchCardVerification> {
  private readonly purchases = inject(DirectPurchaseService);

  contentOf({ barCodeInput }: ScratchCardVerification): VerificationContent {
    return {
      ...commonContent(),
      details: [],
      method: [
        { label: 'BILLPAY.PAY_METHOD', value: 'Tarjeta de recarga', isLabelTransRequired: true },
        // The table of Costa Rica has no key for this text.
        { label: 'Código secreto:', value: barCodeInput },
      ],
      actions: { confirm: { show: true, label: 'GENERIC.CONFIRM' } },
    };
  }

  pay(given: ScratchCardVerification) {
    return this.purchases.claim(given);
  }
}
