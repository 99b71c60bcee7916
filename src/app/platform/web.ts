/*
 * Tells Angular's injector which class answers for each platform interface when the app runs in a
 * browser. The rest of the app injects the abstract classes as tokens, and `webPlatform` at the
 * end maps each of them to a class. A few of these classes translate calls to web APIs such as the
 * clipboard, the permissions or the contact picker. The others answer with fixed values: false,
 * undefined or an empty stream where a caller can carry on without the feature, and a rejection
 * where it would wait for a result.
 */
import { Injectable, Provider } from '@angular/core';
import { EMPTY, Observable, fromEvent, map, merge, throwError } from 'rxjs';
import { Auth0Device, DeviceSignIn } from './auth0-device';
import { BiometricError, BiometricPrompt } from './biometric-prompt';
import { BrowserOptions, InAppBrowser, OpenedBrowser, SystemBrowserSheet } from './browsers';
import { DeviceDescription, DeviceInfo, LocationPermission, NetworkInfo, locationStatus } from './device-info';
import { DeviceSettings } from './device-settings';
import { DeviceShell } from './device-shell';
import { openEmptyWindow } from './empty-window';
import { FileStore } from './file-store';
import { IncomingLinks } from './incoming-links';
import { IndexedDbStore } from './indexed-db-store';
import { KeyValueStore } from './key-value-store';
import { LinkSharing } from './link-sharing';
import { NativeHttp, NativeHttpResponse } from './native-http';
import { NetworkTests } from './network-tests';
import { SegmentNative, SurveySdk } from './external-sdks';
import { PhotoAlbum } from './photo-album';
import { BarcodeScanner, ContactsPicker, PickedContact } from './pickers';
import { SecureStore } from './secure-store';
import { SocialAccount, SocialAccounts } from './social-accounts';
import { StoreReview } from './store-review';
import { TrackingPermission } from './tracking-permission';
import { Uptime } from './uptime';

/**
 * Device features in a browser. If a browser doesn't have a feature, its methods reject or do nothing, as each
 * interface describes.
 */

@Injectable()
class WebNetworkInfo implements NetworkInfo {
  /**
   * Emits without a value and only when the state changes, so a subscriber has to call
   * `isOnline()` for the new state and also once for the state at the start.
   */
  readonly changes: Observable<void> = merge(fromEvent(window, 'online'), fromEvent(window, 'offline')).pipe(
    map(() => undefined),
  );

  /**
   * Not every browser has `navigator.connection`, and TypeScript's own types may lack it. That is
   * why the cast declares each part optional. Undefined means that the type is unknown, not that
   * the phone is offline.
   */
  connectionType(): string | undefined {
    return (navigator as { connection?: { type?: string } }).connection?.type;
  }

  /**
   * True only means that the device has some network connection. A request can still fail while
   * this returns true.
   */
  isOnline(): boolean {
    return navigator.onLine;
  }
}

@Injectable()
class NoDeviceInfo implements DeviceInfo {
  describe(): DeviceDescription | undefined {
    return undefined;
  }
}

@Injectable()
class WebLocationPermission implements LocationPermission {
  /**
   * The query only reads the state, which is "granted", "denied" or "prompt". It doesn't open the
   * browser's dialog.
   */
  async status(): Promise<string> {
    return locationStatus((await navigator.permissions.query({ name: 'geolocation' })).state);
  }

  request = () => Promise.reject(new Error('The web build needs no location'));
}

@Injectable()
class BrowserWindow implements InAppBrowser {
  /** Opens a page in a new window or, if the browser blocks new windows, in place of the app. */
  open(url: string, { target }: BrowserOptions): OpenedBrowser {
    // Addresses of other apps, such as "tel:", need no window. It would stay empty.
    const isPage = new URL(url, document.baseURI).protocol.startsWith('http');
    // `startsWith('http')` covers "http:" and "https:". A relative address such as "/help" also
    // counts as a page, because it is resolved against the base address of the document. "tel:123"
    // doesn't, so `opened` is null and the next line gives the address to the app's own window.
    const opened = isPage && target !== '_self' ? openEmptyWindow() : null;
    (opened ?? window).location.assign(url);
    // The caller can't follow or close the page: `loadStart` completes at once without an event,
    // and `close` does nothing.
    return { loadStart: EMPTY, close: () => undefined };
  }
}

@Injectable()
class NoBrowserSheet implements SystemBrowserSheet {
  available = async () => false;
  open = () => Promise.reject(new Error('There is no browser sheet on the web'));
  hide = async () => undefined;
}

@Injectable()
class NoSecureStore implements SecureStore {
  /**
   * `set` resolves although it drops the value, and a later `get` answers as if nothing had been
   * stored. Only `available` tells a caller that values aren't kept.
   */
  readonly available = false;
  get = async () => undefined;
  set = async () => undefined;
  remove = async () => undefined;
}

@Injectable()
class NoNativeHttp implements NativeHttp {
  /**
   * Rejects with an object that has a status, not with an `Error`. Code that handles the failure
   * can read `status`, but finds no `message`.
   */
  get = (): Promise<NativeHttpResponse> => Promise.reject({ status: 0 });
  post = (): Promise<NativeHttpResponse> => Promise.reject({ status: 0 });
}

@Injectable()
class NoPhotoAlbum implements PhotoAlbum {
  save = () => Promise.reject(new Error('A browser has downloads in its place'));
}

@Injectable()
class NoFileStore implements FileStore {
  saveDownload = () => Promise.reject(new Error('The browser saves its downloads itself'));
  open = () => Promise.reject(new Error('The browser shows files itself'));
  /**
   * Resolves, unlike the other two methods: `open` never succeeds here, so there is nothing to
   * forget.
   */
  forgetOpened = async () => undefined;
}

@Injectable()
class ClipboardSharing implements LinkSharing {
  /**
   * Takes a promise so that the copying can start while the link is still being fetched. Some
   * browsers only allow it directly after the user's press, and waiting for the link first could
   * use up that time. If the link itself fails, the `await` in the catch block throws its failure
   * to the caller.
   */
  async share(link: Promise<string>): Promise<void> {
    try {
      // The type of the blob has to match the key under which the `ClipboardItem` holds it.
      const text = link.then((url) => new Blob([url], { type: 'text/plain' }));
      await navigator.clipboard.write([new ClipboardItem({ 'text/plain': text })]);
    } catch {
      // Older browsers only copy a text that has already arrived.
      await navigator.clipboard.writeText(await link);
    }
  }

  /**
   * Resolves both after sharing and after the user closes the sheet, so a caller can't conclude
   * from it that the file was shared.
   */
  shareFile = (file: File) =>
    navigator.share({ files: [file] }).catch((failure: Error) => {
      // Don't report a failure if the user has only closed the share sheet.
      if (failure.name !== 'AbortError') throw failure;
    });
}

@Injectable()
class NoBiometrics implements BiometricPrompt {
  kind = async () => undefined;
  confirm = () => Promise.reject(new BiometricError(-106));
}

/**
 * The part of the browsers' Contact Picker API that is used here. Each property is a list, because
 * a contact can have several names and numbers.
 */
interface ContactsApi {
  select(properties: ['name', 'tel']): Promise<{ name?: string[]; tel?: string[] }[]>;
}

@Injectable()
class WebContacts implements ContactsPicker {
  /**
   * Returns undefined both if the browser has no contact picker and if the user picks nobody. A
   * contact with the name "Ana" and the numbers "123" and "456" becomes `displayName` "Ana" and
   * `phoneNumbers` [{ value: "123" }, { value: "456" }].
   */
  async pick(): Promise<PickedContact | undefined> {
    const contacts = (navigator as { contacts?: ContactsApi }).contacts;
    // Without the option for multiple contacts, the picker returns at most one. An empty list
    // leaves `contact` undefined, and so does the missing API by way of `?? []`.
    const [contact] = (await contacts?.select(['name', 'tel'])) ?? [];
    return contact && { displayName: contact.name?.[0], phoneNumbers: (contact.tel ?? []).map((value) => ({ value })) };
  }
}

@Injectable()
class NoScanner implements BarcodeScanner {
  scan = async () => undefined;
}

@Injectable()
class NoNetworkTests implements NetworkTests {
  readonly available = false;
  setBackgroundTests = () => undefined;
  setSubscriber = () => undefined;
  /**
   * The error arrives through the observable when someone subscribes. The call itself doesn't
   * throw, so a `try` around it catches nothing.
   */
  startTest = () => throwError(() => new Error('The plugin for speed tests is missing'));
}

@Injectable()
class NoSegmentPlugin implements SegmentNative {
  readonly available = false;
  track = () => undefined;
  page = () => undefined;
  identify = () => undefined;
  reset = () => undefined;
  anonymousId = async () => undefined;
  coolMethod = async () => false;
  /**
   * Resolves with a text instead of rejecting, so a caller has to look at the value to notice the
   * refusal.
   */
  camera = async () => 'CAMERA PERMISSION DENIED';
}

@Injectable()
class NoSurveySdk implements SurveySdk {
  readonly available = false;
  start = () => undefined;
  setParameter = () => undefined;
  /**
   * The only method here that reports the missing plugin. `start` and `setParameter` pass
   * silently, so code that prepares a survey needs no check of its own.
   */
  showForm = () => Promise.reject(new Error('The survey plugin is missing'));
}

@Injectable()
class NoIncomingLinks implements IncomingLinks {
  /**
   * Completes at once without a link.
   */
  readonly opened = EMPTY;
}

@Injectable()
class NoDeviceShell implements DeviceShell {
  hideSplash = () => undefined;
  useLightStatusBar = () => undefined;
  separateStatusBar = () => undefined;
  exitApp = () => undefined;
}

@Injectable()
class NoAuth0Device implements Auth0Device {
  authorize = (): Promise<DeviceSignIn> => Promise.reject(new Error('The web build signs in by redirect'));
}

@Injectable()
class NoStoreReview implements StoreReview {
  readonly available = false;
  request = async () => undefined;
}

@Injectable()
class NoTrackingPermission implements TrackingPermission {
  request = async () => undefined;
}

@Injectable()
class NoUptime implements Uptime {
  /**
   * Undefined is the interface's answer for a missing clock, so callers can't measure time with it
   * in a browser.
   */
  now = async () => undefined;
}

@Injectable()
class NoDeviceSettings implements DeviceSettings {
  open = async () => false;
}

@Injectable()
class NoSocialAccounts implements SocialAccounts {
  readonly available = false;
  signIn = (): Promise<SocialAccount> => Promise.reject(new Error('Google and Facebook can not be asked here'));
  signOut = async () => undefined;
}

/**
 * The compiler doesn't check that a class fits its token here. That check comes from the
 * `implements` clause of each class, so keep it when adding one. An interface without an entry
 * only fails at run time, when something injects it.
 */
export const webPlatform: Provider[] = [
  { provide: KeyValueStore, useClass: IndexedDbStore },
  { provide: NetworkInfo, useClass: WebNetworkInfo },
  { provide: DeviceInfo, useClass: NoDeviceInfo },
  { provide: LocationPermission, useClass: WebLocationPermission },
  { provide: InAppBrowser, useClass: BrowserWindow },
  { provide: SystemBrowserSheet, useClass: NoBrowserSheet },
  { provide: SecureStore, useClass: NoSecureStore },
  { provide: NativeHttp, useClass: NoNativeHttp },
  { provide: FileStore, useClass: NoFileStore },
  { provide: PhotoAlbum, useClass: NoPhotoAlbum },
  { provide: LinkSharing, useClass: ClipboardSharing },
  { provide: BiometricPrompt, useClass: NoBiometrics },
  { provide: ContactsPicker, useClass: WebContacts },
  { provide: BarcodeScanner, useClass: NoScanner },
  { provide: NetworkTests, useClass: NoNetworkTests },
  { provide: SegmentNative, useClass: NoSegmentPlugin },
  { provide: SurveySdk, useClass: NoSurveySdk },
  { provide: IncomingLinks, useClass: NoIncomingLinks },
  { provide: DeviceShell, useClass: NoDeviceShell },
  { provide: Auth0Device, useClass: NoAuth0Device },
  { provide: DeviceSettings, useClass: NoDeviceSettings },
  { provide: SocialAccounts, useClass: NoSocialAccounts },
  { provide: StoreReview, useClass: NoStoreReview },
  { provide: TrackingPermission, useClass: NoTrackingPermission },
  { provide: Uptime, useClass: NoUptime },
];
