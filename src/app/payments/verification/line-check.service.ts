/*
 * Builds the content of the check for a purchase without an order and starts the purchase. `pay`
 * buys directly. For a method that is paid with a one-time code, `codeFor` has the code sent and
 * returns what is needed to send it again and to pay with it.
 */
import { Injectable, inject } from '@angular/core';
import type { DirectVerification } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import { DetailRowsService } from '../order/detail-rows.service';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import { OneTimeCodeService } from './one-time-code.service';
import { type PaymentCheck, type PaymentCode, type VerificationContent, commonContent } from './payment-check';

/**
 * Content and pay button of the last step, the check, for purchases without an order: those that are paid from the
 * balance or charged to the bill.
 */
@Injectable()
export class LineCheck implements PaymentCheck<DirectVerification> {
  private readonly codes = inject(OneTimeCodeService);
  private readonly purchases = inject(DirectPurchaseService);
  private readonly rows = inject(DetailRowsService);

  contentOf(verification: DirectVerification): VerificationContent {
    const { payment, option, details } = verification;
    const { message, actions } = option.confirmation ?? {};
    // Payments without `packageInfo` have no titles of their own, and `commonContent` then gets an
    // empty record.
    const titles = 'packageInfo' in payment ? payment.packageInfo.confirmation : undefined;
    return {
      ...commonContent(titles ?? {}),
      message: message?.show ? message.label : undefined,
      details: this.rows.purchaseRowsOf(payment, details.data, ['detail', 'period', 'validity'], ['amount']),
      method: methodRows(verification),
      actions: actions ?? {},
    };
  }

  pay(verification: DirectVerification) {
    return this.purchases.buy(verification);
  }

  codeFor(verification: DirectVerification): Promise<PaymentCode | undefined> | undefined {
    // Gives undefined at once, not a promise, if the method needs no code, so a caller can tell
    // the cases apart without waiting.
    return factsOfMethod(verification.method).pays === 'withCode' ? this.sendCode(verification) : undefined;
  }

  private async sendCode(verification: DirectVerification): Promise<PaymentCode | undefined> {
    // Without a template the promise resolves to undefined, and there is no way to pay by code.
    const template = await this.codes.sendCode(verification);
    return (
      template && {
        template,
        resend: () => this.codes.sendCode(verification, true),
        // Sending again and paying both use the verification that the first code was sent for.
        pay: ({ code }) => this.purchases.buyWithCode(verification, code),
      }
    );
  }
}

function methodRows({ method, option }: DirectVerification): LabelValueRow[] {
  const { label, description } = option;
  const isBalance = method === 'coreBalance';
  // A label from the back end is shown as it is. The fallback is a translation key, so
  // `isValueTransRequired` is set when the label is missing: 'coreBalance' without a label gives
  // 'SALDO_PURCHASE.TITLE', to be translated.
  const name = label || (isBalance ? 'SALDO_PURCHASE.TITLE' : undefined);
  return [
    { label: 'BILLPAY.PAY_METHOD', value: name, isLabelTransRequired: true, isValueTransRequired: !label },
    {
      label: 'VERIFYDETAILS.SALDOACTUAL',
      value: isBalance ? description?.formattedValue : undefined,
      isLabelTransRequired: true,
    },
  ];
}
