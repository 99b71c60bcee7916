import { Component, input, output } from '@angular/core';

/** Message about the offers of a section. The customer can close it. */
@Component({
  selector: 'kelda-notification-plans',
  template: `
    <div>
      <strong>{{ headerTxt() }}</strong>
      <p>{{ bodyTxt() }}</p>
    </div>
    <button type="button" class="icon-button" aria-label="Cerrar aviso" (click)="closeEvent.emit()">
      <img src="assets/imgs/alert/web-close.svg" alt="" />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: flex-start;
      justify-content: space-between;
      gap: var(--space-2);
      margin-bottom: var(--space-4);
      padding: var(--space-1) var(--space-1) var(--space-3) var(--space-4);
      border-radius: var(--radius);
      background: var(--color-info-tint);
    }

    div {
      padding-top: var(--space-2);
    }

    p {
      margin: var(--space-1) 0 0;
    }
  `,
})
export class NotificationPlansComponent {
  readonly headerTxt = input<string | null>();
  readonly bodyTxt = input<string | null>();
  readonly closeEvent = output<void>();
}
