/*
 * Reports the description, connection and location permission from the device's fields, read at
 * each call, so that a change from the console shows in the next answer.
 */
import { type DeviceInfo, type LocationPermission, type NetworkInfo, locationStatus } from '../device-info';
import { PermissionRefused } from '../pickers';
import type { SimulatedDevice } from './simulated-device';

export const deviceInfo = (device: SimulatedDevice): DeviceInfo => ({ describe: () => device.description });

export const networkInfo = (device: SimulatedDevice): NetworkInfo => ({
  changes: device.connectionChanges.asObservable(),
  connectionType: () => device.connectionType,
  // Type "none" simulates being offline in an online browser, but "wifi" can't make an offline
  // browser count as online.
  isOnline: () => device.connectionType !== 'none' && navigator.onLine,
});

export const locationPermission = (device: SimulatedDevice): LocationPermission => ({
  status: async () => locationStatus(device.locationPermission),
  async request() {
    device.note('location', 'request');
    // Stored before the refusal is thrown, so that `status` reports the denial afterwards.
    device.locationPermission = device.locationAnswer;
    if (device.locationAnswer === 'DENIED') throw new PermissionRefused();
  },
});
