import { Injectable, inject } from '@angular/core';
import { StoreReview } from '@platform/store-review';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { AppStoreService } from '@core/browser/app-store.service';
import { showAppReview } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';

/** Asks for a rating in the app store after a successful payment. Only device builds do this. */
@Injectable({ providedIn: 'root' })
export class AppReviewService {
  private readonly configuration = inject(ConfigurationApiService);
  private readonly layout = inject(LayoutService);
  private readonly review = inject(StoreReview);
  private readonly store = inject(AppStoreService);
  private readonly tracking = inject(TrackingService);

  /** Asks for the rating. Never throws, because the payment is already done. */
  async reviewApp(): Promise<void> {
    if (this.layout.isPlatformBrowser() || showAppReview.get() !== 'true') return;
    const configuration = await this.configuration.checkAppUpdateVersion().catch(() => undefined);
    if (!configuration) return;
    if (!this.review.available || configuration.maintenance?.enable) {
      const rules = this.store.rulesOf(configuration);
      // If the app has no page in the app store, show no error message, because the customer has just paid.
      if (!this.store.pageOf(rules)) return;
      await this.store.openPage(rules);
      this.tracking.segmentTrack('In app review launch review triggered', { isRatingSupported: false });
      return;
    }
    try {
      await this.review.request();
      // The system doesn't tell whether the dialog was shown, so report only that it was requested.
      this.tracking.segmentTrack('In app review rating dialog status', { status: 'requested' });
    } catch (failure) {
      this.tracking.segmentTrack('In app review rating dialog error', { error: String(failure) });
    }
  }
}
