import { Component, computed, inject, input } from '@angular/core';
import { moneyOf, moneyText } from '@core/format/money';
import { SETTINGS } from '@core/settings';

/** Stands under a field for money: what was read there, as it will be charged. */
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

  /** As requests carry it; empty while nothing can be read. */
  readonly amount = input.required<string>();
  /** Where it isn't the country's. */
  readonly currency = input<string>();
  protected readonly text = computed(() =>
    this.amount() ? `Monto: ${moneyText(this.amount(), this.money, this.currency())}` : '',
  );
}
