/*
 * Connects the app's platform interfaces with their implementations for the phone, as one list of
 * Angular providers. `devicePlatform` first fetches the description and the connection state,
 * because the app reads both synchronously later, and then builds the list on top of the web
 * build's providers. What the phone can't offer is left out of the list, so that a provider of the
 * web build stays in force. The caller has to await the list before it can start the app with it.
 */
import { Provider } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Auth0Device } from '../auth0-device';
import { BiometricPrompt } from '../biometric-prompt';
import { InAppBrowser, SystemBrowserSheet } from '../browsers';
import { DeviceInfo, LocationPermission, NetworkInfo } from '../device-info';
import { DeviceSettings } from '../device-settings';
import { DeviceShell } from '../device-shell';
import { IncomingLinks } from '../incoming-links';
import { FileStore } from '../file-store';
import { LinkSharing } from '../link-sharing';
import { NativeHttp } from '../native-http';
import { NetworkTests } from '../network-tests';
import { SegmentNative, SurveySdk } from '../external-sdks';
import { PhotoAlbum } from '../photo-album';
import { BarcodeScanner, ContactsPicker } from '../pickers';
import { SecureStore } from '../secure-store';
import { SocialAccounts } from '../social-accounts';
import { speedCheckerTests } from '../speed-checker';
import { StoreReview } from '../store-review';
import { TrackingPermission } from '../tracking-permission';
import { Uptime } from '../uptime';
import { webPlatform } from '../web';
import { segmentNative } from './analytics';
import { answerOrUndefined } from './answers';
import { auth0Device } from './auth0';
import { biometrics } from './biometrics';
import { browserSheet, inAppBrowser } from './browsers';
import { describeDevice, followNetwork, locationPermission } from './device-info';
import { fileStore } from './files';
import { linkSharing } from './link-sharing';
import { nativeHttp } from './native-http';
import { storeReview, trackingPermission } from './permissions';
import { photoAlbum } from './photo-album';
import { barcodeScanner, contactsPicker } from './pickers';
import { secureStore } from './secure-store';
import { incomingLinks } from './links';
import { settingsPages } from './settings-pages';
import { deviceShell } from './shell';
import { socialAccounts } from './social-accounts';
import { surveySdk } from './survey';
import { uptime } from './uptime';

/**
 * Returns the providers of the device build. The plugins for surveys, speed tests and analytics aren't in any package
 * registry: a deployment adds them and registers each under a fixed name. If a plugin is missing, the app does only
 * what a browser can.
 */
export async function devicePlatform(): Promise<Provider[]> {
  // If a plugin doesn't answer, the app starts without its data. The state of the connection then comes from the web
  // view.
  const ifAnswered = <T>(answer: Promise<T>) => answerOrUndefined(answer).catch(() => undefined);
  // Both questions run side by side, so the start is delayed by about two seconds at most, not
  // four. A rejection and a silence both become undefined, so one failing plugin can't spoil the
  // other's answer or stop the start.
  const [description, network] = await Promise.all([ifAnswered(describeDevice()), ifAnswered(followNetwork())]);
  // The order matters: Angular uses the last provider of a token, so the web providers must come
  // first. With `webPlatform` at the end, its entries would replace those for the phone. For the
  // same reason a missing `network` adds no entry at all, since an entry with the value undefined
  // would hide the earlier one.
  return [
    ...webPlatform,
    { provide: DeviceInfo, useValue: { describe: () => description } satisfies DeviceInfo },
    ...(network ? [{ provide: NetworkInfo, useValue: network }] : []),
    { provide: LocationPermission, useValue: locationPermission },
    { provide: InAppBrowser, useValue: inAppBrowser },
    { provide: SystemBrowserSheet, useValue: browserSheet },
    { provide: SecureStore, useValue: secureStore },
    { provide: NativeHttp, useValue: nativeHttp },
    { provide: FileStore, useValue: fileStore },
    { provide: PhotoAlbum, useValue: photoAlbum },
    { provide: BiometricPrompt, useValue: biometrics },
    { provide: IncomingLinks, useValue: incomingLinks },
    { provide: DeviceShell, useValue: deviceShell },
    { provide: LinkSharing, useValue: linkSharing },
    { provide: ContactsPicker, useValue: contactsPicker },
    { provide: BarcodeScanner, useValue: barcodeScanner },
    { provide: DeviceSettings, useValue: settingsPages },
    { provide: SocialAccounts, useValue: socialAccounts },
    { provide: Auth0Device, useValue: auth0Device },
    { provide: StoreReview, useValue: storeReview },
    { provide: TrackingPermission, useValue: trackingPermission },
    { provide: Uptime, useValue: uptime },
    { provide: SegmentNative, useFactory: segmentNative },
    { provide: SurveySdk, useFactory: surveySdk },
    ...speedTests(),
  ];
}

/**
 * Returns a list rather than a single provider, so that the caller can spread it and a missing
 * plugin simply adds nothing.
 */
function speedTests(): Provider[] {
  // This is read while `devicePlatform` builds its list, after the first answers have come or
  // timed out. A plugin that registers itself on `window` later isn't noticed.
  const plugin = window.SpeedCheckerPlugin;
  return plugin ? [{ provide: NetworkTests, useValue: speedCheckerTests(plugin, () => Capacitor.getPlatform()) }] : [];
}
