import { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } from '@capacitor/barcode-scanner';
import { Contacts } from '@capacitor-community/contacts';
import { BarcodeScanner, ContactsPicker, PermissionRefused } from '../pickers';
import { codeOf } from './answers';

export const contactsPicker: ContactsPicker = {
  /**
   * Picks a contact. The promise never settles if the user leaves the system's list without a choice. The next call
   * starts again.
   */
  async pick() {
    const { contacts } = await Contacts.requestPermissions();
    // Stop here after a refusal: Android allows a second request, and `pickContact` would make it at once.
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
