import type { Observable } from 'rxjs';

export interface DeviceDescription {
  model: string;
  manufacturer: string;
  version: string;
  platform: string;
}

export abstract class DeviceInfo {
  /** Nothing when the device does not tell its model. */
  abstract describe(): DeviceDescription | undefined;
}

export abstract class NetworkInfo {
  /** "wifi", "4g", "none" …; nothing where the platform does not tell. */
  abstract connectionType(): string | undefined;
  abstract isOnline(): boolean;
  /** Emits on every change of the connection. */
  abstract readonly changes: Observable<void>;
}

export abstract class LocationPermission {
  /** As the device's diagnostics word it, such as "GRANTED"; "NOT_REQUESTED" until the user was asked. */
  abstract status(): Promise<string>;
  /** The system asks for the exact location. Fails while there is none. */
  abstract request(): Promise<void>;
}

/** Devices call it a prompt that is still to come; Android also says so after a first refusal, "with rationale". */
export function locationStatus(said: string): string {
  const status = said.toUpperCase();
  if (status === 'PROMPT') return 'NOT_REQUESTED';
  return status.startsWith('PROMPT') ? 'DENIED_ONCE' : status;
}
