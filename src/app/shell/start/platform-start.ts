import type { AppConfiguration } from '@core/records/app-configuration';

export interface StartFacts {
  /** Query of the address that was opened. */
  query: URLSearchParams;
  /** Configuration of the app. Undefined if the back end didn't answer. */
  configuration: Promise<AppConfiguration | undefined>;
}

/**
 * Part of the start that only the web build or only device builds need. It begins once the first screen can be used.
 */
export interface PlatformStart {
  begin(facts: StartFacts): Promise<void>;
}
