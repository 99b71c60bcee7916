/*
 * Puts a simulated native side into the page, so that Capacitor works as in an installed app while
 * the tests run in a browser. `connectPhone` merges the answers, injects the bridge before the
 * app's scripts and describes the plugins to Capacitor. From then on native calls are recorded and
 * answered in the page, and the other exported helpers read the record, change answers or send
 * events through the same `window.deviceBridge`. A reload builds a new bridge with the first
 * answers and no calls; only what is in `sessionStorage` carries over.
 */
import type { Page } from '@playwright/test';

type Answer = unknown;

/**
 * Simulated phone, to which the Capacitor plugins in the page send their native calls. It records and answers the
 * calls, and sends events to the app. A call fails if its answer has `reject`, and never ends if its answer is
 * "silent".
 */
export interface DeviceBridge {
  answers: Record<string, Answer>;
  calls: [call: string, options: unknown][];
  sendEvent(event: string, data?: unknown): void;
}

declare global {
  interface Window {
    deviceBridge?: DeviceBridge;
    Capacitor?: { Exception?: new (message: string) => Error };
  }
}

/** Default answers of the simulated phone, by the name of the native call. */
const defaultAnswers = {
  'Device.getInfo': { model: 'K1', manufacturer: 'Norvo', osVersion: '15', platform: 'android' },
  'Network.getStatus': { connected: true, connectionType: 'wifi' },
  'App.getLaunchUrl': null,
  'App.exitApp': null,
  'App.minimizeApp': null,
  'App.toggleBackButtonHandler': null,
  'Browser.open': null,
  'Browser.close': null,
  'InAppBrowser.openInWebView': null,
  'InAppBrowser.close': null,
  'StatusBar.setStyle': null,
  'StatusBar.setOverlaysWebView': null,
  'StatusBar.setBackgroundColor': null,
  'SplashScreen.hide': null,
  'BiometricAuthNative.checkBiometry': {
    isAvailable: false,
    biometryType: 0,
    biometryTypes: [],
    code: 'biometryNotAvailable',
  },
  'BiometricAuthNative.internalAuthenticate': null,
  'SecureStorage.internalGetItem': { data: null },
  'SecureStorage.internalSetItem': null,
  'SecureStorage.internalRemoveItem': { success: true },
  'SecureStorage.setSynchronizeKeychain': null,
  'CapacitorHttp.get': { status: 200, data: '{}', headers: {}, url: '' },
  'CapacitorHttp.post': { status: 200, data: '{}', headers: {}, url: '' },
  'Geolocation.checkPermissions': { location: 'granted' },
  'Contacts.requestPermissions': { contacts: 'granted' },
  'Contacts.pickContact': { contact: { name: { display: 'Bruno' }, phones: [{ number: '+507 6500 0201' }] } },
  'CapacitorBarcodeScanner.scanBarcode': { ScanResult: '12345678', format: 5 },
  'Camera.requestPermissions': { camera: 'granted' },
  'Share.share': {},
  'Filesystem.writeFile': { uri: 'file:///cache/file' },
  'Filesystem.readdir': {
    files: [
      { name: 'bill.pdf', type: 'file' },
      { name: 'WebView', type: 'directory' },
    ],
  },
  'Filesystem.deleteFile': null,
  'FileViewer.openDocumentFromLocalPath': null,
  'Media.getAlbumsPath': { path: '/media' },
  'Media.createAlbum': null,
  'Media.savePhoto': {},
  'NativeSettings.open': { status: true },
  'IntentLauncher.startActivityAsync': { resultCode: -1 },
  'AppLauncher.openUrl': { completed: true },
  'InAppReview.requestReview': null,
  'AppTrackingTransparency.getStatus': { status: 'notDetermined' },
  'AppTrackingTransparency.requestPermission': { status: 'denied' },
  'SocialLogin.initialize': null,
  'SocialLogin.login': { result: { responseType: 'online', profile: { email: 'ana@kelda.test' }, idToken: 'token' } },
  'SocialLogin.logout': null,
  'Uptime.now': { start: '7', time: 60_000 },
  'Keyboard.setResizeMode': null,
  'Keyboard.getResizeMode': { mode: 'native' },
};

/**
 * Taken from the keys of the default answers, so a call needs a default there before a test can
 * name it.
 */
export type NativeCall = keyof typeof defaultAnswers;
/**
 * Keeps the part before the dot: `'Device.getInfo'` gives `'Device'`.
 */
type PluginName = NativeCall extends `${infer Name}.${string}` ? Name : never;

/**
 * Connects the page to a simulated phone. Call this before the page opens. `without` names plugins that the phone
 * lacks.
 */
export async function connectPhone(
  page: Page,
  platform: 'android' | 'ios' = 'android',
  answers: Partial<Record<NativeCall, Answer>> = {},
  without: PluginName[] = [],
): Promise<void> {
  // The dot ends the plugin's name: without it, leaving out `App` would also remove
  // `AppLauncher.openUrl`.
  const has = ([call]: [string, Answer]) => !without.some((name) => call.startsWith(`${name}.`));
  // The given answers come last and so replace the defaults. A plugin filtered out here gets no
  // header either, because the headers are built from the names of the answers.
  const phoneAnswers = Object.fromEntries(Object.entries({ ...defaultAnswers, ...answers }).filter(has));
  await page.addInitScript(
    ({ platform, answers }) => {
      const listeners = new Map<string, { event: string; callback: (data: unknown) => void }>();
      /** Links that the user opened before the app listened for `App.appUrlOpen`. */
      const links: unknown[] = [];
      const bridge: DeviceBridge = {
        answers,
        calls: [],
        sendEvent: (event, data) => {
          const hearing = [...listeners.values()].filter((one) => one.event === event);
          // Only links are kept for later. Any other event without a listener is lost.
          if (event === 'App.appUrlOpen' && !hearing.length) links.push(data);
          hearing.forEach(({ callback }) => callback(data));
        },
      };
      // Capacitor reports the link that started the app as an event, too, but only once: not again after a reload.
      const start = answers['App.getLaunchUrl'] as { url: string } | null | undefined;
      // No listener exists yet at this point, so the event goes into `links` and waits for the
      // app. The stored address stops a repeat after a reload.
      if (start && sessionStorage.getItem('launched') !== start.url) {
        sessionStorage.setItem('launched', start.url);
        bridge.sendEvent('App.appUrlOpen', start);
      }
      const names = Object.keys(answers).map((call) => call.split('.'));
      // The set gives one header per plugin. Capacitor sends methods with `rtype: 'promise'` to
      // `nativePromise` and the others, here the two for listeners, to `nativeCallback`.
      const headers = [...new Set(names.map(([plugin]) => plugin))].map((name) => ({
        name,
        methods: [
          ...names.filter(([plugin]) => plugin === name).map(([, method]) => ({ name: method, rtype: 'promise' })),
          { name: 'addListener' },
          { name: 'removeListener' },
        ],
      }));
      const nativePromise = async (plugin: string, method: string, options: unknown) => {
        const call = `${plugin}.${method}`;
        // Records the call before looking at the answer, so refused and silent calls are in the
        // record, too.
        bridge.calls.push([call, options]);
        const answer = bridge.answers[call] as { reject?: object } | string | undefined;
        if (answer === 'silent') return new Promise(() => undefined);
        if (typeof answer === 'object' && answer?.reject) {
          // Looks up Capacitor's own error class at the time of the call and falls back on
          // `Error`. The fields of `reject` are copied onto the error, so `{ reject: { code: 'x' }
          // }` gives an error whose `code` is `x`.
          const { Exception = Error } = window.Capacitor ?? {};
          throw Object.assign(new Exception('refused'), answer.reject);
        }
        // Values in secure storage survive a reload, as on a device.
        const { prefixedKey: key = '', data = '' } = (options ?? {}) as { prefixedKey?: string; data?: string };
        // Secure storage answers from `sessionStorage`, so a configured answer for reading counts
        // only if it is silent or a refusal. A key that was never set gives null.
        if (call === 'SecureStorage.internalGetItem') return { data: sessionStorage.getItem(key) };
        if (call === 'SecureStorage.internalSetItem') return sessionStorage.setItem(key, data);
        if (call === 'SecureStorage.internalRemoveItem') sessionStorage.removeItem(key);
        return answer;
      };
      let callbacks = 0;
      const nativeCallback = (
        plugin: string,
        method: string,
        { eventName, callbackId }: { eventName: string; callbackId?: string },
        callback: (data: unknown) => void,
      ) => {
        // This one function both adds and removes listeners; a `callbackId` marks a removal.
        if (callbackId) return void listeners.delete(callbackId);
        const id = String(++callbacks);
        const event = `${plugin}.${eventName}`;
        listeners.set(id, { event, callback });
        // `splice(0)` empties the list, so each link is delivered once, to the first listener. The
        // timeout lets the caller receive the listener's id before the callback runs.
        if (event === 'App.appUrlOpen') links.splice(0).forEach((link) => setTimeout(() => callback(link)));
        return id;
      };
      // Offer the plugins' methods in `Capacitor.Plugins`, too, because Capacitor itself calls some of them there.
      const plugins = Object.fromEntries(
        headers.map(({ name, methods }) => [
          name,
          Object.fromEntries(
            methods.map((one) => [one.name, (given: unknown) => nativePromise(name, one.name, given)]),
          ),
        ]),
      );
      // Capacitor recognises Android by `androidBridge` and iOS by the `webkit` message handler,
      // so just one of them is set.
      Object.assign(window, {
        deviceBridge: bridge,
        Capacitor: { PluginHeaders: headers, Plugins: plugins, nativePromise, nativeCallback },
        ...(platform === 'android' ? { androidBridge: {} } : { webkit: { messageHandlers: { bridge: {} } } }),
      });
    },
    { platform, answers: phoneAnswers },
  );
}

export const nativeCalls = (page: Page, call: NativeCall): Promise<unknown[]> =>
  page.evaluate(
    (name) => (window.deviceBridge?.calls ?? []).filter(([one]) => one === name).map(([, options]) => options),
    call,
  );

/** Replaces some of the simulated phone's answers to native calls. */
export const setNativeAnswers = (page: Page, answers: Partial<Record<NativeCall, Answer>>): Promise<void> =>
  page.evaluate((given) => void Object.assign(window.deviceBridge?.answers ?? {}, given), answers as object);

/**
 * `event` has the plugin's name in front, as in `App.appUrlOpen`. Both values travel in one array
 * because `evaluate` passes a single argument.
 */
export const sendDeviceEvent = (page: Page, event: string, data?: unknown): Promise<void> =>
  page.evaluate(([name, given]) => window.deviceBridge?.sendEvent(name as string, given), [event, data]);
