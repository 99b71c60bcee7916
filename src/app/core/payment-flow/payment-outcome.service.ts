import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { PaymentFlowName, PaymentMethodCode } from '../names/payments';
import type { FollowedPayment, PaidSubject, Payment } from '../payment/payment';
import { type Outcome, factsOfMethod, outcomeTexts } from '../payment/payment-facts';
import { notePendingChange } from '../payment/pending/pending-records';
import { pendingPaymentsLike } from '../payment/pending/pending-rules';
import { pendingPayments } from '../storage/stored-keys';
import { AlertsService } from '../ui/alerts.service';
import { whenPageVisible } from '../ui/when-page-visible';

/** Milliseconds for which a toast stays open for each message in it: enough time to read two sentences. */
const READING_TIME = 8000;

const CHARGED_AGAIN = 'Si pagas otra vez, se cobrará de nuevo.';

interface Paid {
  readonly paymentFlowName: PaymentFlowName;
  readonly method?: PaymentMethodCode;
  readonly subject?: PaidSubject;
  /** Time of the payment in milliseconds since 1970. Only set if the payment was made some time ago. */
  readonly at?: number;
}

/**
 * Shows the outcome of a payment in a toast if the customer can't see the summary, because they have left the page or
 * the session has ended.
 */
@Injectable({ providedIn: 'root' })
export class PaymentOutcomeService {
  private readonly alerts = inject(AlertsService);
  private readonly translate = inject(TranslateService);

  constructor() {
    window.addEventListener('storage', ({ key }) => {
      if (key === pendingPayments.key) notePendingChange();
    });
  }

  showOutcome(paid: Paid, outcome: Outcome): void {
    this.showTexts([this.textOf(paid, outcome)]);
  }

  showTexts(texts: readonly string[]): void {
    if (texts.length) whenPageVisible(() => void this.alerts.showToast(texts.join('\n'), texts.length * READING_TIME));
  }

  /**
   * Returns a message about the outcome of a payment. `isConfirmed` is true if the back end has just said that the
   * payment is being processed. Otherwise the state of the payment is unknown.
   */
  textOf({ paymentFlowName, method, subject = {}, at }: Paid, outcome: Outcome, isConfirmed = false): string {
    const { success, failed, warning } = outcomeTexts(paymentFlowName, method);
    const { ifPaidOutside = warning[isConfirmed ? 0 : 1] } = factsOfMethod(method);
    const text = { success, failed: failed[0], warning: ifPaidOutside }[outcome];
    const what = [at && dateText(at), subject.product, subject.cost?.text].filter(Boolean).join(', ');
    return [what, this.translate.instant(text)].filter(Boolean).join(': ');
  }

  /**
   * Returns a warning for each pending payment for the same package, top-up or bill, so that the customer doesn't pay
   * twice by mistake. Templates that call this method are updated when a pending payment changes.
   */
  warningsFor(payment: Partial<Payment | FollowedPayment>): readonly string[] {
    const texts = pendingPaymentsLike(payment).map(({ flow: paymentFlowName = 'factura', method, subject, state }) =>
      state === 'success'
        ? `${this.textOf({ paymentFlowName, method, subject }, state)} ${CHARGED_AGAIN}`
        : this.textOf({ paymentFlowName, method, subject }, 'warning'),
    );
    return [...new Set(texts)];
  }
}

const dateText = (time: number): string =>
  new Date(time).toLocaleString('es', { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' });
