import { InAppReview } from '@capacitor-community/in-app-review';
import { AppTrackingTransparency } from 'capacitor-plugin-app-tracking-transparency';
import { StoreReview } from '../store-review';
import { TrackingPermission } from '../tracking-permission';

export const storeReview: StoreReview = {
  available: true,
  request: () => InAppReview.requestReview(),
};

export const trackingPermission: TrackingPermission = {
  async request() {
    const { status } = await AppTrackingTransparency.getStatus();
    if (status === 'notDetermined') await AppTrackingTransparency.requestPermission();
  },
};
