import type { AppConfiguration } from '@core/records/app-configuration';

export interface StartFacts {
  /** Query of the address with which the user opened the app. */
  query: URLSearchParams;
  /** Back end's configuration of the app. Undefined if the back end didn't answer. */
  configuration: Promise<AppConfiguration | undefined>;
}

/**
 * Last part of the app's start, which differs between the web build and device builds. It begins once the first screen
 * can be used.
 */
export interface PlatformStart {
  begin(facts: StartFacts): Promise<void>;
}
