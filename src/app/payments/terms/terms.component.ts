import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * Sentence above the button of a step, with a link to the terms that the customer accepts. The beginning of the
 * sentence is passed as content of the element.
 */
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

    // The padding only enlarges the touch area of the link, which stays on the line of its sentence.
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
