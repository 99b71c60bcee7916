import { Component, input, output } from '@angular/core';

/** A stored card or account with a button that deletes it. Further details are passed as content of the element. */
@Component({
  selector: 'kelda-stored-method',
  template: `
    <img class="brand" [src]="icon()" alt="" />
    <div class="about">
      <span>
        {{ brand() }}
        <strong [id]="nameId()">{{ name() }}</strong>
      </span>
      <ng-content />
    </div>
    <button
      type="button"
      class="icon-button"
      [id]="removeId()"
      [attr.aria-label]="'Eliminar ' + name()"
      (click)="remove.emit()"
    >
      <img src="assets/imgs/delete.svg" alt="" />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-3);
      min-height: 60px;
    }

    .brand {
      flex: none;
      width: 36px;
      height: 24px;
      object-fit: contain;
    }

    strong {
      white-space: nowrap;
    }

    .icon-button {
      margin-inline-start: auto;
    }

    .about {
      display: flex;
      flex: 1;
      /* With large fonts, move the text to a separate line instead of breaking it within a word. */
      flex-basis: min-content;
      flex-direction: column;
      min-width: 0;
      overflow-wrap: break-word;
    }
  `,
})
export class StoredMethodComponent {
  readonly icon = input<string>();
  /** Name of the card brand or bank. It is shown before the number of the card or paying account. */
  readonly brand = input<string | null>();
  readonly name = input.required<string>();
  readonly nameId = input.required<string>();
  readonly removeId = input.required<string>();
  readonly remove = output<void>();
}
