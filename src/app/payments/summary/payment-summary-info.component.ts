import { Component, input } from '@angular/core';
import type { DetailBlock } from './detail-blocks';

/** Number of characters up to which a value stands beside its label on a narrow screen. */
const SHORT = 100;

/** Block of the summary that lists details of a payment, such as its amount, with their labels. */
@Component({
  selector: 'kelda-payment-summary-info',
  template: `
    <dl class="facts">
      @for (row of data(); track $index) {
        <div [class.long]="row.text.length > short">
          <dt [id]="'key' + titleId() + $index">{{ row.label }}</dt>
          <dd [id]="'value' + titleId() + $index">{{ row.text }}</dd>
        </div>
      }
    </dl>
  `,
  styleUrl: './payment-summary-info.component.scss',
})
export class PaymentSummaryInfoComponent {
  readonly data = input.required<DetailBlock>();
  readonly titleId = input.required<string>();

  protected readonly short = SHORT;
}
