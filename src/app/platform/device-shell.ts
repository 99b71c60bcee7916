/** Splash screen, status bar and exit of the device build. Does nothing on the web. */
export abstract class DeviceShell {
  abstract hideSplash(): void;
  abstract useLightStatusBar(): void;
  /** Moves the status bar above the page, so that it doesn't cover the page. `colour` is the bar's background. */
  abstract separateStatusBar(colour: string): void;
  abstract exitApp(): void;
}
