export interface PickedContact {
  displayName?: string;
  phoneNumbers: { value: string }[];
}

export class PermissionRefused extends Error {}

export abstract class ContactsPicker {
  /**
   * Resolves with the person whom the user picked from the device's contacts, or undefined if they picked nobody.
   * Rejects with `PermissionRefused` if the app may not read the contacts.
   */
  abstract pick(): Promise<PickedContact | undefined>;
}

export abstract class BarcodeScanner {
  /**
   * Resolves with the scanned code, or undefined if the user cancelled. Rejects with `PermissionRefused` if the app may
   * not use the camera.
   */
  abstract scan(): Promise<string | undefined>;
}
