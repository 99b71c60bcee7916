import type { TranslationObject } from '@ngx-translate/core';
import type { Settings } from '@core/settings';
import type { EarlyAnswers } from './early-answers';

/** What start-page.js fetches while the app's scripts load. */
export interface StartData {
  settings: Settings;
  /** The texts of the settings' country. */
  texts: TranslationObject;
  answers: EarlyAnswers;
}

declare global {
  interface Window {
    keldaStart: Promise<StartData>;
  }
}
