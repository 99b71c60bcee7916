import { Injectable, inject } from '@angular/core';
import type { LoanVerification } from '@core/payment-flow/hand-overs';
import { type Sum, moneyOf, moneyText, sumIn } from '@core/format/money';
import { getFormattedValue } from '@core/format/values';
import { receiverOf } from '@core/payment/payment';
import { PaidSubjectService } from '@core/payment-flow/paid-subject.service';
import type { BackendValue } from '@core/records/backend';
import { SETTINGS } from '@core/settings';
import { DetailRowsService } from '../order/detail-rows.service';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import type { Actions } from '../order/shown-actions';
import { type PaymentCheck, type VerificationContent, commonContent } from './payment-check';

/**
 * Content and pay button of the last step, the check, for purchases on credit. The content describes the loan that pays
 * for the purchase.
 */
@Injectable()
export class LoanCheck implements PaymentCheck<LoanVerification> {
  private readonly money = moneyOf[inject(SETTINGS).countryCode];
  private readonly purchases = inject(DirectPurchaseService);
  private readonly rows = inject(DetailRowsService);
  private readonly subjects = inject(PaidSubjectService);

  contentOf(verification: LoanVerification): VerificationContent {
    const { payment, loan, confirmation, isListed, warning } = verification;
    const { message } = confirmation;
    const cost = sumIn(loan.price, this.money);
    const price = isListed ? undefined : cost?.text;
    // Describe the package that the customer borrows: it costs more than the chosen one, and may be a different one.
    const packageInfo = payment.paymentFlowName === 'compras' ? { packageInfo: loan } : undefined;
    const paid = { ...payment, ...packageInfo, cost, formerCost: undefined };
    const actions = confirmation.actions ?? {};
    return {
      ...commonContent(confirmation),
      message: message?.show ? [message.label, price].filter(Boolean).join(' ') : undefined,
      paid,
      details: this.rows.paidRowsOf(paid, { ...confirmation, feeAmount: this.feeOf(verification, cost) }, [
        // If the loan was offered among the payment methods, the back end's confirmation names the package. Otherwise
        // take the name from the loan.
        isListed
          ? 'purchaseDetail'
          : { keyName: 'purchaseDetail', currentDataObj: loan, currentDataAltKey: 'offerName' },
        { keyName: 'targetAccountNumber', thirdPartyAccountNumber: receiverOf(payment) },
        'feeAmount',
        { keyName: 'loanAmount', currentDataObj: loan, currentDataAltKey: 'price' },
      ]),
      method: this.rows.rowsOf(confirmation, ['paymentMethod']),
      // Some back ends send the buttons of the check inside another record, `action`.
      actions: (actions['action'] as Actions | null | undefined) ?? actions,
      notice: warning ? { text: warning, change: 'CAMBIAR MÉTODO' } : undefined,
    };
  }

  pay(verification: LoanVerification) {
    return this.purchases.borrow(verification);
  }

  /**
   * Returns the fee that the back end names, or else the difference to the price of the same purchase without credit.
   */
  private feeOf({ payment, loan, confirmation, isListed }: LoanVerification, cost?: Sum): BackendValue | undefined {
    const feeField = confirmation['feeAmount'] as BackendValue | null | undefined;
    if (feeField?.show === false) return undefined;
    const { product, cost: price } = this.subjects.of(payment);
    const isSame = isListed || getFormattedValue(loan, 'offerName') === product;
    const more = isSame && cost && cost.currency === price?.currency ? cost.value - price.value : 0;
    const fee =
      sumIn(isListed ? feeField : loan.fee, this.money, cost?.currency)?.text ??
      (more > 0 ? moneyText(Number(more.toFixed(2)), this.money, cost?.currency) : undefined);
    return fee === undefined ? undefined : { label: feeField?.label || 'Comisión:', formattedValue: fee, show: true };
  }
}
