import { Injectable, inject } from '@angular/core';
import { AUTOMATIC_PAYMENT_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import type { EnrollmentQuestion } from '@core/records/orders';
import { ModalsService } from '@core/ui/modals.service';

/** Asks whether later bills are to be paid automatically with the card that pays this one. */
@Injectable({ providedIn: 'root' })
export class AutoPaymentQuestionService {
  private readonly modals = inject(ModalsService);
  private readonly tracking = inject(TrackingService);

  /**
   * Opens the question and returns the answer, or undefined if the user gives none. The question closes when the user
   * leaves `page`.
   */
  async ask(question: EnrollmentQuestion, page?: AbortSignal): Promise<boolean | undefined> {
    const asked = {
      component: import('./auto-payment-question.component').then((m) => m.AutoPaymentQuestionComponent),
      componentProps: { question },
      cssClass: 'auto-height',
      backdropDismiss: false,
      htmlAttributes: { 'aria-label': question.title },
      shown: () => this.report('Card Displayed'),
    };
    const answer = await this.modals.ask<boolean>(asked, page);
    if (answer !== undefined) this.report(answer ? 'Activated' : 'Rejected');
    return answer;
  }

  private report(what: string): void {
    this.tracking.segmentTrack(`Automatic Payment ${what}`, AUTOMATIC_PAYMENT_JOURNEY);
  }
}

/** Whether the question can be shown: the back end has to offer the button that accepts. */
export function canAsk(question: EnrollmentQuestion | null | undefined): question is EnrollmentQuestion {
  return question?.show === true && question.actions?.enableEnrollment?.show === true;
}
