import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { EngagementService } from '@core/analytics/engagement.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { MenuService } from '@core/session/menu.service';
import { SessionEndService } from '@core/session/session-end.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS, type Settings } from '@core/settings';
import { AppConfigurationService } from '@core/tabs/app-configuration.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { NotificationsService } from '@core/analytics/notifications.service';
import { beforeEach, expect, test } from 'vitest';
import { BusinessUsersService } from './business-users.service';
import { MenuComponent } from './menu.component';

let log: string[];
const note = (what: string) => (value?: unknown) =>
  void log.push(typeof value === 'string' ? `${what} ${value}` : what);

beforeEach(() => (log = []));

interface Session extends Partial<Settings> {
  hasNoPassword?: boolean;
  notifications?: boolean;
  url?: string;
}

async function draw({ hasNoPassword = false, notifications = false, url = '/', ...settings }: Session) {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      {
        provide: SETTINGS,
        useValue: { countryCode: 'PA', releaseEnv: 'PROD', buildNumber: '7', ...settings } satisfies Partial<Settings>,
      },
      { provide: AppConfigurationService, useValue: { getConfigApiEnableStatusByKey: () => notifications } },
      { provide: BusinessUsersService, useValue: { open: note('users') } },
      { provide: EngagementService, useValue: { unviewedCardCount: signal(3) } },
      { provide: LoadingService, useValue: { during: (_tag: string, work: () => unknown) => work() } },
      { provide: MenuService, useValue: { doAuth0Logout: note('sign out') } },
      { provide: NavigatorService, useValue: { forward: note('open') } },
      { provide: NotificationsService, useValue: { navigateToNotifications: note('notifications') } },
      { provide: Router, useValue: { url } },
      {
        provide: SessionEndService,
        useValue: { restrictModifyProfileFeature: note('ask'), showLogoutConfirmationAlert: note('confirm') },
      },
      { provide: TokensService, useValue: { isHEOTPUserLoggedIn: () => hasNoPassword } },
      {
        provide: TrackingService,
        useValue: {
          segmentTrack: note('track'),
          segmentTrackWithAccountDetails: note('track'),
          getSegmentObjectForProfile: () => ({}),
        },
      },
    ],
  });
  const fixture = TestBed.createComponent(MenuComponent);
  const page: HTMLElement = fixture.nativeElement;
  page.addEventListener('click', note('menu closes'));
  await fixture.whenStable();
  return { page, press: (id: string) => page.querySelector<HTMLElement>(`#${id}`)?.click() };
}

test.each<[string, Session, string[]]>([
  [
    'leads to the profile, the business users and the security settings',
    {},
    ['onModifyProfile', 'onClickUser', 'onGlobalLogout'],
  ],
  [
    'has an entry for privacy in Colombia',
    { countryCode: 'CO' },
    ['onModifyProfile', 'onClickUser', 'onGlobalLogout', 'privacy'],
  ],
  [
    'has no entry for business users if they are switched off',
    { enableUserRoles: 'false' },
    ['onModifyProfile', 'onGlobalLogout'],
  ],
  [
    'begins with the notifications if there are any',
    { notifications: true },
    ['notification', 'onModifyProfile', 'onClickUser', 'onGlobalLogout'],
  ],
  [
    'ends with an entry for signing in if the session has no password',
    { hasNoPassword: true },
    ['onModifyProfile', 'onClickUser', 'onGlobalLogout', 'gotTologin'],
  ],
])('the side menu %s', async (_, session, ids) => {
  const { page } = await draw(session);
  expect([...page.querySelectorAll('li button')].map(({ id }) => id)).toEqual(ids);
});

test.each<[string, Session, string[]]>([
  ['onModifyProfile', {}, ['track Profile Modify Clicked', 'open /perfil', 'menu closes']],
  ['onModifyProfile', { url: '/perfil' }, ['menu closes']],
  ['onModifyProfile', { hasNoPassword: true }, ['ask']],
  ['onGlobalLogout', {}, ['open /seguridad', 'menu closes']],
  ['onGlobalLogout', { hasNoPassword: true }, ['ask']],
  ['gotTologin', { hasNoPassword: true }, ['confirm']],
  ['onClickUser', {}, ['track Menu Item Clicked', 'users', 'menu closes']],
  ['logoutImg', {}, ['sign out', 'menu closes']],
])('pressing %s in the side menu with the session %o leads to %o', async (id, session, steps) => {
  const { press } = await draw(session);
  press(id);
  expect(log).toEqual(steps);
});

test.each([
  ['PROD', false],
  ['prod', false],
  ['', false],
  ['sandbox', true],
])('the environment "%s" shows the build number: %s', async (releaseEnv, isShown) => {
  const { page } = await draw({ releaseEnv });
  expect(page.textContent?.includes('Build #')).toBe(isShown);
});
