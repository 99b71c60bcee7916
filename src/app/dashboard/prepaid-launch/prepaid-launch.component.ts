/*
 * Shows a fixed notice whose button opens the operator's prepaid page through the self-login
 * service. The account type decides which page that is, and it is read at the time of the click,
 * so a later change of the input still counts.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { SelfLoginService } from '@core/browser/self-login.service';

/** Sends prepaid users to the operator's web site, in countries where the app is for postpaid users only. */
@Component({
  selector: 'kelda-prepaid-launch',
  imports: [IonButton],
  template: `
    <section class="card">
      <img src="assets/imgs/norvo-en-linea.svg" width="176" height="49" alt="Norvo en línea" />
      <p class="sorry">Lo sentimos. Kelda está disponible únicamente para usuarios pospago</p>
      <p class="muted">Para consultar tu saldo prepago y comprar paquenorvos ingresa a Norvo En Línea.</p>
      <ion-button (click)="openWebview()">IR A NORVO EN LÍNEA</ion-button>
    </section>
  `,
  styles: `
    .card {
      margin-bottom: var(--space-4);
      text-align: center;
    }

    .sorry {
      color: var(--color-primary);
      font-weight: 700;
    }

    ion-button {
      margin-top: var(--space-3);
    }
  `,
})
export class PrepaidLaunchComponent {
  private readonly selfLogin = inject(SelfLoginService);

  readonly accountType = input<string>();

  protected openWebview(): void {
    // Only the exact type 'prepaidAccount' leads to the first page. Other types, and an input that
    // was never set, lead to the residential one.
    const page = this.accountType() === 'prepaidAccount' ? '/prepago/resumen' : 'residencial/prepago/resumen';
    void this.selfLogin.openNorvoSHAUrl('Norvo en línea', page);
  }
}
