/*
 * Plays the part of the speed-test plugin with timers, and hands it to `speedCheckerTests`, so
 * that the conversion used for the plugin also runs on simulated events.
 */
import type { NetworkTests } from '../network-tests';
import { type SpeedCheckerPlugin, speedCheckerTests } from '../speed-checker';
import type { SimulatedDevice } from './simulated-device';

export function speedTests(device: SimulatedDevice): NetworkTests {
  const plugin: SpeedCheckerPlugin = {
    setBackgroundNetworkTestingEnabled: device.noteCalls('speed checker', 'setBackgroundNetworkTestingEnabled'),
    setMSISDN: device.noteCalls('speed checker', 'setMSISDN'),
    startTest(finished, failed, ...stages) {
      device.note('speed checker', 'startTest');
      // Both values mean 37.8 percent: iOS reports a fraction, which `speedCheckerTests`
      // multiplies by 100.
      const progress = device.description.platform === 'ios' ? 0.378 : 37.8;
      stages.forEach((stage, i) => setTimeout(() => stage({ progress }), 200 * (i + 1)));
      // Read once at the start, so a change during a test affects only the next one.
      const end = device.speedTest;
      if (end === 'never') return;
      // Comes one step after the last stage: three stages would report at 200, 400 and 600 ms, and
      // the end at 800 ms.
      setTimeout(() => (typeof end === 'object' ? finished(end) : failed(end)), 200 * (stages.length + 1));
    },
  };
  return speedCheckerTests(plugin, () => device.description.platform);
}
