export interface PickedContact {
  displayName?: string;
  phoneNumbers: { value: string }[];
}

export class PermissionRefused extends Error {}

export abstract class ContactsPicker {
  /** Nothing when the user picked none; rejects with PermissionRefused when the app may not read contacts. */
  abstract pick(): Promise<PickedContact | undefined>;
}

export abstract class BarcodeScanner {
  /** Nothing when the user cancelled; rejects with PermissionRefused without access to the camera. */
  abstract scan(): Promise<string | undefined>;
}
