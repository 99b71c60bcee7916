import { Injectable, inject } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { DataEventsService } from '@core/events/data-events.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { KnownTab } from '@core/storage/stored-keys';
import { AppStorageService } from '@core/storage/app-storage.service';
import { LayoutService } from '@core/ui/layout.service';

/**
 * Prepares the purchases when the user opens the purchases tab of a line. They begin with the first section, and are
 * for that line, even if the user was buying something for another line before.
 */
@Injectable({ providedIn: 'root' })
export class PurchasesTabService {
  private readonly accounts = inject(AccountsService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly isDesktop = inject(LayoutService).isDesktop;
  private readonly routes = inject(PaymentRoutesService);
  private readonly storage = inject(AppStorageService);

  /**
   * On phones, opens the purchases page over the tabs and returns true. Otherwise returns false, and the caller opens
   * the purchases tab.
   */
  opensOverTabs({ displayLabel }: KnownTab): boolean {
    const isLine = this.accounts.selectedAccountType() === 'mobile';
    if (displayLabel !== 'Compras' || !isLine || !this.accounts.enablePrepaid()) return false;
    void this.storage.removeFromStorage('phoneNoForRecharge');
    if (!this.isDesktop()) {
      void this.routes.navigateToComprar('firstTab');
      return true;
    }
    this.dataEvents.setDataEvent('setActiveFloatingTab', 'firstTab');
    void this.storage.setIntoStorage('setActiveFloatingTab', 'firstTab');
    return false;
  }
}
