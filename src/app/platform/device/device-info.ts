/*
 * Answers questions about the phone, its connection and the location permission from Capacitor's
 * plugins. The description and the connection are fetched once at the start, whereas the
 * permission is asked for anew at each call.
 */
import { Device } from '@capacitor/device';
import { Geolocation } from '@capacitor/geolocation';
import { Network } from '@capacitor/network';
import { Subject } from 'rxjs';
import { DeviceDescription, LocationPermission, NetworkInfo, locationStatus } from '../device-info';
import { answerOrUndefined } from './answers';

export async function describeDevice(): Promise<DeviceDescription> {
  const { model, manufacturer, osVersion, platform } = await Device.getInfo();
  return { model, manufacturer, version: osVersion, platform };
}

/**
 * Keeps the latest state of the network connection, so that `NetworkInfo` can return it at once. The plugin itself
 * answers asynchronously.
 */
export async function followNetwork(): Promise<NetworkInfo> {
  const changes = new Subject<void>();
  let status = await Network.getStatus();
  await Network.addListener('networkStatusChange', (now) => {
    // Store the new state before announcing it, so that a subscriber who calls `isOnline` at once
    // doesn't get the old one.
    status = now;
    changes.next();
  });
  return { changes, connectionType: () => status.connectionType, isOnline: () => status.connected };
}

export const locationPermission: LocationPermission = {
  async status() {
    const permissions = await answerOrUndefined(Geolocation.checkPermissions());
    // Silence for two seconds ends here too: reject, because no status can be derived from it.
    if (!permissions) throw new Error('The phone does not tell');
    return locationStatus(permissions.location);
  },
  // Asking for a position makes the system ask for the permission. The position is dropped, and a
  // refusal reaches the caller as a rejection.
  async request() {
    await Geolocation.getCurrentPosition({ enableHighAccuracy: true });
  },
};
