import { Injectable, inject } from '@angular/core';
import type { LoanVerification } from '@core/payment-flow/hand-overs';
import { moneyOf, sumIn } from '@core/format/money';
import { receiverOf } from '@core/payment/payment';
import { SETTINGS } from '@core/settings';
import { DetailRowsService } from '../order/detail-rows.service';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import type { Actions } from '../order/shown-actions';
import { type PaymentCheck, type VerificationContent, commonContent } from './payment-check';

/** On credit. What is listed is the loan, whatever it is for. */
@Injectable()
export class LoanCheck implements PaymentCheck<LoanVerification> {
  private readonly money = moneyOf[inject(SETTINGS).countryCode];
  private readonly purchases = inject(DirectPurchaseService);
  private readonly rows = inject(DetailRowsService);

  contentOf({ payment, loan, confirmation, isListed, warning }: LoanVerification): VerificationContent {
    const { message } = confirmation;
    const cost = sumIn(loan.price, this.money);
    const price = isListed ? undefined : cost?.text;
    // What is lent may be another package than the one that was wanted, and costs more.
    const packageInfo = payment.paymentFlowName === 'compras' ? { packageInfo: loan } : undefined;
    const paid = { ...payment, ...packageInfo, cost, formerCost: undefined };
    // What the package costs on credit stands in the texts themselves.
    const row = (keyName: string, currentDataAltKey: string) =>
      isListed ? keyName : { keyName, currentDataObj: loan, currentDataAltKey };
    const actions = confirmation.actions ?? {};
    return {
      ...commonContent(confirmation),
      message: message?.show ? [message.label, price].filter(Boolean).join(' ') : undefined,
      paid,
      details: this.rows.paidRowsOf(paid, confirmation, [
        row('purchaseDetail', 'offerName'),
        { keyName: 'targetAccountNumber', thirdPartyAccountNumber: receiverOf(payment) },
        row('feeAmount', 'fee'),
        { keyName: 'loanAmount', currentDataObj: loan, currentDataAltKey: 'price' },
      ]),
      method: this.rows.rowsOf(confirmation, ['paymentMethod']),
      // Some back ends have one more record around the buttons.
      actions: (actions['action'] as Actions | null | undefined) ?? actions,
      notice: warning ? { text: warning, change: 'CAMBIAR MÉTODO' } : undefined,
    };
  }

  pay(given: LoanVerification) {
    return this.purchases.borrow(given);
  }
}
