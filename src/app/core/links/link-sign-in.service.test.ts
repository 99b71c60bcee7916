/*
 * Exercises the sign-in by link against a fake back end and fake session services, and checks who
 * may sign in, in what order the sessions change and how a failure is shown. Most tests write the
 * stored keys first, because the service reads `idToken` itself to learn whether a session is
 * open. `setUp` then builds the service, whose fakes append to one shared `steps` list, so that a
 * single comparison proves both the calls and their order.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { expect, test, vi } from 'vitest';
import { IdentityApiService } from '../api/identity-api.service';
import { EventsService } from '../events/events.service';
import { AuthUserService } from '../session/auth-user.service';
import { RenewalMethods } from '../session/renewal-methods.service';
import { SessionEndService } from '../session/session-end.service';
import { MemoryStore, testSession, tokenWith } from '../session/testing/test-session';
import { type UserType, idToken, tokenExpiry, userType, userUUID } from '../storage/stored-keys';
import { AlertsService } from '../ui/alerts.service';
import { NavigatorService } from '../ui/navigator.service';
import { LinkSignInService } from './link-sign-in.service';

const token = { username: 'ana@kelda.test', ott: 'secret', isRemembered: false };
/**
 * The token has to be decodable, because `signIn` rejects an answer whose `IdToken` can't be
 * decoded.
 */
const body = { IdToken: tokenWith({ agentId: '7' }) };

/**
 * The default answer applies only to `undefined`, so a test can pass `null` and the service gets
 * it as the back end's answer. The fake router has already navigated, so `showFailure` doesn't
 * wait for a first page.
 */
function setUp({ canBeRenewed = false, answer = { success: true, body } as object | null } = {}) {
  const steps: string[] = [];
  const note = (step: string) => async () => void steps.push(step);
  const presentCustomAlert = vi.fn(async (_title: string, _text: string) => undefined);
  TestBed.configureTestingModule({
    providers: [
      ...testSession({}, new MemoryStore()),
      { provide: Router, useValue: { navigated: true } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
      { provide: AlertsService, useValue: { presentCustomAlert } },
      { provide: RenewalMethods, useValue: { forSession: async () => (canBeRenewed ? {} : undefined) } },
      { provide: IdentityApiService, useValue: { loginWithOTT: async () => answer } },
      { provide: AuthUserService, useValue: { handleLoginSuccess: note('begin') } },
      { provide: NavigatorService, useValue: { root: async (path: string) => steps.push(path) } },
      {
        provide: SessionEndService,
        useValue: {
          // The fake removes the token as well, because `signIn` throws if `idToken` is still
          // stored after `clearSession`.
          clearSession: async () => {
            steps.push('end');
            idToken.remove();
          },
        },
      },
    ],
  });
  const told: string[] = [];
  TestBed.inject(EventsService).subscribe('ott_login_failure', (text) => told.push(text));
  return { steps, told, presentCustomAlert, signIns: TestBed.inject(LinkSignInService) };
}

// The type `undefined` stands for no session. For 'ott' the answer depends on renewal, whereas
// 'EL' is turned down whatever `forSession` returns.
test.each<[string, UserType | undefined, boolean, boolean]>([
  ['may open a session if nobody is signed in', undefined, false, true],
  ['may replace the session that an agent opened by a link', 'ott', false, true],
  ['may not replace the session of a customer who signed in by a link that they requested', 'ott', true, false],
  ['may not replace the session of a customer who signed in with a password and isn’t remembered', 'EL', false, false],
])('a sign-in link %s', async (_, type, canBeRenewed, maySignIn) => {
  if (type) idToken.set('id');
  userType.set(type);
  expect(await setUp({ canBeRenewed }).signIns.maySignIn()).toBe(maySignIn);
});

test('the previous session ends after the token is accepted, and before the new one begins', async () => {
  idToken.set('id');
  const { signIns, steps } = setUp();
  await signIns.signIn(token);
  expect(steps).toEqual(['end', '/ingresar', 'begin']);
});

// The token can be missing at several levels: no `IdToken`, no `body` or no answer at all.
// `signIn` checks this before it touches the open session, so `steps` stays empty.
test.each([{ success: false, body }, { success: true, body: {} }, { success: true }, null])(
  'keeps the open session when the answer contains no new one (%j)',
  async (answer) => {
    idToken.set('id');
    const { signIns, steps } = setUp({ answer });
    await expect(signIns.signIn(token)).rejects.toMatchObject({ status: 400 });
    expect(steps).toEqual([]);
  },
);

// Status 0 is what Angular reports when no response arrived. It doesn't count as a refusal, so the
// text comes from `failureText` instead of blaming the link.
test.each([
  ['refused', 401, 'LOGIN.OTT_ERROR'],
  ['not answered', 0, 'ERROR_MESSAGES.DEFAULT_ERROR_MSG'],
])('the sign-in page shows the error when a token was %s', async (_, status, text) => {
  const { signIns, steps, told } = setUp();
  await signIns.showFailure(new HttpErrorResponse({ status }));
  expect([steps, told]).toEqual([['/ingresar'], [text]]);
});

// `left` is the remaining time in milliseconds: 60_000 puts the expiry one minute ahead, -60_000
// one minute back. Neither case may navigate, because a session is still stored.
test.each([
  ['is explained in an alert if the open session is still valid', 60_000, 1],
  ['is not explained if the open session has expired', -60_000, 0],
])('the failure of a sign-in link %s', async (_, left, times) => {
  idToken.set('id');
  userUUID.set('u1');
  tokenExpiry.set(String(Date.now() + left));
  const { signIns, steps, presentCustomAlert } = setUp();
  await signIns.showFailure(new HttpErrorResponse({ status: 401 }));
  expect([presentCustomAlert.mock.calls.length, steps]).toEqual([times, []]);
});
