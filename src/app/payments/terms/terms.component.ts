import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Says above the button of a step what the customer agrees to with it. It is led up to by what stands in the element. */
@Component({
  selector: 'kelda-terms',
  imports: [TranslatePipe],
  template: `
    <ng-content />&ngsp;
    <button type="button" class="link-button" id="checkTermsConditions" (click)="opened.emit()">
      {{ label() || 'VERIFYDETAILS.TERMS.PART3' | translate }}
    </button>
    {{ suffix() }}
  `,
  styles: `
    :host {
      color: var(--color-muted);
      font-size: var(--text-small);
    }

    // Part of the sentence; the padding widens only what can be hit.
    .link-button {
      display: inline;
      min-height: 0;
      margin-block: -14px;
      padding: 14px 0;
      font-size: inherit;
      text-decoration: underline;
    }
  `,
})
export class TermsComponent {
  readonly label = input<string | null>();
  readonly suffix = input<string | null>();
  readonly opened = output();
}
