/*
 * Checks how the page that asks for the password reacts to the outcome of the confirmation:
 * whether it returns to the payment and which error it shows. The confirmation is a mock that
 * resolves to true or false or rejects, as the test requires. The stored keys set before each test
 * let the page accept the user, and open() then builds it with stubbed services and types a
 * password. Since confirm is called only on submission, a test may prepare it before or after
 * open().
 */
import { CUSTOM_ELEMENTS_SCHEMA } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe, provideTranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { RefusedInAnswer } from '@core/api/verdict';
import { RefreshTokenHandlerService } from '@core/session/refresh-token-handler.service';
import { SessionEndService } from '@core/session/session-end.service';
import { MemoryStore, testSession } from '@core/session/testing/test-session';
import { hasPassword, secureLogin, userPhone } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { PasswordConfirmationService } from '@shared/password/password-confirmation.service';
import { PasswordComponent } from '@shared/password/password.component';
import { ForgottenPasswordService } from '../forgotten-password.service';
import { PasswordSignInService } from '../password-sign-in.service';
import { UserNameComponent } from '../user-name/user-name.component';
import { HeLoginComponent } from './he-login.component';

/**
 * Shared by the providers in open() and the assertions, so both see the same calls.
 */
const confirm = vi.fn<() => Promise<boolean>>();
const navigateBack = vi.fn();

beforeEach(() => {
  // Also removes the implementations that the previous test gave to the mocks, not just their
  // recorded calls.
  vi.resetAllMocks();
  secureLogin.set('false');
  // Has to be exactly true. Otherwise ionViewWillEnter would redirect, and the navigator stub has
  // no method for that.
  hasPassword.set(true);
  // Fills the user name through ownNumber. Without a name the form would be invalid and submitting
  // would do nothing.
  userPhone.set('50588887777');
});

/** Opens the page in the same way as a payment for which the user has to type their password. */
async function open() {
  // Keeps the real alert, password and user name components, because the tests read their output.
  // The schema lets the template use the elements of the components left out here.
  TestBed.overrideComponent(HeLoginComponent, {
    set: {
      imports: [AlertComponent, PasswordComponent, TranslatePipe, UserNameComponent],
      schemas: [CUSTOM_ELEMENTS_SCHEMA],
    },
  });
  // isRedirectionReq makes the page go back by itself after a confirmation. The previous screen
  // '/before' differs from '/', so the page doesn't count as the first one.
  TestBed.configureTestingModule({
    providers: [
      testSession({}, new MemoryStore()),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { snapshot: { data: {} } } },
      { provide: LayoutService, useValue: { isDesktop: () => false } },
      { provide: LoadingService, useValue: {} },
      { provide: NavigatorService, useValue: { received: () => ({ isRedirectionReq: true }) } },
      { provide: PageService, useValue: { getPreviousScreen: () => '/before', navigateBack } },
      { provide: PasswordConfirmationService, useValue: { confirm } },
      { provide: RefreshTokenHandlerService, useValue: { callRefreshToken: vi.fn() } },
      ...[ForgottenPasswordService, PasswordSignInService, SessionEndService].map((provide) => ({
        provide,
        useValue: {},
      })),
    ],
  });
  const fixture = TestBed.createComponent(HeLoginComponent);
  const page: HTMLElement = fixture.nativeElement;
  // TestBed doesn't run Ionic's page hooks. This call marks the page as shown, without which it
  // would never navigate back.
  fixture.componentInstance.ionViewWillEnter();
  await fixture.whenStable();
  const field = page.querySelector<HTMLInputElement>('#heLoginPassword');
  // If the field is missing, nothing is typed and the form stays invalid, so the expectations
  // after the submission fail.
  Object.assign(field ?? {}, { value: 'Kelda123!' });
  field?.dispatchEvent(new Event('input'));
  await fixture.whenStable();
  const submit = async () => {
    page.querySelector('form')?.dispatchEvent(new Event('submit'));
    await fixture.whenStable();
  };
  return { page, submit, component: fixture.componentInstance };
}

// The columns are the title, the answer of the confirmation, whether the user leaves meanwhile,
// and the expected number of returns. In the last row the password is confirmed, but isShown is
// already false, so the count is 0.
test.each([
  ['returns to the payment after the password was confirmed', true, false, 1],
  ['doesn’t return to the payment after the session has ended', false, false, 0],
  ['doesn’t return to the payment after the user has left the page', true, true, 0],
])('the page that asks for the password %s', async (_, isConfirmed, isLeft, times) => {
  const { submit, component } = await open();
  confirm.mockImplementation(async () => {
    // Leaves the page while the confirmation is still pending, which is the moment that matters
    // for the check after the await.
    if (isLeft) component.ionViewWillLeave();
    return isConfirmed;
  });
  await submit();
  expect(confirm).toHaveBeenCalledOnce();
  expect(navigateBack).toHaveBeenCalledTimes(times);
});

test.each([
  ['a refusal', new RefusedInAnswer({ success: false }), 'HE_LOGIN_PAGE.CREDENTIAL_ERROR'],
  ['an error of the back end', { status: 500 }, 'ERROR_MESSAGES.DEFAULT_ERROR_MSG'],
  ['a lost connection', { status: 0 }, 'ERROR_MESSAGES.DEFAULT_ERROR_MSG'],
])('marks the password as wrong only after a refusal: %s', async (_, failure, text) => {
  confirm.mockRejectedValue(failure);
  const { page, submit } = await open();
  await submit();
  // No translations are loaded, so the page shows the keys themselves.
  expect(page.textContent).toContain(text);
  // Only a refusal says something about the password. For status 500 or 0 the field must stay
  // unmarked.
  expect(page.querySelectorAll('[aria-invalid=true]')).toHaveLength(failure instanceof RefusedInAnswer ? 1 : 0);
  expect(navigateBack).not.toHaveBeenCalled();
});
