/*
 * Records requests for a store review and for tracking permission. Both resolve at once without a
 * value, so the app learns no outcome from them.
 */
import type { StoreReview } from '../store-review';
import type { TrackingPermission } from '../tracking-permission';
import type { SimulatedDevice } from './simulated-device';

export const storeReview = (device: SimulatedDevice): StoreReview => ({
  available: true,
  request: async () => device.note('store', 'review'),
});

export const trackingPermission = (device: SimulatedDevice): TrackingPermission => ({
  request: async () => device.note('tracking', 'request'),
});
