/*
 * Records which settings page the app asks for, and answers true whatever the page.
 */
import type { DeviceSettings } from '../device-settings';
import type { SimulatedDevice } from './simulated-device';

export const settingsPages = (device: SimulatedDevice): DeviceSettings => ({
  async open(page) {
    device.note('settings', 'open', page);
    return true;
  },
});
