import { Component, input, output } from '@angular/core';

/** A card or account that the customer keeps, with the way to delete it. More about it goes between its tags. */
@Component({
  selector: 'kelda-kept-method',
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
      /* With large letters the text gets a line of its own before a word is broken. */
      flex-basis: min-content;
      flex-direction: column;
      min-width: 0;
      overflow-wrap: break-word;
    }
  `,
})
export class KeptMethodComponent {
  readonly icon = input<string>();
  /** Whose it is: the picture only shows what it is. */
  readonly brand = input<string | null>();
  readonly name = input.required<string>();
  readonly nameId = input.required<string>();
  readonly removeId = input.required<string>();
  readonly remove = output<void>();
}
