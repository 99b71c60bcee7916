/** Splash screen, status bar and exit of the device build. Does nothing on the web. */
export abstract class DeviceShell {
  abstract hideSplash(): void;
  abstract useLightStatusBar(): void;
  /** Places the status bar above the page, in this colour, instead of over it. */
  abstract separateStatusBar(colour: string): void;
  abstract exitApp(): void;
}
