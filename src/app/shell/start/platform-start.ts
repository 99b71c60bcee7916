import type { AppConfiguration } from '@core/records/app-configuration';

export interface StartFacts {
  /** Of the address that was opened. */
  query: URLSearchParams;
  /** Nothing when the back end didn't answer. */
  configuration: Promise<AppConfiguration | undefined>;
}

/** What only one of the platforms does, once the first screen can be used. */
export interface PlatformStart {
  begin(facts: StartFacts): Promise<void>;
}
