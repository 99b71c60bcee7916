import { Observable } from 'rxjs';

/** Result of a speed test. Devices may leave out any of these values. */
export interface SpeedTestResult {
  /** Upload speed in megabits per second. */
  uploadSpeed?: number | null;
  downloadSpeed?: number | null;
  /** Share of lost packets, in percent. */
  packetLoss?: number | null;
  /** Time in milliseconds that the test server takes to respond. */
  ping?: number | null;
  jitter?: number | null;
  server?: string | null;
  connectionType?: string | null;
}

/** Stages of a speed test, in their order. */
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

export type SpeedTestProgress =
  | { kind: 'stage'; stage: (typeof speedTestStages)[number]; percent?: number }
  | { kind: 'finished'; result: SpeedTestResult }
  | { kind: 'failed'; code: number | string };

/** Speed-test plugin of the device, which also measures the network in the background. */
export abstract class NetworkTests {
  /** False if the plugin is missing: the app then measures nothing, and doesn't ask for the location. */
  abstract readonly available: boolean;
  abstract setBackgroundTests(enabled: boolean): void;
  abstract setSubscriber(id: string): void;
  /** Starts a speed test, and completes after its result or failure. Unsubscribing doesn't stop the test. */
  abstract startTest(): Observable<SpeedTestProgress>;
}
