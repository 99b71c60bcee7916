import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RouteNames } from '@core/names/routes';
import { TabsService } from '@core/tabs/tabs.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { MenuRowComponent } from '../menu-row/menu-row.component';

/**
 * Menu entry of the tab "Más" that opens the list of premium services. The list opens below the tab that contains their
 * widget.
 */
@Component({
  selector: 'kelda-premium-link',
  imports: [MenuRowComponent, TranslatePipe],
  template: `
    <kelda-menu-row
      buttonId="navigateToPremium"
      icon="assets/imgs/tv.png"
      [text]="'MORE_MENU.PREMIUM_LINK' | translate"
      (chosen)="navigateToPremium()"
    />
  `,
})
export class PremiumLinkComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly tabs = inject(TabsService);

  protected navigateToPremium(): void {
    const tab = this.tabs.getPathForComponentNamePage('PremiumServiceComponent');
    if (tab) void this.navigator.forward(`${tab}/${RouteNames.premium}`);
  }
}
