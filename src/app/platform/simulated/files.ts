/*
 * Records only the name and size of a file that the app saves or opens, so its contents aren't
 * kept in `calls`.
 */
import type { FileStore } from '../file-store';
import type { SimulatedDevice } from './simulated-device';

export const fileStore = (device: SimulatedDevice): FileStore => ({
  saveDownload: async (name, contents) => device.note('files', 'save', name, contents.size),
  open: async (name, contents) => device.note('files', 'open', name, contents.size),
  forgetOpened: async () => device.note('files', 'forgetOpened'),
});
