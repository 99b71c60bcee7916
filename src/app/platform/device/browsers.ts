import { Browser } from '@capacitor/browser';
import { DefaultWebViewOptions, InAppBrowser as WebView } from '@capacitor/inappbrowser';
import { Subject } from 'rxjs';
import { BrowserOptions, InAppBrowser, OpenedBrowser, SystemBrowserSheet } from '../browsers';

export const inAppBrowser: InAppBrowser = {
  open(url: string, options: BrowserOptions): OpenedBrowser {
    const loadStart = new Subject<string>();
    if (options.target === '_system') {
      void WebView.openInExternalBrowser({ url });
      loadStart.complete();
      return { loadStart, close: () => undefined };
    }
    const listeners = Promise.all([
      WebView.addListener('browserPageNavigationCompleted', (page) => loadStart.next(page.url ?? '')),
      WebView.addListener('browserClosed', () => loadStart.complete()),
    ]);
    void listeners.then(() =>
      WebView.openInWebView({
        url,
        options: { ...DefaultWebViewOptions, showToolbar: options.toolbar, showURL: false },
      }),
    );
    loadStart.subscribe({
      complete: async () => (await listeners).forEach((listener) => void listener.remove()),
    });
    return { loadStart, close: () => void WebView.close() };
  },
};

export const browserSheet: SystemBrowserSheet = {
  available: async () => true,
  /** Until its page has loaded, or the user has closed it before. */
  async open(url) {
    let end: () => void = () => undefined;
    const ended = new Promise<void>((resolve) => (end = resolve));
    const listeners = await Promise.all([
      Browser.addListener('browserPageLoaded', () => end()),
      Browser.addListener('browserFinished', () => end()),
    ]);
    try {
      await Browser.open({ url });
      await ended;
    } finally {
      listeners.forEach((listener) => void listener.remove());
    }
  },
  hide: () => Browser.close(),
};
