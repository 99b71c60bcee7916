import { Provider } from '@angular/core';
import { webPlatform } from './web';

/**
 * Chooses the device behind the interfaces of this folder: the browser for the web build, the device for a
 * device build, and, when a device build runs in a plain browser, a simulated device that can be scripted.
 */
export async function providePlatform(isWebBuild: boolean): Promise<Provider[]> {
  if (isWebBuild) return webPlatform;
  const { Capacitor } = await import('@capacitor/core');
  return Capacitor.isNativePlatform()
    ? (await import('./device/device')).devicePlatform()
    : (await import('./simulated/simulated-platform')).simulatedPlatform();
}
