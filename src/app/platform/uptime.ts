/** Time since the phone's start, including the time in which it slept. Unlike the date, it can't be changed. */
export interface UptimeMoment {
  /** Identifier of the phone's last start. It changes with every restart. */
  start: string;
  /** Milliseconds since the phone's last start. */
  time: number;
}

export abstract class Uptime {
  /** Returns the time since the phone's start. Undefined if the phone has no such clock. */
  abstract now(): Promise<UptimeMoment | undefined>;
}
