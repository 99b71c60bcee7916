import { Component, afterNextRender, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { fieldsOf } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { KeldaApiService, answerOf } from '@core/api/kelda-api.service';
import { OffersApiService } from '@core/api/offers-api.service';
import { DataEventsService } from '@core/events/data-events.service';
import { HeaderService } from '@core/events/header.service';
import { otherNumberHandOver } from '@core/purchases/hand-overs';
import { PaymentRoutesService } from '@core/purchases/payment-routes.service';
import type { RecipientForm } from '@core/records/offers';
import { PurchaseStateService } from '@core/session/purchase-state.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageTitles } from '@core/ui/page-titles';
import { PageService } from '@core/ui/page.service';
import { leaveField } from '@shared/forms/leave-field';
import { OtherNumberFieldComponent } from '@shared/forms/other-number-field.component';
import { OtherNumberService } from './other-number.service';

/** Asks for the number of another line, which is to get a top-up or a package. */
@Component({
  selector: 'kelda-third-party-recharge',
  imports: [IonButton, IonContent, OtherNumberFieldComponent, TranslatePipe],
  templateUrl: './third-party-recharge.component.html',
  styleUrl: './third-party-recharge.component.scss',
})
export class ThirdPartyRechargeComponent implements ViewWillEnter, ViewWillLeave {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(CountryService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly header = inject(HeaderService);
  private readonly layout = inject(LayoutService);
  private readonly navigator = inject(NavigatorService);
  private readonly numbers = inject(OtherNumberService);
  private readonly offersApi = inject(OffersApiService);
  private readonly page = inject(PageService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  private readonly wish = this.navigator.received(otherNumberHandOver);
  protected readonly title = 'THIRDPARTY.BUY_PACKAGE_PAGE_HEADER';
  protected readonly isDesktop = this.layout.isDesktop;

  protected readonly isLoading = signal(true);
  private readonly form = signal<RecipientForm | undefined>(undefined);
  protected readonly config = computed(() => this.form()?.config);
  protected readonly field = computed(() => this.config()?.forms?.addRecipient?.fields?.msisdn);
  private readonly lengths = computed(() => {
    const { minlength, maxlength } = this.field()?.validations ?? {};
    return {
      min: Number(minlength) || this.country.getPhoneNumberMinLength(),
      max: Number(maxlength) || this.country.getPhoneNumberMaxLength(),
    };
  });

  protected readonly phoneNo = new FormControl('', { nonNullable: true });
  private readonly typed = toSignal(this.phoneNo.valueChanges, { initialValue: '' });
  private readonly status = toSignal(this.phoneNo.statusChanges);
  /** Copied numbers often come with their prefix. */
  private readonly national = computed(() => this.country.getClippedAccountNum(this.typed()));
  protected readonly canContinue = computed(() => {
    const { length } = this.national();
    return length >= this.lengths().min && length <= this.lengths().max && this.status() !== 'INVALID';
  });
  protected readonly loadFailure = signal<string | undefined>(undefined);

  private isLeft = false;

  constructor() {
    // After a reload nobody waits for the number.
    if (this.wish) void this.load();
    else afterNextRender(() => this.goBack());
  }

  ionViewWillEnter(): void {
    this.isLeft = false;
    if (!this.wish) return;
    this.page.setPageTitle(PageTitles.thirdParty);
    this.header.showPageTitle(this.title, this.wish.previousRoute);
  }

  ionViewWillLeave(): void {
    this.isLeft = true;
  }

  protected async load(): Promise<void> {
    this.isLoading.set(true);
    this.loadFailure.set(undefined);
    try {
      this.form.set(await answerOf(this.offersApi.getThirdPartyRecharge()));
    } catch (failure) {
      const endpoint = '/api/v2.0/mobile/upselling/subscribers/{msisdn}/recipients?_format=json';
      this.api.getSegmentObject(failure, 'recipients', endpoint);
      this.loadFailure.set(failureText(failure));
    } finally {
      this.isLoading.set(false);
    }
  }

  protected async proceed(): Promise<void> {
    if (!this.wish || !this.canContinue()) return;
    const phoneNo = this.country.getCurrentPhoneNumber(this.national());
    if (this.wish.selectedPaymentFlowName === 'packetsTopups' || this.purchase.isJourneyThirdPurchases()) {
      const fields = { journey: 'third_purchases', destination_msisdn: this.country.prependCountryCode(phoneNo) };
      this.tracking.segmentTrack('Third Party Purchases Continue Clicked', fieldsOf(fields));
    }
    if (this.wish.selectedPaymentFlowName === 'recargas') {
      this.dataEvents.setDataEvent(
        'setActiveFloatingTab',
        this.country.getCountry('recargas', 'recharges', 'recharges'),
      );
    }
    leaveField();
    const problem = await this.numbers.take(phoneNo, this.wish, () => this.isLeft);
    if (problem) this.phoneNo.setErrors({ refused: this.translate.instant(problem) });
  }

  protected goBack(): void {
    void this.navigator.backTo(this.wish?.previousRoute ?? this.routes.getStartRoute());
  }
}
