import { Component, DestroyRef, booleanAttribute, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { EventsService } from '@core/events/events.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { AlertsService } from '@core/ui/alerts.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';

/** Button that cancels a payment, at any of its steps. */
@Component({
  selector: 'kelda-navigate-back',
  imports: [IonButton, TranslatePipe],
  template: `
    <ion-button id="cancelNavigateBack" fill="outline" expand="block" (click)="cancel()">
      {{ btnLabel() || 'CANCEL' | translate }}
    </ion-button>
  `,
})
export class NavigateBackComponent {
  private readonly alerts = inject(AlertsService);
  private readonly events = inject(EventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(PageService);
  private readonly routes = inject(PaymentRoutesService);

  /** Label of the button, as a text or its translation key. */
  readonly btnLabel = input<string | null>();
  /** If true, the button goes back without asking for confirmation, because the customer would lose nothing. */
  readonly isConfirmationNotRequired = input(false, { transform: booleanAttribute });
  /** Address that the back key of Android devices opens. By default it opens the previous page. */
  readonly previousRoute = input<string>();
  /** Payment that listeners of the event `CANCEL_CLICKED` receive. */
  readonly orderData = input<unknown>();

  private readonly isAsking = signal(false);

  constructor() {
    if (inject(LayoutService).getPlatform() !== 'android') return;
    // This priority handles Android's back key after open alerts and modals, but before the framework's own back
    // navigation.
    const backKey = inject(Platform).backButton.subscribeWithPriority(1, (goBack) => this.pressBackKey(goBack));
    inject(DestroyRef).onDestroy(() => backKey.unsubscribe());
  }

  protected async cancel(): Promise<void> {
    if (this.isConfirmationNotRequired()) {
      this.events.publish('CANCEL_CLICKED', this.orderData());
      return this.page.navigateBack();
    }
    if (this.isAsking()) return;
    this.isAsking.set(true);
    const message = '¿Está seguro de que desea cancelar esta transacción?';
    const isSure = await this.alerts.confirms({ message, no: 'NO', yes: 'SÍ' });
    this.isAsking.set(false);
    if (isSure) await this.terminateCurrentTransaction();
  }

  private async terminateCurrentTransaction(): Promise<void> {
    this.events.publish('CANCEL_CLICKED', this.orderData());
    this.events.publish('reset_form');
    await this.navigator.backTo(this.routes.getStartRoute());
  }

  private pressBackKey(goBack: () => void): void {
    const route = this.previousRoute();
    if (route) void this.navigator.backTo(route);
    else if (!this.isAsking()) goBack();
  }
}
