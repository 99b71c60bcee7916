/*
 * Records calls that would change the device's screen or quit the app. They have no other effect,
 * so the page stays open after `exitApp`.
 */
import type { DeviceShell } from '../device-shell';
import type { SimulatedDevice } from './simulated-device';

export const deviceShell = (device: SimulatedDevice): DeviceShell => ({
  hideSplash: device.noteCalls('shell', 'hideSplash'),
  useLightStatusBar: device.noteCalls('shell', 'useLightStatusBar'),
  separateStatusBar: device.noteCalls('shell', 'separateStatusBar'),
  exitApp: device.noteCalls('shell', 'exitApp'),
});
