import { App } from '@capacitor/app';
import { SplashScreen } from '@capacitor/splash-screen';
import { StatusBar, Style } from '@capacitor/status-bar';
import { DeviceShell } from '../device-shell';

export const deviceShell: DeviceShell = {
  hideSplash: () => void SplashScreen.hide(),
  useLightStatusBar: () => void StatusBar.setStyle({ style: Style.Dark }),
  separateStatusBar: (colour) => {
    void StatusBar.setOverlaysWebView({ overlay: false });
    void StatusBar.setBackgroundColor({ color: colour });
  },
  exitApp: () => void App.exitApp(),
};
