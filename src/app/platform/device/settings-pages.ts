/*
 * Opens a page of the phone's own settings, chosen by name from a table with one target per
 * system.
 */
import { AndroidSettings, IOSSettings, NativeSettings } from 'capacitor-native-settings';
import { DeviceSettings, SettingsPage } from '../device-settings';

const pages: Record<SettingsPage, { optionAndroid: AndroidSettings; optionIOS: IOSSettings }> = {
  touch: { optionAndroid: AndroidSettings.Security, optionIOS: IOSSettings.TouchIdPasscode },
  security: { optionAndroid: AndroidSettings.Security, optionIOS: IOSSettings.TouchIdPasscode },
  application_details: { optionAndroid: AndroidSettings.ApplicationDetails, optionIOS: IOSSettings.App },
};

export const settingsPages: DeviceSettings = {
  // A rejected call counts as status false, so callers need no error handling.
  open: async (page) => (await NativeSettings.open(pages[page]).catch(() => ({ status: false }))).status,
};
