/*
 * Shows in-app pages in a browser window, while the system's browser sheet is only recorded and
 * opens nothing.
 */
import type { InAppBrowser, SystemBrowserSheet } from '../browsers';
import type { SimulatedDevice } from './simulated-device';

export const inAppBrowser = (device: SimulatedDevice): InAppBrowser => ({
  open(url, options) {
    device.note('browser', 'open', url, options);
    // The fixed window name makes a second `open` reuse the same window. The result is null if the
    // browser blocks the window, hence the `?.` in `close`.
    const frame = window.open(url, 'simulated-in-app-browser');
    return {
      loadStart: device.loadStart.asObservable(),
      close: () => {
        device.note('browser', 'close');
        frame?.close();
      },
    };
  },
});

export const browserSheet = (device: SimulatedDevice): SystemBrowserSheet => ({
  available: async () => true,
  open: async (url) => device.note('sheet', 'open', url),
  hide: async () => device.note('sheet', 'hide'),
});
