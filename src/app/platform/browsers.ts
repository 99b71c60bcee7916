import type { Observable } from 'rxjs';

export interface BrowserOptions {
  title: string;
  /** "_system" leaves the app. On the web, "_self" puts the page in the app's place. */
  target: '_blank' | '_system' | '_self';
  /** Without a toolbar the page shows as it is. */
  toolbar: boolean;
}

export interface OpenedBrowser {
  /** The address of each page that starts to load. Completes when the browser is closed, fails when nothing opens. */
  readonly loadStart: Observable<string>;
  close(): void;
}

/** Shows outside pages above the app, in a browser with the app's toolbar. */
export abstract class InAppBrowser {
  abstract open(url: string, options: BrowserOptions): OpenedBrowser;
}

/** The system's browser sheet inside the app, which shares the system browser's cookies. */
export abstract class SystemBrowserSheet {
  abstract available(): Promise<boolean>;
  /** Resolves once the page has loaded. */
  abstract open(url: string): Promise<void>;
  abstract hide(): Promise<void>;
}
