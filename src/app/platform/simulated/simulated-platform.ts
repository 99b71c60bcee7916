/*
 * Binds the app's platform services to simulated ones, so that the app runs in a browser. Most of
 * them are built around one shared `SimulatedDevice`: tests or the console change its fields, and
 * the services read those when the app calls them. Three bindings don't use it: Angular creates
 * `IndexedDbStore` itself, while `secureStore` and `nativeHttp` are constants that work with the
 * browser's session storage and `fetch`. `IncomingLinks` exposes the device's replaying subject
 * directly, so a late subscriber still receives the link that started the app.
 */
import type { Provider } from '@angular/core';
import { Auth0Device } from '../auth0-device';
import { BiometricPrompt } from '../biometric-prompt';
import { InAppBrowser, SystemBrowserSheet } from '../browsers';
import { DeviceInfo, LocationPermission, NetworkInfo } from '../device-info';
import { DeviceSettings } from '../device-settings';
import { DeviceShell } from '../device-shell';
import { FileStore } from '../file-store';
import { IncomingLinks } from '../incoming-links';
import { IndexedDbStore } from '../indexed-db-store';
import { KeyValueStore } from '../key-value-store';
import { LinkSharing } from '../link-sharing';
import { NativeHttp } from '../native-http';
import { NetworkTests } from '../network-tests';
import { EngagementSdk, SegmentNative, SurveySdk } from '../external-sdks';
import { PhotoAlbum } from '../photo-album';
import { BarcodeScanner, ContactsPicker } from '../pickers';
import { SecureStore } from '../secure-store';
import { SocialAccounts } from '../social-accounts';
import { StoreReview } from '../store-review';
import { TrackingPermission } from '../tracking-permission';
import { Uptime } from '../uptime';
import { engagementSdk, segmentNative } from './analytics';
import { auth0Device } from './auth0';
import { biometrics } from './biometrics';
import { browserSheet, inAppBrowser } from './browsers';
import { deviceInfo, locationPermission, networkInfo } from './device-info';
import { fileStore } from './files';
import { linkSharing } from './link-sharing';
import { nativeHttp } from './native-http';
import { storeReview, trackingPermission } from './permissions';
import { photoAlbum } from './photo-album';
import { barcodeScanner, contactsPicker } from './pickers';
import { secureStore } from './secure-store';
import { settingsPages } from './settings-pages';
import { deviceShell } from './shell';
import { SimulatedDevice } from './simulated-device';
import { socialAccounts } from './social-accounts';
import { speedTests } from './speed-tests';
import { surveySdk } from './survey';
import { uptime } from './uptime';

/**
 * Without an argument, this reuses `window.keldaDevice`, or creates a device and puts it there, so
 * that the console and the app control the same one. A second such call therefore shares the state
 * of the first, including its recorded calls. A device passed as an argument isn't put on
 * `window`. The factories run during this call and their services keep the device they were given:
 * changing its fields later affects them, but assigning another device to `window.keldaDevice`
 * doesn't.
 */
export const simulatedPlatform = (device = (window.keldaDevice ??= new SimulatedDevice())): Provider[] => [
  { provide: KeyValueStore, useClass: IndexedDbStore },
  { provide: DeviceInfo, useValue: deviceInfo(device) },
  { provide: NetworkInfo, useValue: networkInfo(device) },
  { provide: LocationPermission, useValue: locationPermission(device) },
  { provide: InAppBrowser, useValue: inAppBrowser(device) },
  { provide: SystemBrowserSheet, useValue: browserSheet(device) },
  { provide: SecureStore, useValue: secureStore },
  { provide: NativeHttp, useValue: nativeHttp },
  { provide: FileStore, useValue: fileStore(device) },
  { provide: PhotoAlbum, useValue: photoAlbum(device) },
  { provide: BiometricPrompt, useValue: biometrics(device) },
  { provide: IncomingLinks, useValue: { opened: device.links } satisfies IncomingLinks },
  { provide: DeviceShell, useValue: deviceShell(device) },
  { provide: LinkSharing, useValue: linkSharing(device) },
  { provide: ContactsPicker, useValue: contactsPicker(device) },
  { provide: BarcodeScanner, useValue: barcodeScanner(device) },
  { provide: DeviceSettings, useValue: settingsPages(device) },
  { provide: SocialAccounts, useValue: socialAccounts(device) },
  { provide: Auth0Device, useValue: auth0Device(device) },
  { provide: StoreReview, useValue: storeReview(device) },
  { provide: TrackingPermission, useValue: trackingPermission(device) },
  { provide: Uptime, useValue: uptime(device) },
  { provide: SegmentNative, useValue: segmentNative(device) },
  { provide: EngagementSdk, useValue: engagementSdk(device) },
  { provide: SurveySdk, useValue: surveySdk(device) },
  { provide: NetworkTests, useValue: speedTests(device) },
];
