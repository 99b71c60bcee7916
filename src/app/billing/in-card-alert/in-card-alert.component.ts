import { Component, input } from '@angular/core';

/** Message in a coloured box inside a widget. */
@Component({
  selector: 'kelda-in-card-alert',
  template: `
    @if (showAlert()) {
      <div [class]="'at-alert ' + alertClass() + '-alert'">
        <img [class]="'at-icon ' + alertClass()" [src]="iconSrc()" [alt]="alertClass() + ' icon'" />
        <div class="kelda-message" [innerHTML]="alertMessage()"></div>
      </div>
    }
  `,
  styleUrl: './in-card-alert.component.scss',
})
export class InCardAlertComponent {
  readonly showAlert = input(false);
  /** Kind of message: "success", "warning", "error" or "info". Other kinds have no colour. */
  readonly alertClass = input('');
  readonly iconSrc = input('');
  /** Text of the message, which may contain HTML. */
  readonly alertMessage = input('');
}
