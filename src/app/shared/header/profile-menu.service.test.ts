/*
 * Checks when the side menu opens and when its button is offered, using the menu service with
 * fakes for renewal, tracking and tabs. The first test prepares stored token values and calls
 * `openDrawer`. The second changes the live token, the configuration and an event in turn, and
 * reads `isOffered` after each change.
 */
import { TestBed } from '@angular/core/testing';
import { SegmentService } from '@core/analytics/segment.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { DataEventsService } from '@core/events/data-events.service';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { RefreshTokenHandlerService } from '@core/session/refresh-token-handler.service';
import { SETTINGS } from '@core/settings';
import { idToken, tokenExpiry, userUUID } from '@core/storage/stored-keys';
import { AppConfigurationService } from '@core/tabs/app-configuration.service';
import { TabsService } from '@core/tabs/tabs.service';
import { beforeEach, expect, test, vi } from 'vitest';
import { ProfileMenuService } from './profile-menu.service';

const setPage = vi.fn();
const callRefreshToken = vi.fn();

// The mocks are shared by all cases, so without a reset the calls of earlier cases would count in
// the checks below.
beforeEach(() => {
  for (const mock of [setPage, callRefreshToken]) mock.mockReset();
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { appVersion: '4.0.0' } },
      { provide: RefreshTokenHandlerService, useValue: { callRefreshToken } },
      { provide: SegmentService, useValue: { setPage } },
      { provide: TabsService, useValue: { selectedTabNumber: () => 2 } },
      {
        provide: TrackingService,
        useValue: {
          segmentTrack: () => undefined,
          getSegmentObjectForProfile: () => ({}),
          appendPlanIdSegmentTrackProperties: (page: object) => ({ ...page, plan_id: '9' }),
        },
      },
    ],
  });
});

// After an expired token, the menu stays closed if the renewal succeeds or its end closes the
// session. The other two ends leave the token expired, but the menu still opens.
test.each([
  ['live', undefined, true],
  ['expired', 'renewed', false],
  ['expired', 'refused', false],
  ['expired', 'unanswered', true],
  ['expired', 'serverError', true],
])('opens the menu for a token that is %s and a renewal that ends as %s: %s', async (token, end, opens) => {
  idToken.set('a.b.c');
  userUUID.set('u1');
  // One millisecond in the past counts as expired, one minute ahead as live.
  tokenExpiry.set(String(Date.now() + (token === 'expired' ? -1 : 60_000)));
  callRefreshToken.mockResolvedValue(end);
  const menu = TestBed.inject(ProfileMenuService);
  await menu.openDrawer();
  expect(menu.isOpen()).toBe(opens);
  expect(callRefreshToken).toHaveBeenCalledTimes(token === 'expired' ? 1 : 0);
  const page = { name: 'Profile Page', version: '4.0.0', tab_position: 2, plan_id: '9' };
  // The `plan_id` shows that the page went through the tracking service first. If the menu stays
  // closed, no page may be reported.
  expect(setPage.mock.calls).toEqual(opens ? [[page]] : []);
});

test('offers the menu to signed-in users, but not during maintenance or in an unsupported browser', () => {
  const menu = TestBed.inject(ProfileMenuService);
  const { configApiData } = TestBed.inject(AppConfigurationService);
  expect(menu.isOffered()).toBe(false);
  TestBed.inject(LiveTokensService).idToken.set('a.b.c');
  expect(menu.isOffered()).toBe(true);
  configApiData.set({ maintenance: { enable: true } });
  expect(menu.isOffered()).toBe(false);
  // End the maintenance first, so that only the event can hide the button in the last check.
  configApiData.set({});
  TestBed.inject(DataEventsService).setDataEvent('disable_header', true);
  expect(menu.isOffered()).toBe(false);
});
