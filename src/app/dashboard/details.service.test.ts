/*
 * Checks what `openOutside` resolves with, since a widget decides by this result whether to load
 * again. A simulated device takes the place of the real browser.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { TrackingService } from '@core/analytics/tracking.service';
import { android, setUpDevice, web } from '@core/browser/testing/device';
import { DetailsService } from './details.service';

/**
 * Providers can't be overridden once the injector is in use, so `inject` has to come last.
 */
function details(settings: Parameters<typeof setUpDevice>[0]) {
  const device = setUpDevice(settings);
  TestBed.overrideProvider(TrackingService, { useValue: {} });
  return { device, service: TestBed.inject(DetailsService) };
}

test('a device build detects the return from an outside page, and ignores a second quick tap on the link', async () => {
  const { device, service } = details({ ...android, countryCode: 'SV' });
  // Not awaited here: this promise stays pending until `loadStart` completes, which leaves the
  // page open while the second tap arrives.
  const first = service.openOutside('https://x/1', 'Llamadas');
  await expect(service.openOutside('https://x/1', 'Llamadas')).resolves.toBe(false);
  device.loadStart.complete();
  await expect(first).resolves.toBe(true);
  expect(device.open).toHaveBeenCalledOnce();
});

// In both cases the page must still open once, although the result is false.
test.each([
  ['the web build', { ...web, countryCode: 'GT' as const }],
  ['a device build in Nicaragua', { ...android, countryCode: 'NI' as const }],
])('%s does not detect the return from an outside page', async (_, settings) => {
  const { device, service } = details(settings);
  await expect(service.openOutside('https://x/1', 'Llamadas')).resolves.toBe(false);
  expect(device.open).toHaveBeenCalledOnce();
});
