import { App } from '@capacitor/app';
import { AppLauncher } from '@capacitor/app-launcher';
import { Browser } from '@capacitor/browser';
import { DefaultWebViewOptions, InAppBrowser as WebView } from '@capacitor/inappbrowser';
import { ReplaySubject, type Subject } from 'rxjs';
import { InAppBrowser, SystemBrowserSheet } from '../browsers';
import { attempt, isBuiltIn } from './answers';

export const inAppBrowser: InAppBrowser = {
  open(url, { target, toolbar }) {
    const loadStart = new ReplaySubject<string>();
    const closing = deferred();
    const shown = target === '_system' ? openInOtherApp(url) : show(url, toolbar, loadStart, closing);
    shown.then(
      () => loadStart.complete(),
      (failure) => loadStart.error(failure),
    );
    const close = () => {
      closing.resolve();
      attempt(WebView.close());
    };
    return { loadStart, close };
  },
};

interface Deferred {
  readonly promise: Promise<void>;
  resolve(): void;
}

function deferred(): Deferred {
  let resolve: () => void = () => undefined;
  const promise = new Promise<void>((settle) => (resolve = settle));
  return { promise, resolve };
}

/** Opens an address in the app that the device uses for it, such as the browser, the mail app or a bank's app. */
async function openInOtherApp(url: string): Promise<void> {
  const { completed } = await AppLauncher.openUrl({ url });
  if (!completed) throw new Error('Nothing on the device opens this address');
}

/** Shows the page above the app, and resolves when it is closed. */
async function show(url: string, showToolbar: boolean, loadStart: Subject<string>, closing: Deferred): Promise<void> {
  const listeners = await Promise.all([
    WebView.addListener('browserPageNavigationCompleted', (page) => loadStart.next(page.url ?? '')),
    WebView.addListener('browserClosed', closing.resolve),
  ]);
  try {
    const options = { ...DefaultWebViewOptions, showToolbar, showURL: false, closeButtonText: 'Cerrar' };
    await Promise.race([closing.promise, WebView.openInWebView({ url, options }).then(() => closing.promise)]);
  } finally {
    listeners.forEach((listener) => attempt(listener.remove()));
  }
}

export const browserSheet: SystemBrowserSheet = {
  available: async () => isBuiltIn('Browser'),
  async open(url) {
    const end = deferred();
    const listeners = await Promise.all([
      Browser.addListener('browserPageLoaded', end.resolve),
      Browser.addListener('browserFinished', end.resolve),
      // Also wait for a return to the app: if the page leads back at once, Android reports neither that the page has
      // loaded nor that the user has closed it.
      App.addListener('appUrlOpen', end.resolve),
    ]);
    try {
      await Browser.open({ url });
      await end.promise;
    } finally {
      listeners.forEach((listener) => attempt(listener.remove()));
    }
  },
  hide: () => Browser.close(),
};
