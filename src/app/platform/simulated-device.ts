/*
 * Builds providers for the platform's interfaces that answer from the fields of one
 * `SimulatedDevice`. A test or the console sets these fields, the app uses the provided objects,
 * and many of its calls are noted in `calls`. Fields are read when a call arrives, so a change
 * takes effect without building the providers again. Records, secrets and HTTP requests are
 * handled by the browser itself: its database, its session storage and `fetch`. Pause, resume and
 * the back key reach the app as events on `document`.
 */
import { Provider } from '@angular/core';
import { Observable, ReplaySubject, Subject } from 'rxjs';
import { Auth0Device, DeviceSignIn } from './auth0-device';
import { BiometricError, BiometricKind, BiometricPrompt } from './biometric-prompt';
import { BrowserOptions, InAppBrowser, SystemBrowserSheet } from './browsers';
import { DeviceDescription, DeviceInfo, LocationPermission, NetworkInfo, locationStatus } from './device-info';
import { DeviceSettings } from './device-settings';
import { DeviceShell } from './device-shell';
import { FileStore } from './file-store';
import { IncomingLinks } from './incoming-links';
import { IndexedDbStore } from './indexed-db-store';
import { KeyValueStore } from './key-value-store';
import { LinkSharing } from './link-sharing';
import { NativeHttp, NativeHttpResponse } from './native-http';
import { NetworkTests } from './network-tests';
import { ContentCard, EngagementKit, SegmentNative, SurveyKit } from './outside-kits';
import { PhotoAlbum } from './photo-album';
import { BarcodeScanner, ContactsPicker, PermissionRefused, PickedContact } from './pickers';
import { SecureStore } from './secure-store';
import { SocialAccount, SocialAccounts } from './social-accounts';
import { SpeedCheckerPlugin, SpeedCheckerResult, speedCheckerTests } from './speed-checker';
import { StoreReview } from './store-review';
import { TrackingPermission } from './tracking-permission';

/**
 * A device to script from a test or the browser's console (`keldaDevice`), so that every device flow can be
 * walked without one. What the app does to it stands in `calls`, in order.
 */
export class SimulatedDevice {
  /**
   * Arguments are kept by reference: an object that the app changes after the call shows its later
   * state here.
   */
  readonly calls: { facility: string; call: string; args: unknown[] }[] = [];

  /**
   * `platform` also sets the scale of the speed test's progress, and can be changed between tests.
   */
  description: DeviceDescription = { model: 'K1', manufacturer: 'Simulada', version: '14', platform: 'android' };
  /**
   * "none" means offline. Use `setConnection` to change it while the app runs, because a plain
   * assignment notifies nobody.
   */
  connectionType = 'wifi';
  /** "PROMPT" until the system has asked; what the user then answers follows. */
  locationPermission = 'GRANTED';
  /**
   * `request` copies this into `locationPermission`.
   */
  locationAnswer: 'GRANTED' | 'DENIED' = 'GRANTED';
  /** How the next speed tests end; a code is a failure, and "never" leaves them under way. */
  speedTest: SpeedCheckerResult | number | string = {
    uploadSpeed: 12.345,
    downloadSpeed: 45.678,
    packetLoss: 0,
    ping: 23.456,
    jitter: 4.9,
    server: 'Bogotá',
    connectionType: '4G',
  };

  biometricKind: BiometricKind | 'notSetUp' | undefined = 'finger';
  /** The code with which the next prompts are refused; nothing lets them pass. */
  biometricRefusal: number | undefined;

  /** "refused" stands for a permission that the user denies. */
  contact: PickedContact | 'refused' | undefined = { displayName: 'Ana', phoneNumbers: [{ value: '88887777' }] };
  /**
   * Undefined stands for a user who cancels the scan.
   */
  barcode: string | 'refused' | undefined = '1234567890';
  cameraAnswer = 'CAMERA PERMISSION GRANTED';
  /**
   * `refreshCards` hands over this very array, once per call. A listener learns of a replaced
   * array only at the next refresh.
   */
  contentCards: ContentCard[] = [];
  /** What an Auth0 sign-in on the device gives; nothing means that the user leaves it. */
  signIn: DeviceSignIn | undefined;

  /** The user lets the app write to the photo album. */
  opensPhotoAlbum = true;

  /** What Google and Facebook answer: the account that the user picks there, or how else it ends. */
  socialAccount: SocialAccount | 'cancelled' | 'refused' | 'silent' = { email: 'ana@kelda.test', token: 'simulated' };

  /** Ends as an in-app page would: by starting to load this address. */
  readonly loadStart = new Subject<string>();
  /**
   * Carries no value: listeners ask `connectionType` or `isOnline` for the new state.
   */
  readonly connectionChanges = new Subject<void>();

  /** With the one that started the app: the address at which the page was opened. */
  readonly links = new ReplaySubject<string>();

  constructor() {
    // The subject replays what it has received, so this address reaches a listener that subscribes
    // only later.
    this.openLink(location.href);
  }

  /** The user taps a link to the app, such as "kelda://mobile/billing", in another one. */
  openLink(url: string): void {
    this.links.next(url);
  }

  setConnection(type: string): void {
    // Set before the notification, because listeners run synchronously within `next` and would
    // otherwise read the old type.
    this.connectionType = type;
    this.connectionChanges.next();
  }

  /** The app goes to the background, or comes back. */
  pause(): void {
    // Events are dispatched synchronously: when this returns, the listeners have been called,
    // though work that they left waiting may still be going on.
    document.dispatchEvent(new Event('pause'));
  }

  resume(): void {
    document.dispatchEvent(new Event('resume'));
  }

  /** The back key of Android devices. */
  pressBackKey(): void {
    document.dispatchEvent(new Event('backbutton'));
  }

  /**
   * Appends one entry. `note('sheet', 'open', url)` adds `{ facility: 'sheet', call: 'open', args:
   * [url] }`.
   */
  note(facility: string, call: string, ...args: unknown[]): void {
    this.calls.push({ facility, call, args });
  }
}

declare global {
  interface Window {
    keldaDevice?: SimulatedDevice;
  }
}

/**
 * Keeps secrets apart from other entries in session storage: the key `pin` is stored as
 * `simulated-secure-store/pin`.
 */
const secretPrefix = 'simulated-secure-store/';

/**
 * Without an argument, the device on `window` is used, and created there if none exists. Repeated
 * calls therefore share one device with its settings and `calls`. A device that is passed in
 * leaves `window` untouched.
 */
export function simulatedPlatform(device = (window.keldaDevice ??= new SimulatedDevice())): Provider[] {
  // Makes a method that only notes its arguments and returns undefined. It serves where the caller
  // expects no answer.
  const log =
    (facility: string, call: string) =>
    (...args: unknown[]) =>
      device.note(facility, call, ...args);

  const networkInfo: NetworkInfo = {
    changes: device.connectionChanges.asObservable(),
    connectionType: () => device.connectionType,
    // Needs both: a simulated connection, and a browser that doesn't report itself offline.
    isOnline: () => device.connectionType !== 'none' && navigator.onLine,
  };
  const inAppBrowser: InAppBrowser = {
    open(url: string, options: BrowserOptions) {
      device.note('browser', 'open', url, options);
      // The fixed window name makes a second call reuse a window that is still open. The result is
      // null if the browser blocks it, hence the optional call in `close`.
      const frame = window.open(url, 'simulated-in-app-browser');
      return {
        loadStart: device.loadStart as Observable<string>,
        // Closing is noted even if no window could be opened.
        close: () => {
          device.note('browser', 'close');
          frame?.close();
        },
      };
    },
  };
  const browserSheet: SystemBrowserSheet = {
    available: async () => true,
    open: async (url) => device.note('sheet', 'open', url),
    hide: async () => device.note('sheet', 'hide'),
  };
  // Outlives a reload, as a keychain does; a session database keeps it apart from the app's own storage.
  const secureStore: SecureStore = {
    available: true,
    // Session storage gives null for an unknown key, while the interface promises undefined.
    get: async (key) => sessionStorage.getItem(secretPrefix + key) ?? undefined,
    set: async (key, value) => sessionStorage.setItem(secretPrefix + key, value),
    remove: async (key) => sessionStorage.removeItem(secretPrefix + key),
  };
  const biometrics: BiometricPrompt = {
    kind: async () => device.biometricKind,
    confirm: async (texts) => {
      // Noted before the refusal, so that refused prompts appear in `calls` too.
      device.note('biometrics', 'confirm', texts);
      // Compared with undefined, so that a code of 0 refuses as well.
      if (device.biometricRefusal !== undefined) throw new BiometricError(device.biometricRefusal);
    },
  };
  const socialAccounts: SocialAccounts = {
    available: true,
    async signIn(provider, request) {
      device.note('social accounts', 'signIn', provider, request);
      const answer = device.socialAccount;
      // This promise never settles, as if no answer came back. The check must precede the next
      // one, which would turn "silent" into a rejection.
      if (answer === 'silent') return new Promise<never>(() => undefined);
      if (typeof answer === 'string') throw new Error(answer);
      return answer;
    },
    signOut: async (provider) => device.note('social accounts', 'signOut', provider),
  };
  const settingsPages: DeviceSettings = {
    async open(page) {
      device.note('settings', 'open', page);
      return true;
    },
  };
  const location: LocationPermission = {
    status: async () => locationStatus(device.locationPermission),
    async request() {
      device.note('location', 'request');
      // Stored before the refusal is thrown, so that `status` reflects the denial from then on.
      device.locationPermission = device.locationAnswer;
      if (device.locationAnswer === 'DENIED') throw new PermissionRefused();
    },
  };
  const speedChecker: SpeedCheckerPlugin = {
    setBackgroundNetworkTestingEnabled: log('speed checker', 'setBackgroundNetworkTestingEnabled'),
    setMSISDN: log('speed checker', 'setMSISDN'),
    // Plays a whole test with timers: first each stage callback in the given order, then one
    // result or failure.
    startTest(finished, failed, ...stages) {
      device.note('speed checker', 'startTest');
      // The same progress on two scales: a fraction for iOS, a percentage otherwise.
      const progress = device.description.platform === 'ios' ? 0.378 : 37.8;
      // Stages arrive 200 ms apart. With nine callbacks, the first comes after 200 ms and the last
      // after 1800 ms.
      stages.forEach((stage, i) => setTimeout(() => stage({ progress }), 200 * (i + 1)));
      // Read once at the start: changing `speedTest` during a test affects only the next one.
      const end = device.speedTest;
      // The stage timers are already set, so a test that never ends still reports its stages.
      if (end === 'never') return;
      // One step after the last stage, so 2000 ms with nine callbacks. An object is a result; a
      // number or any other string goes to `failed` as the code.
      setTimeout(() => (typeof end === 'object' ? finished(end) : failed(end)), 200 * (stages.length + 1));
    },
  };
  const contacts: ContactsPicker = {
    async pick() {
      if (device.contact === 'refused') throw new PermissionRefused();
      // Undefined means that the user picked nobody.
      return device.contact;
    },
  };
  const scanner: BarcodeScanner = {
    async scan() {
      if (device.barcode === 'refused') throw new PermissionRefused();
      return device.barcode;
    },
  };
  const segment: SegmentNative = {
    available: true,
    track: log('segment', 'track'),
    page: log('segment', 'page'),
    identify: log('segment', 'identify'),
    reset: log('segment', 'reset'),
    anonymousId: async () => 'simulated-device',
    coolMethod: log('segment', 'coolMethod'),
    camera: async () => device.cameraAnswer,
  };
  const engagement: EngagementKit = {
    start: async () => device.note('engagement', 'start'),
    setProfile: async (profile) => device.note('engagement', 'setProfile', profile),
    logEvent: async (name) => device.note('engagement', 'logEvent', name),
    refreshCards: async (listener) => listener(device.contentCards),
  };

  return [
    { provide: KeyValueStore, useClass: IndexedDbStore },
    { provide: NetworkInfo, useValue: networkInfo },
    { provide: DeviceInfo, useValue: { describe: () => device.description } satisfies DeviceInfo },
    { provide: LocationPermission, useValue: location },
    { provide: InAppBrowser, useValue: inAppBrowser },
    { provide: SystemBrowserSheet, useValue: browserSheet },
    { provide: SecureStore, useValue: secureStore },
    {
      provide: NativeHttp,
      useValue: {
        get: request('GET'),
        // The arguments change places: `request` takes the body last, because GET has none.
        post: (url, body, headers) => request('POST')(url, headers, body),
      } satisfies NativeHttp,
    },
    {
      provide: FileStore,
      useValue: {
        // Notes only the size in bytes, not the contents.
        saveDownload: async (name, contents) => device.note('files', 'save', name, contents.size),
        open: async (name, contents) => device.note('files', 'open', name, contents.size),
      } satisfies FileStore,
    },
    {
      provide: LinkSharing,
      useValue: {
        share: async (url) => device.note('links', 'share', url),
        shareFile: async ({ name }) => device.note('links', 'share', name),
      } satisfies LinkSharing,
    },
    {
      provide: PhotoAlbum,
      useValue: {
        save: async (name) => {
          // Thrown before the note, so a refused image leaves no entry in `calls`.
          if (!device.opensPhotoAlbum) throw new PermissionRefused();
          device.note('album', 'save', name);
        },
      } satisfies PhotoAlbum,
    },
    { provide: BiometricPrompt, useValue: biometrics },
    { provide: SocialAccounts, useValue: socialAccounts },
    {
      provide: StoreReview,
      useValue: { available: true, request: async () => device.note('store', 'review') } satisfies StoreReview,
    },
    {
      provide: TrackingPermission,
      useValue: { request: async () => device.note('tracking', 'request') } satisfies TrackingPermission,
    },
    { provide: DeviceSettings, useValue: settingsPages },
    { provide: ContactsPicker, useValue: contacts },
    { provide: BarcodeScanner, useValue: scanner },
    {
      provide: NetworkTests,
      useValue: speedCheckerTests(speedChecker, () => device.description.platform),
    },
    { provide: SegmentNative, useValue: segment },
    { provide: EngagementKit, useValue: engagement },
    {
      provide: SurveyKit,
      useValue: {
        available: true,
        start: log('survey', 'start'),
        setParameter: log('survey', 'setParameter'),
        showForm: log('survey', 'showForm'),
      } satisfies SurveyKit,
    },
    { provide: IncomingLinks, useValue: { opened: device.links } satisfies IncomingLinks },
    {
      provide: DeviceShell,
      useValue: {
        hideSplash: log('shell', 'hideSplash'),
        useLightStatusBar: log('shell', 'useLightStatusBar'),
        separateStatusBar: log('shell', 'separateStatusBar'),
        exitApp: log('shell', 'exitApp'),
      } satisfies DeviceShell,
    },
    {
      provide: Auth0Device,
      useValue: {
        async authorize(options) {
          device.note('auth0', 'authorize', options);
          // Rejects until a test sets `signIn`. The attempt has been noted by then.
          if (!device.signIn) throw new Error('user canceled');
          return device.signIn;
        },
      } satisfies Auth0Device,
    },
  ];
}

/** Answers in the shape of the device's own client: the body as text, a refusal as a rejection. */
function request(method: 'GET' | 'POST') {
  // Returns the function that sends the request. Without a body, `body` stays undefined and
  // `fetch` sends none; otherwise it is sent as JSON text. Headers are passed on as given, so a
  // content type for JSON is up to the caller.
  return async (url: string, headers: Record<string, string> = {}, body?: object): Promise<NativeHttpResponse> => {
    // `fetch` rejects only if it gets no response at all. That becomes status 0, with neither body
    // nor headers.
    const answer = await fetch(url, { method, headers, body: body && JSON.stringify(body) }).catch(() => {
      throw { status: 0, url } satisfies NativeHttpResponse;
    });
    // A response body can be read only once, so it is read here for both outcomes.
    const text = await answer.text();
    const common = { status: answer.status, url, headers: Object.fromEntries(answer.headers) };
    // `ok` covers 200 to 299. A 404 therefore rejects with its text in `error`, while a 204
    // resolves with empty `data`.
    if (!answer.ok) throw { ...common, error: text } satisfies NativeHttpResponse;
    return { ...common, data: text };
  };
}
