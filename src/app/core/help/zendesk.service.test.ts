import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { webPlatform } from '@platform/web';
import { TrackingService } from '../analytics/tracking.service';
import { KeldaApiService } from '../api/kelda-api.service';
import { BrowserService } from '../browser/browser.service';
import { SessionState } from '../state/session-state';
import { SETTINGS } from '../settings';
import { userUUID, zendeskHelp, zendeskToken } from '../storage/stored-keys';
import { LayoutService } from '../ui/layout.service';
import { LoadingService } from '../ui/loading.service';
import { ZendeskService } from './zendesk.service';

const settings = { countryCode: 'PA', zendeskKey: 'k', zendeskScriptUrl: 'https://chat.example/snippet.js' };
/**
 * Builds a token of three parts separated by points, of which only the middle one matters here:
 * the expiry time as Base64-encoded JSON.
 */
const chatToken = (exp: number) => `h.${btoa(JSON.stringify({ exp }))}.s`;
/**
 * Expiry times are in seconds, but `Date.now()` returns milliseconds. This one is an hour ahead.
 */
const later = Date.now() / 1000 + 3600;

const openBrowser = vi.fn();
const segmentTrack = vi.fn();
const getData = vi.fn();
/**
 * The service receives this very object, so a test can replace one of its functions even after the
 * service was created.
 */
const layout = { isIOS: () => false, isDesktop: () => false, isPlatformBrowser: () => true };
let listeners: Record<string, (value?: number) => void>;
let commands: string[];
let zendesk: ZendeskService;

/** Simulates the loaded script of the chat, with a widget that reports when it opens and closes. */
async function loadWidget(): Promise<void> {
  zendesk.callZendeskScript();
  // The widget must be in place before the `load` event below, because `loadChatWidget` reads
  // `window.zE` when that event fires.
  window.zE = ((target: string, command: string, value?: never) => {
    if (target === 'messenger:on') {
      listeners[command] = value as never;
      return;
    }
    commands.push(command);
    // The third argument of "loginUser" is a function that expects a callback. Calling it at once
    // records the token directly after the command.
    if (command === 'loginUser') (value as unknown as (take: (token: string) => void) => void)((t) => commands.push(t));
    // Reports the change to the listener, as a real widget would. No listener may be registered
    // yet, hence the `?.`.
    if (command === 'open' || command === 'close') listeners[command]?.();
  }) as typeof window.zE;
  document.getElementById('ze-snippet')?.dispatchEvent(new Event('load'));
  await vi.waitFor(() => expect(zendesk.isZenDeskScriptLoaded()).toBe(true));
}

beforeEach(() => {
  listeners = {};
  commands = [];
  layout.isIOS = layout.isDesktop = () => false;
  vi.clearAllMocks();
  // Also replaces the rejected or pending answer that an earlier test may have set.
  getData.mockResolvedValue({ token: chatToken(later) });
  userUUID.set('user-1');
  zendeskHelp.set({ enable_zendesk: true, help_url: 'https://help.example' });
  TestBed.configureTestingModule({
    providers: [
      ...webPlatform,
      { provide: SETTINGS, useValue: settings },
      { provide: LayoutService, useValue: layout },
      { provide: BrowserService, useValue: { openBrowser } },
      { provide: TrackingService, useValue: { segmentTrack } },
      { provide: KeldaApiService, useValue: { getData, appServer: 'https://unara' } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
    ],
  });
  zendesk = TestBed.inject(ZendeskService);
});
// The script element and `window.zE` belong to the page and not to the `TestBed`, so they would
// otherwise remain for the next test.
afterEach(() => {
  document.getElementById('ze-snippet')?.remove();
  delete window.zE;
});

describe('the help action', () => {
  test('opens the chat, and closes it on a second tap', async () => {
    await loadWidget();
    await vi.waitFor(() => expect(commands).toEqual(['loginUser', chatToken(later), 'close', 'hide', 'hide']));
    // Forgets the commands sent while loading, so that the list below contains only those of the
    // two taps.
    commands.length = 0;

    await zendesk.openZendeskORHelp();
    expect(zendesk.isZendeskOpen()).toBe(true);
    await zendesk.openZendeskORHelp();
    expect(zendesk.isZendeskOpen()).toBe(false);
    expect(commands).toEqual(['show', 'open', 'close', 'hide']);
    // The single call took place during loading. Its token is valid for an hour, so neither tap
    // requests another.
    expect(getData).toHaveBeenCalledOnce();
    expect(openBrowser).not.toHaveBeenCalled();
  });

  test.each([
    ['on iOS', () => (layout.isIOS = () => true)],
    ['if the chat is disabled', () => zendeskHelp.set({ enable_zendesk: false, help_url: 'https://help.example' })],
    ['before the chat has loaded', () => undefined],
  ])('opens the help page %s', async (_, prepare) => {
    // Runs after `beforeEach`, which would otherwise overwrite the changed layout or setting.
    prepare();
    await zendesk.openZendeskORHelp();
    expect(openBrowser).toHaveBeenCalledWith('https://help.example', '', '_system');
  });
});

test('keeps the chat button visible on a wide page', async () => {
  layout.isDesktop = () => true;
  await loadWidget();
  // The first two entries are "loginUser" and its token. On a narrow page, "close" and "hide"
  // follow them instead.
  await vi.waitFor(() => expect(commands.slice(2)).toEqual(['show', 'close']));
});

test('opens the chat even if its expired token cannot be renewed', async () => {
  await loadWidget();
  // This token expired one second after the start of 1970, so opening the chat requires a new one,
  // which the rejected request below doesn't deliver.
  zendeskToken.set(chatToken(1));
  commands.length = 0;
  getData.mockRejectedValue({ status: 500 });
  await zendesk.openZendeskORHelp();
  expect(commands).toEqual(['show', 'open']);
});

test('signs the user out of the chat, and prepares it for the next user without loading the script twice', async () => {
  await loadWidget();
  listeners['unreadMessages'](3);
  expect(zendesk.unreadMessagesCount()).toBe(3);
  commands.length = 0;
  TestBed.inject(SessionState).end();
  // The order of these commands isn't checked, and further ones may occur.
  expect(commands).toEqual(expect.arrayContaining(['logoutUser', 'close', 'hide']));
  expect(zendesk.unreadMessagesCount()).toBe(0);
  expect(zendesk.isZenDeskScriptLoaded()).toBe(false);

  userUUID.set('user-2');
  zendesk.callZendeskScript();
  // No `load` event is fired this time: the script is still on the page, and the service has to
  // become ready again without it.
  await vi.waitFor(() => expect(zendesk.isZenDeskScriptLoaded()).toBe(true));
  expect(document.querySelectorAll('#ze-snippet')).toHaveLength(1);
});

test('ignores a chat token that arrives after the sign-out', async () => {
  let answer = (_: { token: string }): void => undefined;
  // Keeps the request open until the test calls `answer`, so that the sign-out can happen in
  // between.
  getData.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  await loadWidget();
  TestBed.inject(SessionState).end();
  commands.length = 0;
  answer({ token: chatToken(later) });
  // A timer runs only after the pending promise callbacks, so a late "loginUser" would be in the
  // list by then.
  await new Promise((resolve) => setTimeout(resolve));
  expect(commands).toEqual([]);
  expect(zendeskToken.get()).toBeUndefined();
});
