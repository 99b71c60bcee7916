/*
 * Derives the uptime from the browser's clock, less the simulated change in `clockSetBy`.
 */
import type { Uptime } from '../uptime';
import type { SimulatedDevice } from './simulated-device';

export const uptime = (device: SimulatedDevice): Uptime => ({
  now: async () => ({ start: String(device.starts), time: Date.now() - device.clockSetBy }),
});
