import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { PaymentFlowName } from '../names/payments';
import { AlertsService } from '../ui/alerts.service';
import { whenSeen } from '../ui/when-seen';
import { type Outcome, paymentFlows } from '../payment/payment-facts';

/** Milliseconds in which two sentences can be read. */
const READING_TIME = 8000;

interface PaidFor {
  readonly paymentFlowName: PaymentFlowName;
}

/** For a payment whose end has no summary: its page was left, or the session ended, before it was there. */
@Injectable({ providedIn: 'root' })
export class LeftPaymentService {
  private readonly alerts = inject(AlertsService);
  private readonly translate = inject(TranslateService);

  /** Says briefly what is known, so that nobody pays again. */
  tell(payment: PaidFor, outcome: Outcome): void {
    this.tellAll([this.textOf(payment, outcome)]);
  }

  tellAll(texts: readonly string[]): void {
    if (texts.length) whenSeen(() => void this.alerts.showToast(texts.join('\n'), texts.length * READING_TIME));
  }

  /** `isDecidedElsewhere`: the back end has just said that it is under way. Else nobody knows. */
  textOf({ paymentFlowName }: PaidFor, outcome: Outcome, isDecidedElsewhere = false): string {
    const { success, failed, warning } = paymentFlows[paymentFlowName].texts;
    const [underWay, unknown] = warning;
    return this.translate.instant(
      { success, failed: failed[0], warning: isDecidedElsewhere ? underWay : unknown }[outcome],
    );
  }
}
