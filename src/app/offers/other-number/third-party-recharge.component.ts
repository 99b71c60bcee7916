/*
 * Asks for the number of another line and leaves the check to `OtherNumberService`. During
 * construction the page takes over the request of the page that opened it, and loads the
 * description of the form. A submitted number goes through `proceed`, which reports the step and
 * calls the service. The service navigates if the number is accepted; otherwise its text comes
 * back through `proceed` as the reason.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular/common';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { OffersApiService } from '@core/api/offers-api.service';
import { DataEventsService } from '@core/events/data-events.service';
import { HeaderService } from '@core/events/header.service';
import { otherNumberHandOver } from '@core/payment-flow/hand-overs';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { RecipientForm } from '@core/records/offers';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pagePart } from '@core/ui/page-parts';
import { pageData, trackInView } from '@core/ui/page-entry';
import { AlertComponent } from '@shared/alert/alert.component';
import { connectionNotice } from '@shared/alert/page-alerts';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { OutlineComponent } from '@shared/outline/outline.component';
import { NumberFormComponent } from './number-form.component';
import { OtherNumberService } from './other-number.service';

/** Page that asks for the number of another line, which will receive a top-up or a package. */
@Component({
  selector: 'kelda-third-party-recharge',
  imports: [
    AlertComponent,
    IonButton,
    IonContent,
    NavigateWebBackComponent,
    NumberFormComponent,
    OutlineComponent,
    TranslatePipe,
  ],
  templateUrl: './third-party-recharge.component.html',
  styleUrl: './third-party-recharge.component.scss',
})
export class ThirdPartyRechargeComponent implements ViewWillEnter {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(CountryService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly header = inject(HeaderService);
  private readonly layout = inject(LayoutService);
  private readonly navigator = inject(NavigatorService);
  private readonly otherNumbers = inject(OtherNumberService);
  private readonly offersApi = inject(OffersApiService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly tracking = inject(TrackingService);

  private readonly alert = viewChild.required(AlertComponent);
  /**
   * The result of `pageData` is called at once, so the field holds the request itself, which stays
   * the same as long as this instance lives.
   */
  private readonly request = pageData(otherNumberHandOver)();
  protected readonly title = 'THIRDPARTY.BUY_PACKAGE_PAGE_HEADER';
  protected readonly isDesktop = this.layout.isDesktop;

  protected readonly form = signal<RecipientForm | undefined>(undefined);
  protected readonly config = computed(() => this.form()?.config);
  /**
   * The back end may leave out any level of the description. With `{ config: null }`, for example,
   * this is undefined, and no limits for the number are known.
   */
  protected readonly field = computed(() => this.config()?.forms?.addRecipient?.fields?.msisdn);
  protected readonly loadFailure = signal<string | undefined>(undefined);
  /**
   * Receives `load` as a callback, and learns from `load` how each run ended, through `loaded` or
   * `failed`.
   */
  private readonly part = pagePart(() => this.load());

  /**
   * Passed to the service as a function, not as a value, because the service has to ask again
   * after each wait.
   */
  private readonly isInView = trackInView();

  constructor() {
    // The signal itself is passed, because reading a required `viewChild` before the view exists
    // throws an error.
    connectionNotice(this.alert);
    void this.load();
  }

  /**
   * Ionic calls this each time the page is entered, including a return to a kept instance, for
   * which the constructor doesn't run again.
   */
  ionViewWillEnter(): void {
    this.header.showPageTitle(this.title, this.request.previousRoute);
  }

  protected async load(): Promise<void> {
    // Removes the text of an earlier failure, so that it doesn't remain visible during or after a
    // new attempt.
    this.loadFailure.set(undefined);
    try {
      this.form.set(await this.offersApi.getThirdPartyRecharge());
      this.part.loaded();
    } catch (failure) {
      const endpoint = '/api/v2.0/mobile/upselling/subscribers/{msisdn}/recipients?_format=json';
      this.api.getSegmentObject(failure, 'recipients', endpoint);
      // Only a failure classified as `answer` puts its text into `loadFailure`. For the others the
      // signal stays undefined.
      if (this.part.failed(failure) === 'answer') this.loadFailure.set(failureText(failure));
    }
  }

  /**
   * An arrow function keeps `this` when it is handed on as a callback. It resolves to the reason
   * for a refusal, or to undefined if the number was accepted or the user has left.
   */
  protected readonly proceed = async (phoneNo: string): Promise<string | undefined> => {
    if (this.request.selectedPaymentFlowName === 'packetsTopups' || this.purchase.isJourneyThirdPurchases()) {
      const fields = { journey: 'third_purchases', destination_msisdn: this.country.prependCountryCode(phoneNo) };
      this.tracking.segmentTrack('Third Party Purchases Continue Clicked', fields);
    }
    // Must come before `submit`, which leaves the page as soon as the number is accepted.
    if (this.request.selectedPaymentFlowName === 'recargas') {
      const { topUps } = this.country.rules.sections;
      this.dataEvents.setDataEvent('setActiveFloatingTab', topUps);
    }
    return this.otherNumbers.submit(phoneNo, this.request, this.isInView);
  };

  protected goBack(): void {
    // The request may lack a previous route, as in the `packetsTopups` flow. The start route is
    // used then.
    void this.navigator.backTo(this.request.previousRoute ?? this.routes.getStartRoute());
  }
}
