import { Component, afterNextRender, computed, inject, linkedSignal, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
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
import { ContactNumberService } from '@core/ui/contact-number.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageTitles } from '@core/ui/page-titles';
import { PageService } from '@core/ui/page.service';
import { KeldaOnlyNumberDirective } from '@shared/forms/only-number.directive';
import { OtherNumberService } from './other-number.service';

/** Asks for the number of another line, which is to get a top-up or a package. */
@Component({
  selector: 'kelda-third-party-recharge',
  imports: [FormsModule, IonButton, IonContent, KeldaOnlyNumberDirective, TranslatePipe],
  templateUrl: './third-party-recharge.component.html',
  styleUrl: './third-party-recharge.component.scss',
})
export class ThirdPartyRechargeComponent implements ViewWillEnter, ViewWillLeave {
  private readonly api = inject(KeldaApiService);
  private readonly contacts = inject(ContactNumberService);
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

  private readonly wish = this.navigator.received(otherNumberHandOver);
  protected readonly title = 'THIRDPARTY.BUY_PACKAGE_PAGE_HEADER';
  protected readonly isDesktop = this.layout.isDesktop;
  protected readonly hasContacts = this.contacts.hasContacts;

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

  protected readonly phoneNo = signal('');
  /** Copied numbers often come with their prefix. */
  private readonly national = computed(() => this.country.getClippedAccountNum(this.phoneNo()));
  /** Why the form could not be loaded, or the number was not taken: a text or its key. */
  protected readonly errorMessage = linkedSignal<string, string | undefined>({
    source: this.phoneNo,
    computation: () => undefined,
  });
  protected readonly canContinue = computed(() => {
    const { length } = this.national();
    return length >= this.lengths().min && length <= this.lengths().max && !this.errorMessage();
  });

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
    this.errorMessage.set(undefined);
    try {
      this.form.set(await answerOf(this.offersApi.getThirdPartyRecharge()));
    } catch (failure) {
      const endpoint = '/api/v2.0/mobile/upselling/subscribers/{msisdn}/recipients?_format=json';
      this.api.getSegmentObject(failure, 'recipients', endpoint);
      this.errorMessage.set(failureText(failure));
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
    this.errorMessage.set(await this.numbers.take(phoneNo, this.wish, () => this.isLeft));
  }

  protected async pickContact(): Promise<void> {
    const number = await this.contacts.pick();
    if (number) this.phoneNo.set(number);
  }

  protected goBack(): void {
    void this.navigator.backTo(this.wish?.previousRoute ?? this.routes.getStartRoute());
  }
}
