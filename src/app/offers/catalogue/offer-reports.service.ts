import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { NeverFails } from '@core/analytics/never-fails';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { DataEventsService } from '@core/events/data-events.service';
import { getCurrentData, getPriceValue } from '@core/format/values';
import { productIdOf } from '@core/offers/linked-offer';
import type { OfferProduct } from '@core/records/offers';
import { DataService } from '@core/state/data.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';

const productNameOf = (product: OfferProduct) => getCurrentData(product, 'name', 'offerName');

/** Reports to analytics and surveys which offers a customer chooses or shares. */
@Injectable({ providedIn: 'root' })
@NeverFails
export class OfferReports {
  private readonly accounts = inject(AccountsService);
  private readonly balance = toSignal(inject(DataEventsService).getDataEvent('coreBalanceDataSegment'));
  private readonly country = inject(CountryService);
  private readonly data = inject(DataService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly survey = inject(SurveyService);
  private readonly tracking = inject(TrackingService);
  private readonly version = inject(SETTINGS).appVersion;

  chosen(product: OfferProduct, label: string | undefined): void {
    this.survey.set('product_name', product.offerName?.value ?? undefined);
    const account = this.data.selectedAccount();
    const isLine = this.accounts.selectedAccountType() === 'mobile';
    const ownNumber = isLine ? this.accounts.selectedAccountNumber() : null;
    const isRecurrent = product.offerName?.class === 'autopackets';
    this.tracking.segmentTrack('Product Clicked', {
      journey: this.tracking.purchasesJourney(isRecurrent),
      plan_type: account?.planType || account?.billingType,
      plan_id: this.country.planIdOf(account),
      plan_name: account?.name || product.offerName?.formattedValue,
      core_balance: this.balance(),
      product_id: productIdOf(product),
      product_category: this.purchase.packageMainCatergoryName(),
      product_price: getPriceValue(product, 'price'),
      product_name: productNameOf(product),
      version: this.version,
      destination_msisdn: this.purchase.thirdPartyPaymentNumber() ?? ownNumber,
      destination_options: isLine ? 'Self' : null,
      product_label: label ?? null,
    });
  }

  shared(product: OfferProduct): void {
    this.tracking.segmentTrack('Share Offer Clicked', {
      journey: 'special offer',
      product_id: productIdOf(product),
      product_name: productNameOf(product),
      product_price: product.formattedValue || getPriceValue(product, 'price'),
    });
  }
}
