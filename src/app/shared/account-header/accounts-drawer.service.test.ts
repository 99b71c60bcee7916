/*
 * Tests when the drawer opens and closes, with a stub in place of the modal and of the token
 * renewal. The router is real, so that a navigation triggers the closing just as in the app.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { expect, test, vi } from 'vitest';
import { TrackingService } from '@core/analytics/tracking.service';
import { RefreshTokenHandlerService } from '@core/session/refresh-token-handler.service';
import { ModalsService } from '@core/ui/modals.service';
import { PageService } from '@core/ui/page.service';
import { AccountsDrawerService } from './accounts-drawer.service';

/**
 * Without an argument the token counts as valid. With one, it counts as expired, and the renewal
 * gives that result.
 */
function setUp(renewal?: 'renewed' | 'refused') {
  let dismissed: () => void = () => undefined;
  const gone = new Promise<void>((done) => (dismissed = done));
  // Dismissing the stub resolves `gone`, on which `openAccounts` waits, as a real modal would do.
  const modal = { onWillDismiss: () => gone, dismiss: vi.fn(async () => dismissed()) };
  const open = vi.fn(async () => modal);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      { provide: ModalsService, useValue: { open } },
      { provide: PageService, useValue: { hideTabBar: vi.fn() } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
      {
        provide: RefreshTokenHandlerService,
        useValue: { isTokenExpired: () => renewal !== undefined, callRefreshToken: async () => renewal },
      },
    ],
  });
  return { drawer: TestBed.inject(AccountsDrawerService), open };
}

test('opens the drawer once, even if two headers ask for it, and closes it when the page changes', async () => {
  const { drawer, open } = setUp();
  // Both calls start before either can finish. The promise is awaited only after the navigation,
  // because the first call lasts until the drawer is dismissed.
  const closed = Promise.all([drawer.openAccounts(), drawer.openAccounts()]);
  await vi.waitFor(() => expect(open).toHaveBeenCalled());
  expect(drawer.isOpen()).toBe(true);
  await TestBed.inject(Router).navigateByUrl('/perfil');
  await closed;
  expect(drawer.isOpen()).toBe(false);
  expect(open).toHaveBeenCalledOnce();
});

test('keeps the drawer closed when the session has ended', async () => {
  const { drawer, open } = setUp('refused');
  await drawer.openAccounts();
  expect(open).not.toHaveBeenCalled();
  expect(drawer.isOpen()).toBe(false);
});
