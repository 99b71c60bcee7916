/*
 * Shows the last tab of the selected account and handles its two actions. A retry hides the page's
 * alert and restores the tabs through the service that the other tab pages use too. The other
 * action leaves for the dashboard and hands over a flag about where the user came from.
 */
import { Component, inject, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { RouteNames } from '@core/names/routes';
import { dashboardHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { pageAlerts } from '@shared/alert/page-alerts';
import { MasterComponentComponent } from '@shared/widget-host/master-component.component';
import { TabsRestoreService } from '../tabs-restore.service';

/**
 * Last tab of an account. It shows the account's remaining widgets, and a button that opens the list of the user's
 * accounts.
 */
@Component({
  selector: 'kelda-more-page',
  templateUrl: './more-page.component.html',
  styleUrl: './more-page.component.scss',
  imports: [AlertComponent, IonButton, IonContent, MasterComponentComponent, TranslatePipe],
})
export class MorePageComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly alert = viewChild.required(AlertComponent);
  protected readonly account = inject(AccountsService).selectedAccountNumber;
  protected readonly tabsRestore = inject(TabsRestoreService);

  constructor() {
    // Pass the signal itself, not its value: a required view child throws if it is read before the
    // view exists.
    pageAlerts(this.alert);
  }

  protected retry(): void {
    // Hide the old message before the new attempt starts, so that this call can't close a message
    // from that attempt.
    this.alert().hideAlert();
    void this.tabsRestore.restore();
  }

  protected navigateToDashboard(): void {
    // The address is the same from wherever the dashboard is opened, so the hand-over carries the
    // difference.
    void this.navigator.forward(`/${RouteNames.dashboard}`, dashboardHandOver.of({ isFromMoreOptions: true }));
  }
}
