import { Observable } from 'rxjs';
import { NetworkTests, SpeedTestProgress, SpeedTestResult, speedTestStages } from './network-tests';

type Named<Name extends string> = string | Partial<Record<Name, string | null>> | null;

/** Result as the plugin reports it. The server and the connection type are strings on Android, and objects on iOS. */
export interface SpeedCheckerResult extends Omit<SpeedTestResult, 'server' | 'connectionType'> {
  server?: Named<'domain'>;
  connectionType?: Named<'networkShortDescription'>;
}

type StageCallback = (event?: { progress?: number | null }) => void;

/** Global object that the speed-test plugin registers. */
export interface SpeedCheckerPlugin {
  setBackgroundNetworkTestingEnabled(enabled: boolean): void;
  setMSISDN(id: string): void;
  /** Starts a speed test. `stages` has a callback for each of `speedTestStages`, in the same order. */
  startTest(
    finished: (result: SpeedCheckerResult) => void,
    failed: (code: number | string) => void,
    ...stages: StageCallback[]
  ): void;
}

declare global {
  interface Window {
    SpeedCheckerPlugin?: SpeedCheckerPlugin;
  }
}

export function speedCheckerTests(plugin: SpeedCheckerPlugin, platform: () => string): NetworkTests {
  // The plugin reports the progress as a percentage on Android, and as a fraction on iOS.
  const percentOf = (progress: number) => (platform() === 'ios' ? progress * 100 : progress);
  return {
    available: true,
    setBackgroundTests: (enabled) => plugin.setBackgroundNetworkTestingEnabled(enabled),
    setSubscriber: (id) => plugin.setMSISDN(id),
    startTest: () =>
      new Observable<SpeedTestProgress>((listener) => {
        const end = (progress: SpeedTestProgress) => {
          listener.next(progress);
          listener.complete();
        };
        plugin.startTest(
          ({ server, connectionType, ...numbers }) =>
            end({
              kind: 'finished',
              result: {
                ...numbers,
                server: typeof server === 'object' ? server?.domain : server,
                connectionType:
                  typeof connectionType === 'object' ? connectionType?.networkShortDescription : connectionType,
              },
            }),
          (code) => end({ kind: 'failed', code }),
          ...speedTestStages.map<StageCallback>((stage) => (event) => {
            const percent = event?.progress ? percentOf(event.progress) : undefined;
            listener.next({ kind: 'stage', stage, percent });
          }),
        );
      }),
  };
}
