/**
 * Pages of the device's settings: screen lock on iOS ("touch") and on Android ("security"), and the permissions of this
 * app.
 */
export type SettingsPage = 'touch' | 'security' | 'application_details';

export abstract class DeviceSettings {
  /** Opens a page of the settings. Resolves with false if the app can't open it, so that the user has to find it. */
  abstract open(page: SettingsPage): Promise<boolean>;
}
