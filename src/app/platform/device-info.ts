import type { Observable } from 'rxjs';

export interface DeviceDescription {
  model: string;
  manufacturer: string;
  version: string;
  platform: string;
}

export abstract class DeviceInfo {
  /** Undefined if the device doesn't report its model. */
  abstract describe(): DeviceDescription | undefined;
}

export abstract class NetworkInfo {
  /** "wifi", "4g", "none" …; undefined if the platform doesn't report it. */
  abstract connectionType(): string | undefined;
  abstract isOnline(): boolean;
  /** Emits on every change of the connection. */
  abstract readonly changes: Observable<void>;
}

export abstract class LocationPermission {
  /** Status in upper case, such as "GRANTED"; "NOT_REQUESTED" until the user has been asked. */
  abstract status(): Promise<string>;
  /** Requests the exact location, for which the system asks the user. Rejects if no location is available. */
  abstract request(): Promise<void>;
}

/**
 * Translates the platform's word for the location permission. "prompt" means that the user hasn't been asked yet, and
 * Android's "prompt-with-rationale" that they have refused once.
 */
export function locationStatus(said: string): string {
  const status = said.toUpperCase();
  if (status === 'PROMPT') return 'NOT_REQUESTED';
  return status.startsWith('PROMPT') ? 'DENIED_ONCE' : status;
}
