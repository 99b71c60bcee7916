import { Observable } from 'rxjs';

/** A device may leave out any of them. */
export interface SpeedTestResult {
  /** Megabits per second. */
  uploadSpeed?: number | null;
  downloadSpeed?: number | null;
  /** Percent. */
  packetLoss?: number | null;
  /** Milliseconds. */
  ping?: number | null;
  jitter?: number | null;
  server?: string | null;
  connectionType?: string | null;
}

/** In the order of a test. */
export const speedTestStages = [
  'received_servers',
  'ping_started',
  'ping_finished',
  'download_started',
  'download_progress',
  'download_finished',
  'upload_started',
  'upload_progress',
  'upload_finished',
] as const;

export type SpeedTestNews =
  | { kind: 'stage'; stage: (typeof speedTestStages)[number]; percent?: number }
  | { kind: 'finished'; result: SpeedTestResult }
  | { kind: 'failed'; code: number | string };

/** The speed-test kit of the device, which also measures the network in the background. */
export abstract class NetworkTests {
  /** False where the kit is missing: then nothing is measured, and nobody is asked for the location. */
  abstract readonly available: boolean;
  abstract setBackgroundTests(enabled: boolean): void;
  abstract setSubscriber(id: string): void;
  /** Ends with a result or a failure. A test can't be stopped, only no longer be listened to. */
  abstract startTest(): Observable<SpeedTestNews>;
}
