import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import type { EnrollmentQuestion } from '@core/records/orders';

/** Dialog that offers automatic payment. It closes with true or false, or without an answer when Escape is pressed. */
@Component({
  selector: 'kelda-auto-payment-question',
  imports: [IonButton],
  template: `
    <div class="pictures">
      <img src="assets/imgs/card-1_auto-pay_icon.png" alt="" />
      <img src="assets/imgs/card-2_auto-pay_icon.png" alt="" />
    </div>
    <h2>{{ question().title }}</h2>
    <p>{{ question().description }}</p>
    <div class="button-row">
      <!-- Always show the button to decline, even if the back end marks it as hidden. -->
      <ion-button id="rejectAutoPayment" fill="outline" expand="block" (click)="close(false)">
        {{ question().actions?.cancel?.label || 'AHORA NO' }}
      </ion-button>
      <ion-button id="enableAutoPayment" expand="block" (click)="close(true)">
        {{ question().actions?.enableEnrollment?.label || 'ACTIVAR' }}
      </ion-button>
    </div>
  `,
  styles: `
    :host {
      padding: var(--space-5) var(--space-4);
      text-align: center;
    }

    img {
      height: 48px;
      margin-inline: var(--space-1);
    }
  `,
  // Handle Escape here, because Ionic can only enable it together with taps beside the dialog, which must not close it.
  host: { '(document:keydown.escape)': 'close()' },
})
export class AutoPaymentQuestionComponent {
  private readonly modals = inject(ModalController);

  readonly question = input.required<EnrollmentQuestion>();

  protected close(answer?: boolean): void {
    // Ignore the error that occurs if the dialog is already being closed.
    this.modals.dismiss(answer).catch(() => undefined);
  }
}
