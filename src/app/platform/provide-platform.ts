import { Provider } from '@angular/core';
import { webPlatform } from './web';

/**
 * Returns the implementations of this folder's interfaces: the browser's for the web build, those of the device for a
 * device build, and a simulated device, which tests can control, for a device build that runs in a plain browser.
 */
export async function providePlatform(isWebBuild: boolean): Promise<Provider[]> {
  if (isWebBuild) return webPlatform;
  const { Capacitor } = await import('@capacitor/core');
  return Capacitor.isNativePlatform()
    ? (await import('./device/device')).devicePlatform()
    : (await import('./simulated/simulated-platform')).simulatedPlatform();
}
