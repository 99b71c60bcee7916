import { Provider } from '@angular/core';
import { BiometricPrompt } from '../biometric-prompt';
import { InAppBrowser, SystemBrowserSheet } from '../browsers';
import { DeviceInfo, LocationPermission, NetworkInfo } from '../device-info';
import { DeviceShell } from '../device-shell';
import { FileStore } from '../file-store';
import { NativeHttp } from '../native-http';
import { NetworkTests } from '../network-tests';
import { PhotoAlbum } from '../photo-album';
import { SecureStore } from '../secure-store';
import { speedCheckerTests } from '../speed-checker';
import { webPlatform } from '../web';
import { biometrics } from './biometrics';
import { browserSheet, inAppBrowser } from './browsers';
import { describeDevice, followNetwork, locationPermission } from './device-info';
import { fileStore, photoAlbum } from './files';
import { nativeHttp } from './native-http';
import { secureStore } from './secure-store';
import { deviceShell } from './shell';

/**
 * The device build. Facilities whose kits a deployment adds (analytics, engagement, survey, contacts, scanner,
 * link sharing, Auth0, Google and Facebook, settings pages) can do what a browser can until their plugin is
 * registered here. iOS keeps the photo album to plugins: until then images are among the app's files there.
 */
export async function devicePlatform(): Promise<Provider[]> {
  const [description, networkInfo] = await Promise.all([describeDevice(), followNetwork()]);
  return [
    ...webPlatform,
    { provide: DeviceInfo, useValue: { describe: () => description } satisfies DeviceInfo },
    { provide: NetworkInfo, useValue: networkInfo },
    { provide: LocationPermission, useValue: locationPermission },
    { provide: InAppBrowser, useValue: inAppBrowser },
    { provide: SystemBrowserSheet, useValue: browserSheet },
    { provide: SecureStore, useValue: secureStore },
    { provide: NativeHttp, useValue: nativeHttp },
    { provide: FileStore, useValue: fileStore },
    { provide: PhotoAlbum, useValue: photoAlbum },
    { provide: BiometricPrompt, useValue: biometrics },
    { provide: DeviceShell, useValue: deviceShell },
    ...speedTests(description.platform),
  ];
}

function speedTests(platform: string): Provider[] {
  const plugin = window.SpeedCheckerPlugin;
  return plugin ? [{ provide: NetworkTests, useValue: speedCheckerTests(plugin, () => platform) }] : [];
}
