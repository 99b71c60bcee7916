import type { LinkSharing } from '../link-sharing';
import type { SimulatedDevice } from './simulated-device';

export const linkSharing = (device: SimulatedDevice): LinkSharing => ({
  share: async (url) => device.note('links', 'share', url),
  shareFile: async ({ name }) => device.note('links', 'share', name),
});
