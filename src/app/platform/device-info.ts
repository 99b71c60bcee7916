import type { Observable } from 'rxjs';

export interface DeviceDescription {
  model: string;
  manufacturer: string;
  version: string;
  platform: string;
}

export abstract class DeviceInfo {
  /**
   * Returns the device's model, manufacturer, platform and system version. Undefined if they are unknown, as in
   * browsers.
   */
  abstract describe(): DeviceDescription | undefined;
}

export abstract class NetworkInfo {
  /** Returns the kind of connection: "wifi", "4g", "none" … Undefined if the platform doesn't report it. */
  abstract connectionType(): string | undefined;
  abstract isOnline(): boolean;
  /** Emits on every change of the connection. */
  abstract readonly changes: Observable<void>;
}

export abstract class LocationPermission {
  /**
   * Resolves with the status of the location permission in upper case, such as "GRANTED", or "NOT_REQUESTED" until the
   * user has been asked.
   */
  abstract status(): Promise<string>;
  /** Requests the exact location, for which the system asks the user. Rejects if no location is available. */
  abstract request(): Promise<void>;
}

/**
 * Returns the app's word for the status of the location permission. The platform's "prompt" means that the user hasn't
 * been asked yet, and Android's "prompt-with-rationale" that they have refused once.
 */
export function locationStatus(answer: string): string {
  const status = answer.toUpperCase();
  if (status === 'PROMPT') return 'NOT_REQUESTED';
  return status.startsWith('PROMPT') ? 'DENIED_ONCE' : status;
}
