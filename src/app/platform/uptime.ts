/** Time since the phone's start, including the time in which it slept. Unlike the date, it can't be changed. */
export interface UptimeMoment {
  /** Identifies the start, so that it differs after each restart of the phone. */
  start: string;
  /** Milliseconds since that start. */
  time: number;
}

export abstract class Uptime {
  /** Undefined if the phone has no such clock. */
  abstract now(): Promise<UptimeMoment | undefined>;
}
