/*
 * Passes requests for a store review and for tracking on to their plugins.
 */
import { InAppReview } from '@capacitor-community/in-app-review';
import { AppTrackingTransparency } from 'capacitor-plugin-app-tracking-transparency';
import { StoreReview } from '../store-review';
import { TrackingPermission } from '../tracking-permission';
import { isBuiltIn } from './answers';

/**
 * Availability is determined once, when the module loads.
 */
export const storeReview: StoreReview = {
  available: isBuiltIn('InAppReview'),
  request: () => InAppReview.requestReview(),
};

export const trackingPermission: TrackingPermission = {
  async request() {
    const { status } = await AppTrackingTransparency.getStatus();
    // Ask only while the user hasn't decided; after that, the method resolves without showing
    // anything.
    if (status === 'notDetermined') await AppTrackingTransparency.requestPermission();
  },
};
