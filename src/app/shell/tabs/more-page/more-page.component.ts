import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AccountsService } from '@core/accounts/accounts.service';
import { RouteNames } from '@core/names/routes';
import { dashboardHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { MasterComponentComponent } from '@shared/widget-host/master-component.component';

/** The last tab: what else belongs to the account, and the way to the user's other services. */
@Component({
  selector: 'kelda-more-page',
  templateUrl: './more-page.component.html',
  styleUrl: './more-page.component.scss',
  imports: [IonContent, MasterComponentComponent],
})
export class MorePageComponent {
  private readonly navigator = inject(NavigatorService);
  protected readonly account = inject(AccountsService).selectedAccountNumber;
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  protected navigateToDashboard(): void {
    void this.navigator.forward(`/${RouteNames.dashboard}`, dashboardHandOver.of({ isFromMoreOptions: true }));
  }
}
