import { Component, input, output } from '@angular/core';

/** Shows what is, not what was pressed: its page says so once it knows. What it is about stands within it. */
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
        (change)="turn(input)"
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
  /** A press is under way: another does nothing. */
  readonly isBusy = input(false);
  readonly turned = output<boolean>();

  protected press(click: Event): void {
    if (this.isBusy()) click.preventDefault();
  }

  protected turn(input: HTMLInputElement): void {
    this.turned.emit(input.checked);
    // What is refused at once is never drawn as on.
    setTimeout(() => (input.checked = this.isOn()));
  }
}
