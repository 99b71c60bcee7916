import { Component, input } from '@angular/core';

/** A notice that belongs to one card and stands inside it. */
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
  /** "success", "warning", "error" or "info"; another kind has no colour. */
  readonly alertClass = input('');
  readonly iconSrc = input('');
  /** May hold markup. */
  readonly alertMessage = input('');
}
