import { Component, computed, effect, inject, input, linkedSignal } from '@angular/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { LoadingService } from '@core/ui/loading.service';
import type { PaymentOrReceiver } from '@shared/receiver/receiver.component';

/** Warns the customer if an earlier payment for the same bill, package or top-up is still pending. */
@Component({
  selector: 'kelda-pending-warnings',
  template: `
    @for (warning of warnings(); track warning) {
      <p role="alert">{{ warning }}</p>
    }
  `,
  styles: `
    :host {
      display: contents;
    }

    p {
      margin: 0;
      padding: var(--space-2) var(--space-3);
      border-radius: var(--radius-small);
      background: var(--color-warning-tint);
      color: var(--color-warning);
      font-weight: 600;
    }
  `,
})
export class PendingWarningsComponent {
  private readonly loading = inject(LoadingService);
  private readonly outcomes = inject(PaymentOutcomeService);
  private readonly tracking = inject(TrackingService);

  /** Payment that the customer is about to make. */
  readonly payment = input.required<PaymentOrReceiver>();

  private readonly pending = computed(() => this.outcomes.warningsFor(this.payment()));
  /**
   * Texts of the warnings. They don't change while the loading overlay is shown: the payment that is being sent counts
   * as pending, too, and would cause a warning about itself.
   */
  protected readonly warnings = linkedSignal<{ texts: readonly string[]; isCovered: boolean }, readonly string[]>({
    source: () => ({ texts: this.pending(), isCovered: this.loading.isLoading() }),
    computation: ({ texts, isCovered }, before) => (isCovered && before ? before.value : texts),
    equal: (some, others) => some.join() === others.join(),
  });

  constructor() {
    effect(() => {
      for (const message of this.warnings())
        this.tracking.segmentTrack('Message Displayed', { message, message_type: 'warning' });
    });
  }
}
