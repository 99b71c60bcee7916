/*
 * Records the name of a saved photo, or rejects without a record while the device's
 * `opensPhotoAlbum` is false.
 */
import type { PhotoAlbum } from '../photo-album';
import { PermissionRefused } from '../pickers';
import type { SimulatedDevice } from './simulated-device';

export const photoAlbum = (device: SimulatedDevice): PhotoAlbum => ({
  async save(name) {
    if (!device.opensPhotoAlbum) throw new PermissionRefused();
    device.note('album', 'save', name);
  },
});
