import { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } from '@capacitor/barcode-scanner';
import { Contacts } from '@capacitor-community/contacts';
import { BarcodeScanner, ContactsPicker, PermissionRefused } from '../pickers';
import { codeOf } from './answers';

export const contactsPicker: ContactsPicker = {
  /**
   * Lets the user pick a person from the device's contacts. If they leave the system's list without a choice, the
   * promise never settles. The method can then be called again.
   */
  async pick() {
    const { contacts } = await Contacts.requestPermissions();
    // Stop if the user has refused the permission. On Android, `pickContact` would ask for it a second time.
    if (contacts !== 'granted' && contacts !== 'limited') throw new PermissionRefused();
    const { contact } = await Contacts.pickContact({ projection: { name: true, phones: true } });
    const numbers = contact.phones?.map(({ number }) => number) ?? [];
    return {
      displayName: contact.name?.display ?? undefined,
      phoneNumbers: numbers.flatMap((value) => (value ? [{ value }] : [])),
    };
  },
};

const CANCELLED = 'OS-PLUG-BARC-0006';
const REFUSED = 'OS-PLUG-BARC-0007';

export const barcodeScanner: BarcodeScanner = {
  async scan() {
    try {
      const { ScanResult } = await CapacitorBarcodeScanner.scanBarcode({ hint: CapacitorBarcodeScannerTypeHint.ALL });
      return ScanResult;
    } catch (failure) {
      const code = codeOf(failure);
      if (code === CANCELLED) return undefined;
      throw code === REFUSED ? new PermissionRefused() : failure;
    }
  },
};
