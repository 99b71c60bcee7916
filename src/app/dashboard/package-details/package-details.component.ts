/*
 * Loads the balance details of the line and turns them into the heading, the purchase action and
 * the buckets of a card. These computed values all read the same loader answer, so they follow it
 * together after a new load and also work while there is none. The purchase button hands over to
 * the payment routes.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { getLabel, listOf } from '@core/format/values';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { dataBucket } from '../bucket/bucket';
import { BucketComponent } from '../bucket/bucket.component';

/**
 * Only describes the request in the report of a failure; the request itself goes through
 * ConsumptionApiService. The placeholders in braces are passed on unfilled.
 */
const endpoint = '{DRUPAL_SERVER_URL_NI}/api/v2.0/mobile/upselling/subscribers/{accountNumber}/balances/datadetail';

/** Lists the line's data packages. */
@Component({
  selector: 'kelda-package-details',
  imports: [BucketComponent, IonButton, WidgetCardComponent],
  templateUrl: './package-details.component.html',
})
export class PackageDetailsComponent {
  private readonly api = inject(ConsumptionApiService);
  private readonly client = inject(KeldaApiService);
  private readonly paymentRoutes = inject(PaymentRoutesService);

  protected readonly packages = widgetLoader({
    request: () => this.api.getCoreBlanceDetailForUnara(),
    // Only the exact value 'hide' hides the widget; with another value the result is undefined.
    noData: ({ data }) => (data?.noData?.value === 'hide' ? 'hide' : undefined),
    onFailure: (failure) => this.client.getSegmentObject(failure, 'datadetail_failed', endpoint),
  });

  protected readonly heading = computed(() => getLabel(this.packages.answer()?.config?.title, 'Detalle de Internet'));
  protected readonly purchase = computed(() => this.packages.answer()?.config?.actions?.purchase);
  protected readonly buckets = computed(() => {
    // The empty object stands in until an answer exists, so that the destructuring doesn't throw.
    const { data, config } = this.packages.answer() ?? {};
    return listOf(data?.bucketsList).map((bucket) => dataBucket(bucket, config?.imagePath));
  });

  protected navigateToComprar(): void {
    void this.paymentRoutes.navigateToComprar('megapack-internet');
  }
}
