import { Component, inject } from '@angular/core';
import { Title } from '@angular/platform-browser';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { HeaderService } from '@core/events/header.service';
import { purchasesHandOver } from '@core/payment-flow/payment-routes.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pagePart } from '@core/ui/page-parts';
import { PageTitles } from '@core/ui/page-titles';
import { TabPageComponent } from '../tabs/tab-page/tab-page.component';

/** Purchases page of a line on phones. It shows the widgets of the purchases tab on the whole screen. */
@Component({
  selector: 'kelda-modal-popup',
  imports: [TabPageComponent],
  template: '<kelda-tab-page />',
  styles: `
    kelda-tab-page {
      display: contents;
    }
  `,
})
export class ModalPopupComponent implements ViewWillEnter, ViewWillLeave {
  private readonly accounts = inject(AccountsService);
  private readonly api = inject(ConsumptionApiService);
  private readonly country = inject(CountryService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly header = inject(HeaderService);
  private readonly navigator = inject(NavigatorService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly title = inject(Title);
  private readonly tracking = inject(TrackingService);
  /**
   * Time of the latest payment when the balance was loaded. If the customer has paid since, the balance is loaded
   * again.
   */
  private loadedAfter?: number | 'never' = 'never';
  /**
   * Registers the balance with the page. If it failed to load, it is loaded again together with the page's other
   * missing content.
   */
  private readonly part = pagePart(() => this.loadBalance());

  ionViewWillEnter(): void {
    this.header.setHeaderProperties({ shouldShowBackButton: false, showModalPopupHeader: true });
    this.title.setTitle(PageTitles.mobileTab4);
    this.tracking.productListViewSegment();
    // Users also return to this page from the steps of a purchase. The balance has changed only if they paid.
    const opensAnew = this.navigator.received(purchasesHandOver) !== undefined;
    if (opensAnew || this.purchase.paidAt() !== this.loadedAfter) void this.loadBalance();
  }

  /** Hides the banner, because it would still show an old failure when the page opens again. */
  ionViewWillLeave(): void {
    this.eventEmit.hideAlert();
  }

  /** Loads the balance that the header shows. If the request fails, the header keeps the previous one. */
  private async loadBalance(): Promise<void> {
    this.loadedAfter = this.purchase.paidAt();
    if (!['prepaid', 'hybrid'].includes(this.accounts.planKind())) return;
    const balance = this.country.rules.unified
      ? this.api.getCoreBlanceForUnaraCountry(true)
      : this.api.getHybridAccountBalance();
    await balance.then(this.part.loaded, this.part.failed);
  }
}
