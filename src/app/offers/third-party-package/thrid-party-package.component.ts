/*
 * Shows an invitation whose texts and banner come from the back end, and leads to the page for the
 * other line's number. The loader's answer feeds the computed signals, which stay undefined until
 * it arrives. A click is reported first and then hands over the name of the payment flow to the
 * next page.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { OffersApiService } from '@core/api/offers-api.service';
import { RouteNames } from '@core/names/routes';
import { otherNumberHandOver } from '@core/payment-flow/hand-overs';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';

const journey = { journey: 'third_purchases' };

/**
 * Invites the customer to buy a package for another line. The button opens the page that asks for the number of that
 * line.
 */
@Component({
  selector: 'kelda-thrid-party-package',
  imports: [IonButton, TranslatePipe, WidgetCardComponent],
  templateUrl: './thrid-party-package.component.html',
  styleUrl: './thrid-party-package.component.scss',
})
export class ThridPartyPackageComponent {
  private readonly api = inject(OffersApiService);
  private readonly navigator = inject(NavigatorService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly tracking = inject(TrackingService);

  protected readonly invitation = widgetLoader({ request: () => this.api.getThirdPartyPackage() });
  protected readonly config = computed(() => this.invitation.answer()?.config);
  /**
   * Needs permission to show, a file name and a folder; if one is missing there is no banner. A
   * folder 'img' and a file 'a.png' give 'img/a.png'.
   */
  protected readonly banner = computed(() => {
    const { show, url } = this.config()?.thirdPartyPurchase?.banner ?? {};
    const folder = this.config()?.imagePath?.url;
    return show && url && folder ? `${folder}/${url}` : undefined;
  });
  protected readonly subtitle = computed(() => {
    const subtitle = this.config()?.thirdPartyPurchase?.subtitle;
    return subtitle?.show ? subtitle.value : undefined;
  });

  /**
   * Reports the widget as soon as it is created, without waiting for the back end's answer.
   */
  constructor() {
    this.tracking.segmentTrack('Third Party Purchases Loaded', journey);
  }

  protected async goToThirdPartyNumberPage(): Promise<void> {
    this.tracking.segmentTrack('Third Party Purchases Clicked', journey);
    // Unlike the hand-over for top-ups, this one has no callback, so no number comes back to this
    // widget.
    const request = otherNumberHandOver.of({ selectedPaymentFlowName: 'packetsTopups' });
    await this.navigator.forward(this.routes.getRoutesPathFromCompras(RouteNames.thirdPartyPackage), request);
  }
}
