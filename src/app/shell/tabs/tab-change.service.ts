import { Injectable, inject } from '@angular/core';
import { EventsService } from '@core/events/events.service';
import { listOf } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import { AccountOffersService } from '@core/offers/account-offers.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';

/** When the customer opens another tab of the account, ends the payment that they have begun. */
@Injectable({ providedIn: 'root' })
export class TabChangeService {
  private readonly events = inject(EventsService);
  private readonly offers = inject(AccountOffersService);
  private readonly purchase = inject(PurchaseStateService);

  tabChange(tab: string): void {
    this.purchase.setPaymentFlow('');
    if (tab === RouteNames.mobileTab4) this.refreshOffers();
  }

  /**
   * Loads the offers again if they failed to load. If all offers are top-ups, loads only their amounts again, because
   * these change often.
   */
  private refreshOffers(): void {
    const offers = this.offers.offers();
    if (!offers) return;
    if ('error' in offers) return this.offers.reload();
    const [first, ...others] = listOf(offers.data?.sections);
    const holdsTopUpsAlone = !others.length && ['recargas', 'recharges'].includes(first?.class ?? '');
    if (holdsTopUpsAlone) this.events.publish('reload_recarga', 'reload_recarga');
  }
}
