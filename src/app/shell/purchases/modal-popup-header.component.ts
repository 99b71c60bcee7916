import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { closeOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { DataEventsService } from '@core/events/data-events.service';
import { BackNavigationRules } from '@core/names/flow-pages';
import { RouteNames, decodedPath } from '@core/names/routes';
import { AppStorageService } from '@core/storage/app-storage.service';
import { isDeeplinkForCompras } from '@core/storage/stored-keys';
import { isOverTabs } from '@core/tabs/tab-paths';
import { TabsService } from '@core/tabs/tabs.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { SingleTapDirective } from '@shared/single-tap/single-tap.directive';
import { BrowserHistoryService } from '../history/browser-history.service';
import { TabChangeService } from '../tabs/tab-change.service';

/**
 * Header of the purchases page. It replaces the account's header, because on phones the page covers the account's tabs.
 */
@Component({
  selector: 'kelda-modal-popup-header',
  imports: [IonIcon, TranslatePipe, SingleTapDirective],
  templateUrl: './modal-popup-header.component.html',
  styleUrls: ['../../shared/header/app-bar.scss', './modal-popup-header.component.scss'],
})
export class ModalPopupHeaderComponent {
  private readonly accounts = inject(AccountsService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly history = inject(BrowserHistoryService);
  private readonly layout = inject(LayoutService);
  private readonly navigator = inject(NavigatorService);
  private readonly pages = inject(PageService);
  private readonly storage = inject(AppStorageService);
  private readonly tabChange = inject(TabChangeService);
  private readonly tabs = inject(TabsService);

  protected readonly coreBalance = toSignal(
    this.dataEvents.getDataEvent('coreBalanceData').pipe(map((balance) => balance || '--')),
  );
  protected readonly isClosing = signal(false);
  /** Icon of the close button. It is part of the code, so that it also appears without a connection. */
  protected readonly closeIcon = closeOutline;

  protected hasBalance(): boolean {
    return ['prepaid', 'hybrid'].includes(this.accounts.planKind());
  }

  protected async navigateBack(): Promise<void> {
    // Ignore a press on the close button if the purchases page has already closed, because this header stays a moment
    // longer.
    if (this.isClosing() || !isOverTabs(decodedPath(this.pages.getCurrentScreen()))) return;
    this.isClosing.set(true);
    const page = this.pageBeneath();
    this.tabChange.tabChange(page.split('/')[2] ?? '');
    void this.storage.removeFromStorage('setActiveFloatingTab');
    try {
      await this.navigator.backTo(page);
    } finally {
      this.isClosing.set(false);
    }
  }

  /**
   * Returns the page that opens when the user closes the purchases page: the one they came from, or the account's first
   * tab after a deep link or a payment.
   */
  private pageBeneath(): string {
    const firstTab = `/${this.tabs.getTabRoute(0)}`;
    if (!this.layout.isPlatformBrowser() && isDeeplinkForCompras.get() === 'true') {
      isDeeplinkForCompras.remove();
      return firstTab;
    }
    // The page for entering the number of another line opens from a tab. Return to this tab, not to the page, because a
    // customer who closes the purchases page no longer buys for that line.
    const before = this.history.pageBefore()?.replace(new RegExp(`/${RouteNames.thirdParty}$`), '');
    return before && this.canReturnTo(decodedPath(before)) ? before : firstTab;
  }

  private canReturnTo(path: string): boolean {
    const otherRoot = this.accounts.getAccountTypeRoute() === 'movil' ? 'residencial' : 'movil';
    const steps = BackNavigationRules['/movil/compras'];
    return !path.startsWith(`/${otherRoot}/`) && !steps.some((step) => path.includes(step));
  }
}
