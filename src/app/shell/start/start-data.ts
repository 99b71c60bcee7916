import type { TranslationObject } from '@ngx-translate/core';
import type { Settings } from '@core/settings';
import type { EarlyAnswers } from './early-answers';

/** Data that start-page.js fetches while the app's scripts load. */
export interface StartData {
  settings: Settings;
  /** All texts of the app for the country in `settings`. */
  texts: TranslationObject;
  answers: EarlyAnswers;
}

declare global {
  interface Window {
    keldaStart: Promise<StartData>;
    /** Loads a script of the app and its imports into the browser's cache, without running them. */
    keldaFetch(script: string): Promise<void>;
  }
}
