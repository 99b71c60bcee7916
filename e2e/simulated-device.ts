import type { Page } from '@playwright/test';
import type { SimulatedDevice } from '@platform/simulated/simulated-device';

/** Changes how the simulated device behaves, for example whether it accepts a fingerprint. */
export async function setDevice(page: Page, facts: Partial<SimulatedDevice>): Promise<void> {
  const device = await page.waitForFunction(() => window.keldaDevice);
  await device.evaluate((found, given) => void Object.assign(found ?? {}, given), facts);
}

/** Whether the app's last call to the device has switched on the measurement of the mobile network. */
export const isMeasuring = (page: Page): Promise<unknown> =>
  page.evaluate(
    () => window.keldaDevice?.calls.filter(({ call }) => call === 'setBackgroundNetworkTestingEnabled').at(-1)?.args[0],
  );

/** Whether the app has ever switched on the measurement since the page was loaded. */
export const hasMeasured = (page: Page): Promise<unknown> =>
  page.evaluate(() =>
    window.keldaDevice?.calls.some(
      ({ call, args }) => call === 'setBackgroundNetworkTestingEnabled' && args[0] === true,
    ),
  );
