/*
 * Drives splash screen, status bar and exit through Capacitor's plugins, handing each promise to
 * `attempt`.
 */
import { App } from '@capacitor/app';
import { SplashScreen } from '@capacitor/splash-screen';
import { StatusBar, Style } from '@capacitor/status-bar';
import { DeviceShell } from '../device-shell';
import { attempt } from './answers';

export const deviceShell: DeviceShell = {
  hideSplash: () => attempt(SplashScreen.hide()),
  // Capacitor's `Style.Dark` means light text for a dark background.
  useLightStatusBar: () => attempt(StatusBar.setStyle({ style: Style.Dark })),
  separateStatusBar: (colour) => {
    attempt(StatusBar.setOverlaysWebView({ overlay: false }));
    attempt(StatusBar.setBackgroundColor({ color: colour }));
  },
  exitApp: () => attempt(App.exitApp()),
};
