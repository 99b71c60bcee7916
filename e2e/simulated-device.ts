import type { Page } from '@playwright/test';
import type { SimulatedDevice } from '@platform/simulated/simulated-device';

/** Says what the device of a device build is like from now on, and what happens on it. */
export async function setDevice(page: Page, facts: Partial<SimulatedDevice>): Promise<void> {
  const device = await page.waitForFunction(() => window.keldaDevice);
  await device.evaluate((found, given) => void Object.assign(found ?? {}, given), facts);
}

/** What the device was told last. */
export const isMeasuring = (page: Page): Promise<unknown> =>
  page.evaluate(
    () => window.keldaDevice?.calls.filter(({ call }) => call === 'setBackgroundNetworkTestingEnabled').at(-1)?.args[0],
  );
