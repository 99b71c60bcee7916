/*
 * Loads the additional packages for the selected mobile line, shows them in groups that can be
 * folded, and sells them. A chosen package goes through a confirmation to the purchase service,
 * and the outcome comes back either as an alert on this page or, if the customer has moved on,
 * through the payment outcome service. The country setting decides which list is requested and how
 * the answer is read.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { AccountsService } from '@core/accounts/accounts.service';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { OffersApiService } from '@core/api/offers-api.service';
import { followPayment } from '@core/api/followed-payment';
import { EventEmitService } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import { countryRules } from '@core/names/countries';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { additionalPurchaseOf } from '@core/payment/payment';
import type { InternetPackageGroups, InternetPackageList } from '@core/records/offers';
import { SETTINGS } from '@core/settings';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { OnePress } from '@shared/forms/one-press';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { type OfferedPackage, type PackageGroup, groupsOf } from './additional-packages';
import { InternetPackagePurchaseService, NO_OFFERS } from './internet-package-purchase.service';

/**
 * Sells additional packages of the content back end. They are charged to the line, without a choice of payment method.
 */
@Component({
  selector: 'kelda-internet-packages',
  imports: [WidgetCardComponent],
  templateUrl: './internet-packages.component.html',
  styleUrls: ['../../shared/offer-list.scss', './internet-packages.component.scss'],
})
export class InternetPackagesComponent {
  private readonly accounts = inject(AccountsService);
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(OffersApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly eventEmit = inject(EventEmitService);
  private readonly events = inject(EventsService);
  private readonly outcomes = inject(PaymentOutcomeService);
  private readonly loading = inject(LoadingService);
  private readonly purchases = inject(InternetPackagePurchaseService);
  private readonly router = inject(Router);
  /**
   * One instance serves all offers, and it is given the promise of the whole purchase, from the
   * question to the outcome.
   */
  protected readonly press = new OnePress();

  /**
   * Field initializers run in order, so `country` must stay above this line and `isList` below it.
   */
  private readonly kind = countryRules[this.country].additionalPackages;
  protected readonly isList = this.kind === 'list';
  protected readonly offers = widgetLoader<InternetPackageGroups & InternetPackageList>({
    request: () => this.request(),
    failureText: () => NO_OFFERS,
    onAnswer: () => this.purchases.report('Product List Viewed'),
    onFailure: (failure) =>
      this.purchases.report('Product List Load Failed', undefined, getErrorSegmentObject(failure)),
  });
  /**
   * Until an answer arrives, the empty object yields no groups. Each new answer creates new group
   * objects.
   */
  protected readonly groups = computed(() => groupsOf(this.offers.answer() ?? {}, this.country));
  /** Group of packages that the user has folded, such as "Por una semana". Its packages are hidden. */
  protected readonly folded = signal<PackageGroup | undefined>(undefined);

  protected toggle(group: PackageGroup): void {
    // Groups are compared by identity, and only one is remembered: folding a second group unfolds
    // the first, and a group from an earlier answer no longer matches any.
    this.folded.update((folded) => (folded === group ? undefined : group));
  }

  protected choose(offer: OfferedPackage): void {
    void this.press.run(() => this.costAlert(offer));
  }

  private request(): Promise<(InternetPackageGroups & InternetPackageList) | undefined> | undefined {
    // Home accounts have no additional packages, even if their template contains this widget.
    if (this.accounts.selectedAccountType() !== 'mobile') return undefined;
    // A country whose kind is neither `list` nor `groups` gets undefined here, without a request.
    if (this.isList) return this.api.getInternetPackagesByList();
    return this.kind === 'groups' ? this.api.getInternetPackages() : undefined;
  }

  /**
   * Asks, buys and reports, in that order. Nothing is sent to the back end before the customer
   * agrees, because `buy` charges the line at once.
   */
  private async costAlert({ item, text }: OfferedPackage): Promise<void> {
    this.purchases.report('Product Clicked', item);
    // Built before the question only to find the warnings that concern this package and this
    // number.
    const payment = additionalPurchaseOf(item, this.accounts.selectedAccountNumber());
    const isSure = await this.alerts.confirms({
      // This question is the only step of the purchase, so it also warns about an earlier one that is still pending.
      header: this.outcomes.warningsFor(payment).join(' '),
      message: `Va usted a proceder a la compra del paquete "${item.name || text}"`,
      no: 'CANCELAR',
      yes: 'CONTINUAR',
    });
    if (!isSure) return this.purchases.report('Order Cancelled', item);
    this.events.publish('alert_component');
    // Remembered before the wait, because the customer can open another page while the request
    // runs.
    const page = this.router.url;
    const subject = { product: item.name || text };
    const end = await this.loading.during('internet-packages-1', () =>
      followPayment(async (tell) => {
        const bought = await this.purchases.buy(item);
        // Undefined means that the request was never sent because the session had ended, so there
        // is no outcome to pass on.
        if (bought) tell(bought.outcome);
        return bought;
      }, subject),
    );
    // Without a purchase there is nothing to show.
    if (!end) return;
    const { outcome, message } = end;
    // An alert with the message suits only the page where the purchase began. Elsewhere the
    // outcome is shown with its flow and product name, so that it makes sense out of context. For
    // the alert, `failed` becomes `error`, while `success` and `warning` are passed on unchanged.
    if (page !== this.router.url) this.outcomes.showOutcome({ paymentFlowName: 'compras', subject }, outcome);
    else this.eventEmit.showAlert(message, outcome === 'failed' ? 'error' : outcome);
  }
}
