import type { Observable } from 'rxjs';

export interface BrowserOptions {
  title: string;
  /**
   * Where the page opens. "_system" opens it in another app of the device, such as the browser. On the web, "_self"
   * replaces the app with the page.
   */
  target: '_blank' | '_system' | '_self';
  /** True if the browser inside the app has a toolbar with a close button. */
  toolbar: boolean;
}

export interface OpenedBrowser {
  /**
   * Emits the address of each page that starts to load. Completes when the browser is closed, fails if it can't open.
   */
  readonly loadStart: Observable<string>;
  close(): void;
}

/** Shows outside pages above the app, in a browser with the app's toolbar. */
export abstract class InAppBrowser {
  abstract open(url: string, options: BrowserOptions): OpenedBrowser;
}

/**
 * Shows outside pages in the system's browser, as a sheet above the app. The sheet shares the cookies of that browser.
 */
export abstract class SystemBrowserSheet {
  abstract available(): Promise<boolean>;
  /** Resolves when the page at `url` has loaded, or when the user closes the browser before that. */
  abstract open(url: string): Promise<void>;
  abstract hide(): Promise<void>;
}
