/*
 * Shows markup in a modal with a close button in its header. The text arrives through the input
 * `terms` and is bound to `innerHTML`, and a click on the button dismisses the modal through
 * `ModalController`.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from '@ionic/angular/modal-controller';

/** Modal with the terms and conditions. The back end sends them as markup, which the binding sanitises. */
@Component({
  selector: 'kelda-terms-conditions',
  imports: [IonButton, IonButtons, IonContent, IonHeader, IonItem, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="end">
          <ion-button strong="true" aria-label="Cerrar" (click)="onClose()">
            <img src="assets/imgs/close/close.svg" alt="" />
          </ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <ion-item lines="none">
        <div class="terms" [innerHTML]="terms()"></div>
      </ion-item>
    </ion-content>
  `,
  styles: `
    .terms {
      padding-block: var(--space-4);
      overflow-wrap: anywhere;
    }
  `,
})
export class TermsConditionsComponent {
  private readonly modals = inject(ModalController);
  /**
   * Keep this a plain string: a value marked with `bypassSecurityTrustHtml` would skip the
   * sanitising, and event handlers in the markup could run.
   */
  readonly terms = input('');

  protected onClose(): void {
    // Passes neither data nor a role, so the opener learns only that the modal has closed.
    void this.modals.dismiss();
  }
}
