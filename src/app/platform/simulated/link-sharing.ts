/*
 * Records what the app shares. A link is awaited first, so one that rejects leaves no record.
 */
import type { LinkSharing } from '../link-sharing';
import type { SimulatedDevice } from './simulated-device';

export const linkSharing = (device: SimulatedDevice): LinkSharing => ({
  share: async (link) => device.note('links', 'share', await link),
  shareFile: async ({ name }) => device.note('links', 'share', name),
});
