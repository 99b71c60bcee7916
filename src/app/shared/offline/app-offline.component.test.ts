/*
 * Renders the offline page with the app's real country rules, and stubs only the settings and the
 * tracking. The tests count the buttons of the tips and follow which one is expanded.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { SETTINGS } from '@core/settings';
import { expect, test } from 'vitest';
import { AppOfflineComponent } from './app-offline.component';

async function draw(countryCode: string) {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode } },
      { provide: TrackingService, useValue: { segmentTrack: () => undefined } },
    ],
  });
  const fixture = TestBed.createComponent(AppOfflineComponent);
  await fixture.whenStable();
  return { fixture, notes: [...fixture.nativeElement.querySelectorAll('li button')] as HTMLElement[] };
}

test.each([
  ['PA', 3],
  ['NI', 3],
  ['SV', 4],
])('the offline page of country %s lists %i things to check', async (country, count) => {
  expect((await draw(country)).notes).toHaveLength(count);
});

test('the offline page opens one tip at a time, and closes it when it is pressed again', async () => {
  const { fixture, notes } = await draw('SV');
  // Presses one tip, waits until the change is rendered, and returns the index of the first
  // expanded tip, or -1 if all are closed. As the first match wins, getting 1 after tip 0 was open
  // proves that tip 0 has closed.
  const openAfter = async (note: number) => {
    notes[note]?.click();
    await fixture.whenStable();
    return notes.map((button) => button.getAttribute('aria-expanded')).indexOf('true');
  };
  expect([await openAfter(0), await openAfter(1), await openAfter(1)]).toEqual([0, 1, -1]);
});
