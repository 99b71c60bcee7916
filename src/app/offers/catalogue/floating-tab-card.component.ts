import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { listOf } from '@core/format/values';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { EventsService } from '@core/events/events.service';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import type { AvailableOffers, OfferProduct } from '@core/records/offers';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { LayoutService } from '@core/ui/layout.service';
import { ReadingService } from '@core/ui/reading.service';
import { MoneyPipe } from '@shared/money/money.pipe';
import { OfferLinkService } from './offer-link.service';
import { OfferReports } from './offer-reports.service';
import type { OfferGroup } from './shown-sections';

/** Lists the offers of a category or subcategory. A tap on an offer starts its purchase. */
@Component({
  selector: 'kelda-floating-tab-card',
  imports: [MoneyPipe, TranslatePipe],
  templateUrl: './floating-tab-card.component.html',
  styleUrls: ['../../shared/offer-list.scss', './floating-tab-card.component.scss'],
})
export class FloatingTabCardComponent {
  private readonly accounts = inject(AccountsService);
  private readonly events = inject(EventsService);
  private readonly reading = inject(ReadingService);
  private readonly offerLink = inject(OfferLinkService);
  private readonly payments = inject(PaymentStartService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly reports = inject(OfferReports);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  readonly group = input.required<OfferGroup>();
  readonly hasHeader = input(true);
  readonly isSubcategory = input(false, { transform: booleanAttribute });
  /** Label of the catalogue's section that contains these offers. */
  readonly mainCategoryTitle = input('');
  readonly config = input<AvailableOffers['config']>();

  protected readonly titleId = computed(() => (this.isSubcategory() ? '' : this.group().label.replace(/\s/g, '')));
  protected readonly isTitled = computed(() => this.hasHeader() && this.group().label !== '');
  /**
   * True if the offers of this category or subcategory are shown. The user can hide them on phones only, and only if
   * there is a title to tap.
   */
  protected readonly isExpanded = computed(() => this.isDesktop() || !this.isTitled() || this.group().isOpen());

  protected toggleExpandColumn(): void {
    this.group().isOpen.update((isOpen) => !isOpen);
  }

  protected async buyPackage(packageInfo: OfferProduct): Promise<void> {
    const productLabel = this.group().label || undefined;
    this.events.publish('hide_alert_component');
    this.purchase.setComponentJourney();
    this.reports.chosen(packageInfo, productLabel);
    const payment = {
      paymentFlowName: 'compras',
      selectedAccountNumber: this.accounts.selectedAccountNumber(),
      thirdPartyNumber: this.purchase.thirdPartyPaymentNumber(),
      packageInfo,
      productLabel,
      isBestOffer: packageInfo.isBestOffer ?? undefined,
    } as const;
    await this.reading.during(() => this.payments.start(payment));
  }

  protected async share(product: OfferProduct): Promise<void> {
    this.events.publish('hide_alert_component');
    const alert = await this.offerLink.share(product, this.mainCategoryTitle());
    if (alert) this.events.publish('show_alert_component', alert);
  }

  protected iconsOf({ tags }: OfferProduct): string[] {
    const folder = this.config()?.imagePath;
    return folder && tags?.show ? listOf(tags.imageName).map((name) => `${folder}/${name}`) : [];
  }
}
