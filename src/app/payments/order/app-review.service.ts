import { Injectable, inject } from '@angular/core';
import { StoreReview } from '@platform/store-review';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { AppStoreService } from '@core/browser/app-store.service';
import { showAppReview } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';

/** Devices ask for a rating in their store, after a payment that went well. */
@Injectable({ providedIn: 'root' })
export class AppReviewService {
  private readonly configuration = inject(ConfigurationApiService);
  private readonly layout = inject(LayoutService);
  private readonly review = inject(StoreReview);
  private readonly store = inject(AppStoreService);
  private readonly tracking = inject(TrackingService);

  /** Never fails: the payment is done. */
  async reviewApp(): Promise<void> {
    if (this.layout.isPlatformBrowser() || showAppReview.get() !== 'true') return;
    const configuration = await this.configuration.checkAppUpdateVersion().catch(() => undefined);
    if (!configuration) return;
    if (!this.review.available || configuration.maintenance?.enable) {
      const rules = this.store.rulesOf(configuration);
      // Nobody who has just paid is told that a page is missing.
      if (!this.store.pageOf(rules)) return;
      await this.store.openPage(rules);
      this.tracking.segmentTrack('In app review launch review triggered', { isRatingSupported: false });
      return;
    }
    try {
      await this.review.request();
      // Whether the dialog showed, the system tells nobody.
      this.tracking.segmentTrack('In app review rating dialog status', { status: 'requested' });
    } catch (failure) {
      this.tracking.segmentTrack('In app review rating dialog error', { error: String(failure) });
    }
  }
}
