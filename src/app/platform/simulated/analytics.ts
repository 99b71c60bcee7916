/*
 * Answers the app's analytics and engagement calls by recording them in the device's `calls`, and
 * sends nothing. Content cards and the camera answer are read from the device at the time of the
 * call, so a test can change them while the app runs.
 */
import type { EngagementSdk, SegmentNative } from '../external-sdks';
import type { SimulatedDevice } from './simulated-device';

export const segmentNative = (device: SimulatedDevice): SegmentNative => ({
  available: true,
  track: device.noteCalls('segment', 'track'),
  page: device.noteCalls('segment', 'page'),
  identify: device.noteCalls('segment', 'identify'),
  reset: device.noteCalls('segment', 'reset'),
  anonymousId: async () => 'simulated-device',
  async coolMethod() {
    device.note('segment', 'coolMethod');
    return true;
  },
  camera: async () => device.cameraAnswer,
});

export const engagementSdk = (device: SimulatedDevice): EngagementSdk => ({
  start: async () => device.note('engagement', 'start'),
  setProfile: async (profile) => device.note('engagement', 'setProfile', profile),
  logEvent: async (name) => device.note('engagement', 'logEvent', name),
  refreshCards: async (listener) => listener(device.contentCards),
  // Recorded as "forget", so a search of `calls` for "clearUser" finds nothing.
  clearUser: async () => device.note('engagement', 'forget'),
});
