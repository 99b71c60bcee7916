import { Component, computed, inject, viewChild } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular/common';
import { IonContent } from '@ionic/angular/ion-content';
import { AccountsService } from '@core/accounts/accounts.service';
import { HeaderService } from '@core/events/header.service';
import { LayoutService } from '@core/ui/layout.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { pageAlerts } from '@shared/alert/page-alerts';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { MasterComponentComponent } from '@shared/widget-host/master-component.component';
import { InternetPackagesComponent } from '../internet-packages/internet-packages.component';

/** Page with additional packages, and with the widgets that the account's template lists under "ofertas". */
@Component({
  selector: 'kelda-offers',
  imports: [AlertComponent, InternetPackagesComponent, IonContent, MasterComponentComponent, NavigateWebBackComponent],
  template: `
    <ion-content>
      <kelda-alert />
      <div class="page">
        @if (isDesktop()) {
          <kelda-navigate-web-back />
        }
        @for (line of lines(); track line) {
          <kelda-internet-packages />
        }
        <kelda-master-component [account]="account()" />
      </div>
    </ion-content>
  `,
})
export class OffersComponent implements ViewWillEnter {
  private readonly alert = viewChild.required(AlertComponent);
  private readonly header = inject(HeaderService);
  protected readonly account = inject(AccountsService).selectedAccountNumber;
  /**
   * List that contains only the selected account. The template loops over it, so that it creates a new widget when the
   * user selects another account.
   */
  protected readonly lines = computed(() => [this.account()].filter(Boolean));
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  constructor() {
    pageAlerts(this.alert);
  }

  ionViewWillEnter(): void {
    this.header.setHeaderProperties({ shouldShowBackButton: true });
  }
}
