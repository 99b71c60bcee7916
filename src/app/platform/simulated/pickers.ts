/*
 * Answers with the contact or barcode set on the device, and rejects if that is "refused".
 * Undefined passes through as the answer, and neither call is recorded.
 */
import { type BarcodeScanner, type ContactsPicker, PermissionRefused } from '../pickers';
import type { SimulatedDevice } from './simulated-device';

export const contactsPicker = (device: SimulatedDevice): ContactsPicker => ({
  async pick() {
    if (device.contact === 'refused') throw new PermissionRefused();
    return device.contact;
  },
});

export const barcodeScanner = (device: SimulatedDevice): BarcodeScanner => ({
  async scan() {
    if (device.barcode === 'refused') throw new PermissionRefused();
    return device.barcode;
  },
});
