/** Pages of the device's own settings: how its owner unlocks it on iOS and on Android, and what this app may do. */
export type SettingsPage = 'touch' | 'security' | 'application_details';

export abstract class DeviceSettings {
  /** False where the app can't open them: the user has to find them alone. */
  abstract open(page: SettingsPage): Promise<boolean>;
}
