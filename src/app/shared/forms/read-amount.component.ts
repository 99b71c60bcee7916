import { Component, computed, inject, input } from '@angular/core';
import { moneyOf, moneyText } from '@core/format/money';
import { SETTINGS } from '@core/settings';

/**
 * Shows the amount that the app has read from the money field above, so that the customer sees what will be charged.
 */
@Component({
  selector: 'kelda-read-amount',
  template: `<p aria-live="polite" [textContent]="text()"></p>`,
  styles: `
    p {
      margin: var(--space-1) 0 0;
      font-weight: 600;
    }

    p:empty {
      margin: 0;
    }
  `,
})
export class ReadAmountComponent {
  private readonly money = moneyOf[inject(SETTINGS).countryCode];

  /** Amount in the format of the app's requests, or an empty text if the field contains no readable amount. */
  readonly amount = input.required<string>();
  /** Overrides the country's currency. */
  readonly currency = input<string>();
  protected readonly text = computed(() =>
    this.amount() ? `Monto: ${moneyText(this.amount(), this.money, this.currency())}` : '',
  );
}
