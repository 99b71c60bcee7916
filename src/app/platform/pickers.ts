export interface PickedContact {
  displayName?: string;
  phoneNumbers: { value: string }[];
}

export class PermissionRefused extends Error {}

export abstract class ContactsPicker {
  /** Undefined if the user picked no contact; rejects with `PermissionRefused` if the app may not read contacts. */
  abstract pick(): Promise<PickedContact | undefined>;
}

export abstract class BarcodeScanner {
  /** Undefined if the user cancelled; rejects with `PermissionRefused` if the app may not use the camera. */
  abstract scan(): Promise<string | undefined>;
}
