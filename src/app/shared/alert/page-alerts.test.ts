/*
 * Checks the life of a page's banner: a message sent through EventEmitService appears on the page
 * it is meant for and goes when it is hidden or the user leaves. A host component connects a real
 * banner to pageAlerts, and several hosts stay alive side by side, like pages on top of each
 * other.
 */
import { Component, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { SETTINGS } from '@core/settings';
import { expect, test, vi } from 'vitest';
import { AlertComponent } from './alert.component';
import { pageAlerts } from './page-alerts';

@Component({ imports: [AlertComponent], template: '<kelda-alert />' })
class TestPage {
  private readonly alert = viewChild.required(AlertComponent);

  constructor() {
    // Passes the signal unread: a required view child has no value yet while the constructor runs.
    pageAlerts(this.alert);
  }
}

test('shows the banners of a page, and removes only those when the user leaves it', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode: 'PA' } },
      { provide: TrackingService, useValue: { segmentTrack: () => undefined } },
    ],
  });
  const address = vi.spyOn(TestBed.inject(Router), 'url', 'get');
  const events = TestBed.inject(EventEmitService);
  // The address is set first, because pageAlerts looks up the page's name once, during
  // construction.
  const open = async (url: string) => {
    address.mockReturnValue(url);
    const fixture = TestBed.createComponent(TestPage);
    await fixture.whenStable();
    const page: HTMLElement = fixture.nativeElement;
    return {
      leave: () => page.dispatchEvent(new CustomEvent('ionViewWillLeave')),
      text: async () => {
        await fixture.whenStable();
        return page.textContent?.trim();
      },
    };
  };

  const tab = await open('/movil/consumos');
  events.showAlert('Sin saldo', 'error');
  expect(await tab.text()).toBe('Sin saldo');
  events.hideAlert();
  expect(await tab.text()).toBe('');
  events.showAlert('Sin saldo', 'error');

  const details = await open('/movil/consumos/llamadas?data=llamadas');
  events.showAlert('Sin llamadas', 'error');
  // The latest message now belongs to the details page, so the tab's handler hides only its own
  // banner.
  tab.leave();
  expect(await details.text()).toBe('Sin llamadas');
  expect(await tab.text()).toBe('');

  details.leave();
  // Leaving cleared the shared message, so a page opened afterwards starts without it.
  expect(await (await open('/movil/consumos/llamadas')).text()).toBe('');
});
