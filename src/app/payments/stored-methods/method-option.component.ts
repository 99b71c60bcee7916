import { Component, booleanAttribute, input, output } from '@angular/core';

/** A radio button for a stored card or account, or for a new one. */
@Component({
  selector: 'kelda-method-option',
  template: `
    <label class="choice">
      <input type="radio" [name]="group()" [id]="choiceId()" [checked]="isChosen()" (change)="choose.emit()" />
      <img [src]="picture()" alt="" />
      <ng-content />
    </label>
  `,
  styles: `
    :host {
      display: block;
      border-top: 1px solid var(--color-line);
    }

    :host(:first-of-type) {
      border-top: 0;
    }

    .choice {
      min-height: 60px;
      padding-block: var(--space-2);
    }

    img {
      flex: none;
      width: 36px;
      height: 24px;
      object-fit: contain;
    }
  `,
})
export class MethodOptionComponent {
  /** Name that all radio buttons of a choice share. */
  readonly group = input.required<string>();
  readonly choiceId = input.required<string>();
  readonly picture = input.required<string | undefined>();
  readonly isChosen = input.required({ transform: booleanAttribute });
  readonly choose = output<void>();
}
