import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AlertsService } from '../ui/alerts.service';
import type { Payment } from '../payment/payment';
import { type Outcome, paymentFlows } from '../payment/payment-facts';
import { leftPayments } from './left-payments';
import { keepUntold } from '../payment/untold-payments';

/** Milliseconds in which two sentences can be read. */
const READING_TIME = 8000;

/** For a payment whose end has no summary: its page was left, or the session ended, before it was there. */
@Injectable({ providedIn: 'root' })
export class LeftPaymentService {
  private readonly alerts = inject(AlertsService);
  private readonly translate = inject(TranslateService);

  /** Says briefly what is known, so that nobody pays again. */
  tell({ paymentFlowName }: Pick<Payment, 'paymentFlowName'>, outcome: Outcome): void {
    const { success, failed, warning } = paymentFlows[paymentFlowName].texts;
    const text = { success, failed: failed[0], warning: warning[1] }[outcome];
    void this.alerts.showToast(this.translate.instant(text), READING_TIME);
  }

  /**
   * After a start or a sign-in: the app was closed, loaded anew or signed out before the end was known. `isLedTo`: the
   * customer is on the way back to that order, where they will read it.
   */
  async tellLeft(isLedTo: (id: string) => boolean): Promise<void> {
    const left = await leftPayments();
    const others = left.filter(({ id }) => !isLedTo(id));
    for (const { id } of others) keepUntold(id);
    // A request that was out with it is about the same payment.
    if (left.length && others.length === left.length) this.tell({ paymentFlowName: 'factura' }, 'warning');
  }
}
