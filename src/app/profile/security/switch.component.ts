import { Component, input, output } from '@angular/core';

/**
 * Switch with a label, which is passed as content of the element. It shows the state that the page sets by `isOn`, even
 * if the user has just pressed it.
 */
@Component({
  selector: 'kelda-switch',
  template: `
    <label>
      <span><ng-content /></span>
      <input
        #input
        type="checkbox"
        role="switch"
        [id]="inputId()"
        [checked]="isOn()"
        (click)="press($event)"
        (change)="toggle(input)"
      />
    </label>
  `,
  styles: `
    label {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-4);
      min-height: var(--touch);
    }

    input {
      flex: none;
      width: 48px;
      height: 28px;
      margin: 0;
      border-radius: var(--radius-pill);
      background: var(--color-field-line);
      appearance: none;
      transition: background 0.2s;

      &::before {
        display: block;
        width: 22px;
        height: 22px;
        margin: 3px;
        border-radius: 50%;
        background: var(--color-surface);
        content: '';
        transition: translate 0.2s;
      }

      &:checked {
        background: var(--color-success);
      }

      &:checked::before {
        translate: 20px;
      }
    }
  `,
})
export class SwitchComponent {
  readonly inputId = input.required<string>();
  readonly isOn = input.required<boolean>();
  /** True while a change is in progress. Further presses are ignored. */
  readonly isBusy = input(false);
  readonly toggled = output<boolean>();

  protected press(click: Event): void {
    if (this.isBusy()) click.preventDefault();
  }

  protected toggle(input: HTMLInputElement): void {
    this.toggled.emit(input.checked);
    // Reset the switch if the page has not accepted the change.
    setTimeout(() => (input.checked = this.isOn()));
  }
}
