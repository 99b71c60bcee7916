/** A moment by the clock that runs since the phone's start, also while it sleeps. Nobody can set it. */
export interface UptimeMoment {
  /** Another one after each start of the phone. */
  start: string;
  /** Milliseconds since then. */
  time: number;
}

export abstract class Uptime {
  /** Nothing where the phone doesn't tell. */
  abstract now(): Promise<UptimeMoment | undefined>;
}
