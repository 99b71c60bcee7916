/*
 * Checks that `speedCheckerTests` turns the Android and iOS forms of the plugin's events into the
 * same reports. A fake plugin calls back synchronously, so `newsOf` can return the complete list
 * without waiting.
 */
import { expect, test } from 'vitest';
import type { SpeedTestProgress } from './network-tests';
import { type SpeedCheckerPlugin, speedCheckerTests } from './speed-checker';

/** Runs a speed test to its end, and returns the stages and the result that it reported. */
function newsOf(
  platform: string,
  progress: number,
  result: Parameters<Parameters<SpeedCheckerPlugin['startTest']>[0]>[0],
) {
  const reports: SpeedTestProgress[] = [];
  const plugin = {
    startTest: ((finished, _failed, ...stages) => {
      // Callbacks come in the order of `speedTestStages`, so index 4 has to stay the place of
      // "download_progress", which the test expects.
      stages[4]({ progress });
      finished(result);
    }) satisfies SpeedCheckerPlugin['startTest'],
  } as SpeedCheckerPlugin;
  speedCheckerTests(plugin, () => platform)
    .startTest()
    .subscribe((report) => reports.push(report));
  return reports;
}

test.each([
  ['android', 37.8, { server: 'Cali', connectionType: '4G' }],
  ['ios', 0.378, { server: { domain: 'Cali' }, connectionType: { networkShortDescription: '4G' } }],
])('converts progress, server and connection type from %s into one format', (platform, progress, result) => {
  // The added `ping` shows that numbers pass through unchanged. `closeTo` allows for
  // floating-point error in 0.378 * 100.
  expect(newsOf(platform, progress, { ...result, ping: 3 })).toEqual([
    { kind: 'stage', stage: 'download_progress', percent: expect.closeTo(37.8) },
    { kind: 'finished', result: { ping: 3, server: 'Cali', connectionType: '4G' } },
  ]);
});
