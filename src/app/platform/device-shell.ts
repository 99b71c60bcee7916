/** What belongs to the frame around the web view. Does nothing on the web. */
export abstract class DeviceShell {
  abstract hideSplash(): void;
  abstract useLightStatusBar(): void;
  /** The status bar takes its own strip, in this colour, instead of lying over the page. */
  abstract separateStatusBar(colour: string): void;
  abstract exitApp(): void;
}
