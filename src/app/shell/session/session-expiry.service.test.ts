/*
 * Tests which message SessionExpiry shows for a notice, and what it does once the message closes.
 * The services that would show alerts, renew tokens, sign out or navigate are replaced by mocks
 * shared by all tests, while the stored keys and the address decide whether the user is concerned.
 * A test first chooses the button with `press`, then calls `setUp` and `handle`, because `handle`
 * waits until the alert has closed.
 */
import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { MenuService } from '@core/session/menu.service';
import { RefreshTokenHandlerService } from '@core/session/refresh-token-handler.service';
import { SessionEndService } from '@core/session/session-end.service';
import { SetPasswordService } from '@core/session/set-password.service';
import { MemoryStore, testSession } from '@core/session/testing/test-session';
import { audience, hasPassword, idToken, isFromHeOTP, secureLogin } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { RELOAD_PAGE } from '../start/chunk-load-error-handler';
import { SessionExpiry } from './session-expiry.service';
import type { SessionNotice } from './session-notices';

const clearSession = vi.fn();
const callRefreshToken = vi.fn();
const doAuth0Logout = vi.fn();
const reloadPage = vi.fn();
const navigateToSignUpForSetPassword = vi.fn();
const presentCustomAlert = vi.fn();

/** Makes the next alert close as if the user had pressed the button with the label `text`. */
function press(text: string): void {
  presentCustomAlert.mockImplementation(async (_title, _message, buttons: { text: string; role: string }[]) => ({
    // A label that no button has gives an undefined role, like an alert that was closed without
    // pressing a button.
    onDidDismiss: async () => ({ role: buttons.find((button) => button.text === text)?.role }),
  }));
}

/**
 * Builds the service with its collaborators mocked. The translation stub strips the key's prefix,
 * so 'TRANSACTION.RETRY_BUTTON' becomes 'RETRY_BUTTON', and the loading stub simply runs the work.
 */
function setUp(auth0Enabled: 'true' | 'false' = 'false'): SessionExpiry {
  TestBed.configureTestingModule({
    providers: [
      testSession({ auth0Enabled, AUTH0_CLIENT_ID: 'client' }, new MemoryStore()),
      { provide: AlertsService, useValue: { presentCustomAlert } },
      { provide: LoadingService, useValue: { during: (_tag: string, work: () => unknown) => work() } },
      { provide: MenuService, useValue: { doAuth0Logout } },
      { provide: RELOAD_PAGE, useValue: reloadPage },
      { provide: RefreshTokenHandlerService, useValue: { callRefreshToken } },
      { provide: SessionEndService, useValue: { clearSession } },
      { provide: SetPasswordService, useValue: { navigateToSignUpForSetPassword } },
      { provide: TranslateService, useValue: { instant: (key: string) => key.replace(/^[A-Z_.]+\./, '') } },
    ],
  });
  return TestBed.inject(SessionExpiry);
}

beforeEach(() => {
  // Also drops the answer set by `press`, so a test whose alert should close must choose its own
  // button.
  vi.resetAllMocks();
  idToken.set('id');
  // Equals the AUTH0_CLIENT_ID given in `setUp`; the test about the move to Auth0 stores another
  // value.
  audience.set('client');
});

const retry = 'RETRY_BUTTON';

// Each row expects the title followed by the button labels. The refused session asks for a retry
// button but gets none, because its message ends the session.
test.each<[string, SessionNotice, string[]]>([
  ['expired', { name: 'refused', isShowRetryButton: true }, ['SESSION_EXPIRY_TITLE', 'CERRAR']],
  ['wrong clock', { name: 'clockIsWrong' }, ['', 'OK']],
  [
    'sign-out failed',
    { name: 'signOutFailed', isShowRetryButton: true },
    ['Ha ocurrido un error durante tu cierre de sesión.', 'ENTENDIDO', retry],
  ],
])('a message about the session has the right title and buttons: %s', async (_, notice, texts) => {
  press('');
  await setUp().handle(notice);
  const [title, , buttons] = presentCustomAlert.mock.calls[0];
  expect([title, ...buttons.map(({ text }: { text: string }) => text)]).toEqual(texts);
});

test('informs the user about the move to Auth0 when an older session ends', async () => {
  press('CERRAR');
  audience.set('older');
  await setUp('true').handle({ name: 'refused' });
  expect(presentCustomAlert.mock.calls[0][0]).toBe('¡Se ha completado la actualización de Kelda!');
  expect(clearSession).toHaveBeenCalledWith({ sessionExpired: true });
});

// Each row names the button, the notice and the one mock that must run, or undefined if none may.
// A refused session is cleared whichever way its message closes.
test.each<[string, SessionNotice, unknown]>([
  ['CERRAR', { name: 'refused', isShowRetryButton: true }, clearSession],
  ['', { name: 'refused' }, clearSession],
  [retry, { name: 'serverError', isShowRetryButton: true }, callRefreshToken],
  ['ENTENDIDO', { name: 'serverError', isShowRetryButton: true }, undefined],
  ['OK', { name: 'clockIsWrong' }, undefined],
  [retry, { name: 'signOutFailed', isShowRetryButton: true }, doAuth0Logout],
  ['ENTENDIDO', { name: 'signOutFailed', isShowRetryButton: true }, undefined],
])(
  'the button "%s" of %o runs only its own action, and the next message can appear',
  async (button, notice, action) => {
    press(button);
    await setUp().handle(notice);
    // Keeps only the mocks that were called, so an additional action would fail the test too.
    const called = [clearSession, callRefreshToken, doAuth0Logout].filter(({ mock }) => mock.calls.length);
    expect(called).toEqual(action ? [action] : []);
    // The id token is still the same, so this message appears only if closing the first one has
    // reset `noticeShownFor`. A refusal is used because it has no quiet time.
    await TestBed.inject(SessionExpiry).handle({ name: 'refused' });
    expect(presentCustomAlert).toHaveBeenCalledTimes(2);
  },
);

test('repeats the message about a failed renewal if a retry gets no answer, and reloads after a success', async () => {
  press(retry);
  // The first retry is unanswered, so `handle` runs again and opens a second alert; the second
  // retry succeeds and reloads. Pressing retry doesn't start the quiet time, which would suppress
  // the second alert.
  callRefreshToken.mockResolvedValueOnce('unanswered').mockResolvedValue('renewed');
  await setUp().handle({ name: 'serverError', isShowRetryButton: true });
  expect([presentCustomAlert.mock.calls.length, reloadPage.mock.calls.length]).toEqual([2, 1]);
});

test('shows no message on a sign-in page, without a session, or beside another message', async () => {
  const expiry = setUp();
  // The address is percent-encoded, so it matches a sign-in path only after decoding.
  TestBed.inject(Location).replaceState('/ingresar/correo-contrase%C3%B1a');
  await expiry.handle({ name: 'refused' });
  TestBed.inject(Location).replaceState('/mis-servicios');
  // This alert never opens completely, so its message stays pending and the call below can't be
  // awaited.
  presentCustomAlert.mockReturnValueOnce(new Promise(() => undefined));
  void expiry.handle({ name: 'refused' });
  await vi.waitFor(() => expect(presentCustomAlert).toHaveBeenCalled());
  await expiry.handle({ name: 'refused' });
  // With the token gone, `noticeShownFor` no longer matches it, so only the check for a missing
  // token stops this message.
  idToken.remove();
  await expiry.handle({ name: 'refused' });
  expect(presentCustomAlert).toHaveBeenCalledOnce();
});

test('asks users who signed in without their password for it when the session is refused', async () => {
  secureLogin.set('false');
  hasPassword.set(true);
  const expiry = setUp();
  await expiry.handle({ name: 'refused' });
  // The mocked navigation leaves the address unchanged, so the second refusal asks for the
  // password again.
  await expiry.handle({ name: 'refused' });
  // The page at this address already asks for the password, so the app must not open that page again.
  TestBed.inject(Location).replaceState('/movil/saldos/pago-he-login');
  await expiry.handle({ name: 'refused' });
  expect(navigateToSignUpForSetPassword.mock.calls).toEqual([[true], [true]]);
  expect(presentCustomAlert).not.toHaveBeenCalled();

  // This button has the role 'close', which starts the quiet time of 60,000 ms for server errors.
  press('ENTENDIDO');
  await expiry.handle({ name: 'serverError' });
  // The user has just closed the message about a server error, so another server error must not open it again.
  await expiry.handle({ name: 'serverError' });
  // Still two, because only a refused session leads to the password page.
  expect(navigateToSignUpForSetPassword).toHaveBeenCalledTimes(2);
  expect(presentCustomAlert).toHaveBeenCalledOnce();
});

test('shows the message to users who are creating their first password', async () => {
  press('CERRAR');
  secureLogin.set('false');
  isFromHeOTP.set('true');
  const expiry = setUp();
  // During the password flow the address isn't compared with the sign-in paths, so it can't
  // suppress the message.
  TestBed.inject(Location).replaceState('/registro');
  await expiry.handle({ name: 'refused' });
  // The session is cleared only after the message has closed, so this call also proves that the
  // message was shown.
  expect(clearSession).toHaveBeenCalledOnce();
});
