import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { receiverOf } from '@core/payment/payment';
import type { ScratchCardVerification } from '@core/payment-flow/hand-overs';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import { type PaymentCheck, type VerificationContent, commonContent } from './payment-check';

/** Content and pay button of the last step, the check, for top-ups with the code of a printed top-up card. */
@Injectable()
export class ScratchCardCheck implements PaymentCheck<ScratchCardVerification> {
  private readonly country = inject(CountryService);
  private readonly purchases = inject(DirectPurchaseService);

  // Some labels of the rows below are plain text, because the texts of Costa Rica have no translation keys for them.
  contentOf({ payment, barCodeInput }: ScratchCardVerification): VerificationContent {
    return {
      ...commonContent(),
      details: [
        { label: 'Tipo de producto:', value: 'Recargas' },
        { label: 'Número de línea:', value: this.country.getClippedAccountNum(receiverOf(payment)) },
      ],
      method: [
        { label: 'BILLPAY.PAY_METHOD', value: 'Tarjeta de recarga', isLabelTransRequired: true },
        { label: 'Código secreto:', value: barCodeInput },
      ],
      actions: { confirm: { show: true, label: 'GENERIC.CONFIRM' } },
    };
  }

  pay(verification: ScratchCardVerification) {
    return this.purchases.redeemScratchCard(verification);
  }
}
