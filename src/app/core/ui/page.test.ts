/*
 * Checks page names, layout and back-button handling with the real services, a router that accepts
 * every address and a fake Ionic platform. Each test calls `setUp` before it injects a service,
 * because the test bed takes no more providers once something has been injected. Tests that depend
 * on the window's width set it with `resize` before they create the layout service.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { Subject } from 'rxjs';
import { describe, expect, test, vi } from 'vitest';
import { EventsService } from '../events/events.service';
import { SETTINGS, Settings } from '../settings';
import { BackButtonService } from './back-button.service';
import { LayoutService } from './layout.service';
import { PageService } from './page.service';

@Component({ template: '' })
class EmptyPage {}

/**
 * Stubs the width before it sends the event, so that listeners already read the new value. The
 * stub alone would notify nobody.
 */
const resize = (width: number) => {
  vi.stubGlobal('innerWidth', width);
  window.dispatchEvent(new Event('resize'));
};

/**
 * Provides a fake platform. `userAgent` is the system that the browser runs on. Returns the registered back-button
 * handlers.
 */
function setUp(settings: Partial<Settings>, userAgent = 'desktop') {
  const handlers = new Set<unknown>();
  const platform = {
    is: (system: string) => system === userAgent,
    backButton: Object.assign(new Subject(), {
      subscribeWithPriority: (priority: number, handler: unknown) => {
        // Only handlers with priority 0 are counted, so a registration with another priority
        // leaves the set empty. A set holds the same function once, but two separate closures
        // count as two.
        if (priority === 0) handlers.add(handler);
        return { unsubscribe: () => handlers.delete(handler) };
      },
    }),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: EmptyPage }]),
      { provide: SETTINGS, useValue: { countryCode: 'PA', isBrowserBuild: 'true', platformBuild: 'web', ...settings } },
      { provide: Platform, useValue: platform },
    ],
  });
  // This is the live set, so a test can read its size after later calls.
  return handlers;
}

describe('Page, layout and back button', () => {
  test('know the name of the page and the address of the one before it', async () => {
    setUp({});
    const page = TestBed.inject(PageService);
    const router = TestBed.inject(Router);
    await router.navigateByUrl('/ingresar/correo-contraseña?a=1');
    // The router starts at "/", so this is the previous address after the first navigation.
    expect(page.getPreviousScreen()).toBe('/');
    expect(page.getPageName()).toBe('correo-contraseña');

    await router.navigateByUrl('/movil/facturacion?tab=2');
    expect(page.getPageName()).toBe('facturacion');
    expect(page.getCurrentScreen()).toBe('/movil/facturacion?tab=2');
    // The router percent-encodes the "ñ", so the address is decoded before the comparison. The
    // page name above comes back decoded already.
    expect(decodeURI(page.getPreviousScreen())).toBe('/ingresar/correo-contraseña?a=1');
  });

  test.each([
    ['a=1&b&a=3', { a: '3', b: undefined }],
    ['token=ab==&url=x?y=1', { token: 'ab==', url: 'x?y=1' }],
  ])('parse the query %s', (query, params) => {
    setUp({});
    // The last value wins if a name occurs twice, and only the first "=" separates a name from its
    // value, so "token=ab==" gives "ab==".
    expect(TestBed.inject(PageService).parseParams(query)).toEqual(params);
  });

  test('follow the width of a browser window, and hide the tab bar only in narrow ones', () => {
    // 768 is the widest window that still counts as narrow, and 769 the first that counts as
    // desktop.
    resize(768);
    setUp({});
    const layout = TestBed.inject(LayoutService);
    const states: string[] = [];
    TestBed.inject(EventsService).subscribe('open_accounts', (state) => states.push(state));
    const page = TestBed.inject(PageService);

    expect(layout.isDesktop()).toBe(false);
    page.hideTabBar('hide');
    resize(769);
    expect(layout.isDesktop()).toBe(true);
    // The window is wide now, so this call must emit nothing, and `states` keeps only the earlier
    // "hide".
    page.hideTabBar('show');
    expect(states).toEqual(['hide']);
  });

  test('keep the layout that a device started with', () => {
    resize(400);
    setUp({ isBrowserBuild: 'false', platformBuild: 'ios' });
    const layout = TestBed.inject(LayoutService);
    // In a browser build this width would switch to the desktop layout.
    resize(1000);
    expect(layout.isDesktop()).toBe(false);
  });

  test.each([
    [{ isBrowserBuild: 'true', platformBuild: 'web' }, 'ios', ['web', true, false, false]],
    [{ isBrowserBuild: 'true', platformBuild: 'web' }, 'desktop', ['web', false, false, true]],
    [{ isBrowserBuild: 'false', platformBuild: 'android' }, 'desktop', ['android', false, true, false]],
  ] as const)('recognise the platform of the build %o in a browser on %s', (settings, system, answers) => {
    setUp(settings, system);
    const layout = TestBed.inject(LayoutService);
    expect([layout.getPlatform(), layout.isIOS(), layout.isAndroid(), layout.isPlatformDesktop()]).toEqual(answers);
  });

  test.each([
    ['android', 1],
    ['ios', 0],
  ] as const)('register one back-button handler, on Android only: %s', (platformBuild, held) => {
    const handlers = setUp({ isBrowserBuild: 'false', platformBuild });
    const backButton = TestBed.inject(BackButtonService);
    backButton.preventBackNavigationAndroid();
    // The second call must not leave a second handler behind.
    backButton.preventBackNavigationAndroid();
    expect(handlers.size).toBe(held);
    // On iOS nothing was registered, so this also checks that the call copes with having nothing
    // to remove.
    backButton.unsubscribeAndroidBackPrevent();
    expect(handlers.size).toBe(0);
  });
});
