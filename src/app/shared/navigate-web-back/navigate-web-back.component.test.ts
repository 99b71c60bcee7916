/*
 * Presses the back button with different inputs and checks which single branch of the component's
 * handler runs. The stubs record each call with its arguments in `log`, so a wrong route or option
 * fails a test just as a wrong branch does. `press` subscribes to the component's output too,
 * which puts the page's own handling into the same list.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { EventsService } from '@core/events/events.service';
import { EXPRESS_LOGIN_BACK_CLICKED } from '@core/names/routes';
import { SessionEndService } from '@core/session/session-end.service';
import { idToken } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';
import { PageService } from '@core/ui/page.service';
import { beforeEach, expect, test } from 'vitest';
import { NavigateWebBackComponent } from './navigate-web-back.component';

let log: unknown[];
/**
 * The stubs read this when the button is pressed, and `beforeEach` doesn't reset it, so each test
 * sets it before calling `press`.
 */
let device: 'ipad' | 'desktop';
/**
 * Builds a stub that logs its name and then its arguments: `note('to')('/mas')` adds `['to',
 * '/mas']`, and a call without arguments adds only the name.
 */
const note =
  (name: string) =>
  (...details: unknown[]) =>
    void log.push([name, ...details]);

beforeEach(() => {
  log = [];
  TestBed.configureTestingModule({
    providers: [
      { provide: EventsService, useValue: { publish: note('publish') } },
      { provide: LayoutService, useValue: { isIOS: () => device === 'ipad' } },
      { provide: NavController, useValue: { navigateBack: note('to') } },
      { provide: PageService, useValue: { navigateBack: note('history back') } },
      { provide: Platform, useValue: { is: (name: string) => name === device } },
      { provide: SessionEndService, useValue: { logout: note('sign out'), clearSession: note('end session') } },
    ],
  });
});

// The first case also gives a route, but expects only 'host': handling by the page takes
// precedence over `previousRoute`.
test.each([
  [
    'lets the page decide if the page handles the press',
    { canDisableBackRedirection: true, previousRoute: '/mas' },
    [['host']],
  ],
  ['signs out a user who has signed in through Auth0', { auth0User: true }, [['sign out']]],
  [
    'ends an expired session',
    { previousRoute: EXPRESS_LOGIN_BACK_CLICKED },
    [['end session', { sessionExpired: true, skipUserTypeChoice: true }]],
  ],
  ['opens the page that is given to return to', { previousRoute: '/movil/compras' }, [['to', '/movil/compras']]],
  [
    'goes back in the browser’s history if no page is given',
    {},
    [['publish', 'hide_alert_component'], ['history back']],
  ],
])('the desktop back button %s', async (_, inputs, steps) => {
  device = 'desktop';
  await press(inputs);
  expect(log).toEqual(steps);
});

test('on an iPad, goes back and deletes the stored session of an Auth0 user in place of signing them out', async () => {
  device = 'ipad';
  // Stored first so that the last check means something: with no token to begin with, it could
  // pass even if nothing were deleted.
  idToken.set('a.b.c');
  await press({ auth0User: true });
  expect(log).toEqual([['history back']]);
  expect(idToken.get()).toBeUndefined();
});

async function press(inputs: Record<string, unknown>): Promise<void> {
  const fixture = TestBed.createComponent(NavigateWebBackComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  // An output doesn't replay earlier events, so this subscription must exist before the click.
  fixture.componentInstance.actionOnBackClick.subscribe(() => log.push(['host']));
  await fixture.whenStable();
  fixture.nativeElement.querySelector('#backClickedBtn').click();
}
