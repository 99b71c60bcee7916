/*
 * Builds the providers of the device build by laying objects backed by Capacitor plugins over
 * those of the web platform. `devicePlatform` has to be awaited before the providers exist,
 * because it reads the device description and the network status up front, which lets the
 * synchronous methods answer from memory. The other objects call their plugins on demand and
 * translate the results into the app's own terms, such as undefined for a missing value or a
 * numeric code for a biometric refusal.
 */
import { Provider } from '@angular/core';
import { BiometricAuth, BiometryError, BiometryErrorType, BiometryType } from '@aparajita/capacitor-biometric-auth';
import { SecureStorage } from '@aparajita/capacitor-secure-storage';
import { App } from '@capacitor/app';
import { Browser } from '@capacitor/browser';
import { CapacitorHttp, HttpResponse, registerPlugin } from '@capacitor/core';
import { Device } from '@capacitor/device';
import { Directory, Filesystem } from '@capacitor/filesystem';
import { Geolocation } from '@capacitor/geolocation';
import { DefaultWebViewOptions, InAppBrowser as WebView } from '@capacitor/inappbrowser';
import { Network } from '@capacitor/network';
import { SplashScreen } from '@capacitor/splash-screen';
import { StatusBar, Style } from '@capacitor/status-bar';
import { Subject } from 'rxjs';
import { BiometricError, BiometricKind, BiometricPrompt } from './biometric-prompt';
import { BrowserOptions, InAppBrowser, OpenedBrowser, SystemBrowserSheet } from './browsers';
import { DeviceDescription, DeviceInfo, LocationPermission, NetworkInfo, locationStatus } from './device-info';
import { DeviceShell } from './device-shell';
import { FileStore } from './file-store';
import { NativeHttp, NativeHttpResponse } from './native-http';
import { NetworkTests } from './network-tests';
import { PhotoAlbum } from './photo-album';
import { PermissionRefused } from './pickers';
import { SecureStore } from './secure-store';
import { speedCheckerTests } from './speed-checker';
import { webPlatform } from './web';

/**
 * The device build. Facilities whose kits a deployment adds (analytics, engagement, survey, contacts, scanner,
 * link sharing, Auth0, Google and Facebook, settings pages) can do what a browser can until their plugin is
 * registered here. iOS keeps the photo album to plugins: until then images are among the app's files there.
 */
export async function devicePlatform(): Promise<Provider[]> {
  const [info, connection] = await Promise.all([Device.getInfo(), Network.getStatus()]);
  const description: DeviceDescription = {
    model: info.model,
    manufacturer: info.manufacturer,
    version: info.osVersion,
    platform: info.platform,
  };

  const changes = new Subject<void>();
  // Starts as the status read above and is replaced on each change. The functions of `networkInfo`
  // read this variable when called, so they return the latest status.
  let status = connection;
  await Network.addListener('networkStatusChange', (now) => {
    // Stored before the emission, so that a subscriber who asks `isOnline` at once gets the new
    // answer.
    status = now;
    changes.next();
  });
  const networkInfo: NetworkInfo = {
    changes,
    connectionType: () => status.connectionType,
    isOnline: () => status.connected,
  };

  // Angular uses the last provider of a token, so the web platform has to come first for the
  // device's objects to replace its own.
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
    ...speedTests(info.platform),
  ];
}

function speedTests(platform: string): Provider[] {
  const plugin = window.SpeedCheckerPlugin;
  // Without the plugin no provider is added, and the web platform's choice for `NetworkTests`
  // stands.
  return plugin ? [{ provide: NetworkTests, useValue: speedCheckerTests(plugin, () => platform) }] : [];
}

const locationPermission: LocationPermission = {
  status: async () => locationStatus((await Geolocation.checkPermissions()).location),
  async request() {
    // If no position can be had, this rejects and the permission request below isn't reached.
    await Geolocation.getCurrentPosition({ enableHighAccuracy: true });
    await Geolocation.requestPermissions({ permissions: ['location'] });
  },
};

const inAppBrowser: InAppBrowser = {
  open(url: string, options: BrowserOptions): OpenedBrowser {
    const loadStart = new Subject<string>();
    if (options.target === '_system') {
      void WebView.openInExternalBrowser({ url });
      // The app can't follow pages in another app. The stream is completed before it is returned,
      // so a subscriber gets the completion at once and no address.
      loadStart.complete();
      return { loadStart, close: () => undefined };
    }
    const listeners = Promise.all([
      WebView.addListener('browserPageNavigationCompleted', (page) => loadStart.next(page.url ?? '')),
      WebView.addListener('browserClosed', () => loadStart.complete()),
    ]);
    // The page opens only after both listeners are registered, otherwise its first events could be
    // missed.
    void listeners.then(() =>
      WebView.openInWebView({
        url,
        options: { ...DefaultWebViewOptions, showToolbar: options.toolbar, showURL: false },
      }),
    );
    // Both listeners are removed once the stream completes. Left in place, they would go on
    // receiving the events of browsers opened later.
    loadStart.subscribe({
      complete: async () => (await listeners).forEach((listener) => void listener.remove()),
    });
    // Closing doesn't complete `loadStart` directly. That is left to the "browserClosed" event,
    // which also leads to the clean-up above.
    return { loadStart, close: () => void WebView.close() };
  },
};

const browserSheet: SystemBrowserSheet = {
  available: async () => true,
  async open(url) {
    await new Promise<void>((loaded) => {
      // The listener is in place before the page opens, so that a fast load isn't missed.
      void Browser.addListener('browserPageLoaded', loaded).then(() => Browser.open({ url }));
    });
    // Removes the listeners of the whole `Browser` plugin, including any registered elsewhere.
    await Browser.removeAllListeners();
  },
  hide: () => Browser.close(),
};

const secureStore: SecureStore = {
  available: true,
  // The plugin answers null for an unknown key, which becomes undefined here.
  get: async (key) => ((await SecureStorage.get(key)) as string | null) ?? undefined,
  set: (key, value) => SecureStorage.set(key, value),
  remove: async (key) => {
    await SecureStorage.remove(key);
  },
};

const nativeHttp: NativeHttp = {
  get: (url, headers) => CapacitorHttp.get({ url, headers, responseType: 'text' }).then(asNativeResponse),
  post: (url, data, headers) => CapacitorHttp.post({ url, data, headers, responseType: 'text' }).then(asNativeResponse),
};

/**
 * The plugin resolves for error statuses too, so they are turned into rejections here. A 404 is
 * thrown with its body in `error`, while a 204 is returned with its body in `data`.
 */
function asNativeResponse({ status, headers, url, data }: HttpResponse): NativeHttpResponse {
  // A body that arrives already parsed is turned back into text: an object with `a` set to 1
  // becomes '{"a":1}'.
  const text = typeof data === 'string' ? data : JSON.stringify(data);
  if (status >= 400) throw { status, headers, url, error: text } satisfies NativeHttpResponse;
  return { status, headers, url, data: text };
}

/** The part that the app needs of `@capacitor/file-viewer`. */
const fileViewer = registerPlugin<{ openDocumentFromLocalPath(file: { path: string }): Promise<void> }>('FileViewer');

const fileStore: FileStore = {
  async saveDownload(name, contents) {
    const data = await base64(contents);
    // No encoding is given, so the plugin takes `data` as base64 and writes the decoded bytes.
    // `recursive` creates the folder if it is missing.
    await Filesystem.writeFile({
      path: `Download/${name}`,
      directory: Directory.ExternalStorage,
      data,
      recursive: true,
    });
  },
  async open(name, contents) {
    const data = await base64(contents);
    // The viewer needs a file on the device, so the contents go to the cache first. Opening
    // another file of the same name overwrites it.
    const { uri } = await Filesystem.writeFile({ path: name, directory: Directory.Cache, data });
    await fileViewer.openDocumentFromLocalPath({ path: uri });
  },
};

const photoAlbum: PhotoAlbum = {
  async save(name, image) {
    const { publicStorage } = await Filesystem.requestPermissions();
    // Only an outright "denied" stops here, before the image is read. With another status the
    // write is attempted.
    if (publicStorage === 'denied') throw new PermissionRefused();
    await Filesystem.writeFile({
      path: `Pictures/kelda/${name}`,
      directory: Directory.ExternalStorage,
      data: await base64(image),
      recursive: true,
    });
  },
};

function base64(contents: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    // The reader yields a data URL, of which only the part after the comma is base64.
    // "data:text/plain;base64,SGk=" gives "SGk=".
    reader.onload = () => resolve(String(reader.result).split(',', 2)[1]);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(contents);
  });
}

/**
 * Types without an entry, such as iris recognition, are reported by `kind` as "biometric".
 */
const kinds: Partial<Record<BiometryType, BiometricKind>> = {
  [BiometryType.touchId]: 'finger',
  [BiometryType.fingerprintAuthentication]: 'finger',
  [BiometryType.faceId]: 'face',
  [BiometryType.faceAuthentication]: 'face',
};

/** The codes by which the app tells refusals apart. */
const refusals: Partial<Record<BiometryErrorType, number>> = {
  [BiometryErrorType.userCancel]: -108,
  [BiometryErrorType.userFallback]: -109,
  [BiometryErrorType.authenticationFailed]: -102,
  [BiometryErrorType.biometryNotEnrolled]: -106,
};
/**
 * Stands for failures that have no entry above, such as a lockout, and for errors that don't come
 * from the plugin.
 */
const unknownRefusal = -100;

const biometrics: BiometricPrompt = {
  async kind() {
    const { isAvailable, biometryType, code } = await BiometricAuth.checkBiometry();
    if (isAvailable) return kinds[biometryType] ?? 'biometric';
    // The code is looked at only when biometrics are unavailable. Reasons other than missing
    // enrolment count as having none.
    return code === BiometryErrorType.biometryNotEnrolled ? 'notSetUp' : undefined;
  },
  async confirm(texts) {
    try {
      // The device's own PIN, pattern or passcode is accepted too, so success doesn't prove that
      // biometrics were used.
      await BiometricAuth.authenticate({
        androidTitle: texts.title,
        reason: texts.description,
        iosFallbackTitle: texts.fallbackButton,
        cancelTitle: texts.cancelButton,
        allowDeviceCredential: true,
      });
    } catch (failure) {
      const code = failure instanceof BiometryError ? refusals[failure.code] : undefined;
      // Callers get a `BiometricError` whatever failed: a cancelled prompt gives -108, a lockout
      // -100.
      throw new BiometricError(code ?? unknownRefusal);
    }
  },
};

const deviceShell: DeviceShell = {
  hideSplash: () => void SplashScreen.hide(),
  // Capacitor names the style after the background: `Style.Dark` gives light text for a dark one.
  useLightStatusBar: () => void StatusBar.setStyle({ style: Style.Dark }),
  separateStatusBar: (colour) => {
    void StatusBar.setOverlaysWebView({ overlay: false });
    void StatusBar.setBackgroundColor({ color: colour });
  },
  exitApp: () => void App.exitApp(),
};
