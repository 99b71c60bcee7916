/*
 * Tests the password page in the DOM: which field gets the focus, when credentials are sent, and
 * what a failed sign-in shows. `open` builds the page with stubbed services and returns helpers
 * that type and submit as a user would. `PasswordSignInService` is not stubbed, so the tests cover
 * the path from the button to `doUserLogin`, whose mock `signIn` stands for the back end.
 */
import { computed, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { SegmentService } from '@core/analytics/segment.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import type { LoginTemplate } from '@core/records/login-template';
import { AuthUserService, type SignInEnd } from '@core/session/auth-user.service';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { SavedUsernameService } from '@core/session/saved-username.service';
import { SessionEndService } from '@core/session/session-end.service';
import { SignInRecordService } from '@core/session/sign-in-record.service';
import { SETTINGS } from '@core/settings';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ForgottenPasswordService } from '../forgotten-password.service';
import { LoginTemplateService } from '../login-template.service';
import { LoginPasswordComponent } from './login-password.component';

/**
 * The stub of `LoginTemplateService` serves this form separately from `template`, which therefore
 * needs only the login button.
 */
const secureLoginForm = { user: { show: true, label: 'Usuario' }, password: { show: true, label: 'Clave' } };
const template: LoginTemplate = { config: { actions: { login: { show: true, label: 'INGRESAR' } } } };

/**
 * Shared by all tests in the file, so it is reset after each one; otherwise calls and results of
 * one test would leak into the next. Without a set result it returns undefined, which the page
 * does not treat as a failure.
 */
const signIn = vi.fn<() => Promise<SignInEnd>>();
afterEach(() => signIn.mockReset());

beforeEach(() => vi.stubGlobal('innerWidth', 400));

/** Opens the page. `email` is the user name that was typed on the previous page. */
async function open(email?: string) {
  // Starts out undefined, so the page first runs without a form, as it does while the request is
  // under way. Setting it later makes `template` and `form` change together.
  const answer = signal<LoginTemplate | undefined>(undefined);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: SETTINGS, useValue: { countryCode: 'PA', isBrowserBuild: 'true', releaseEnv: 'PROD' } },
      {
        provide: LoginTemplateService,
        useValue: {
          template: answer,
          form: computed(() => answer() && secureLoginForm),
          failure: signal(undefined),
          load: vi.fn(),
        },
      },
      { provide: NavigatorService, useValue: { received: () => (email ? { email } : undefined), forward: vi.fn() } },
      { provide: AuthUserService, useValue: { doUserLogin: signIn } },
      { provide: DeviceIdentityService, useValue: { getDeviceId: () => 'device' } },
      { provide: SavedUsernameService, useValue: { getStoredUserName: async () => undefined } },
      {
        provide: LoadingService,
        useValue: { isLoading: () => false, during: (_: string, work: () => unknown) => work() },
      },
      { provide: PageService, useValue: {} },
      { provide: Platform, useValue: { is: () => false } },
      { provide: SegmentService, useValue: { setPage: vi.fn() } },
      { provide: TrackingService, useValue: { segmentTrack: vi.fn() } },
      { provide: SignInRecordService, useValue: { setAuthenticationProvider: vi.fn() } },
      ...[BrowserService, ForgottenPasswordService, SessionEndService].map((provide) => ({ provide, useValue: {} })),
    ],
  });
  const fixture = TestBed.createComponent(LoginPasswordComponent);
  const page: HTMLElement = fixture.nativeElement;
  // Only an element inside the document can have the focus, and the first test reads
  // `document.activeElement`.
  document.body.append(page);
  // Ionic's router outlet would call this hook. There is none here, so the test calls it by hand;
  // without it the sheet would not count as shown and would not focus a field.
  fixture.componentInstance.ionViewDidEnter();
  await fixture.whenStable();
  // The page shows its form once the back end has sent the template of the sign-in pages.
  answer.set(template);
  await fixture.whenStable();

  const field = (id: string) => page.querySelector<HTMLInputElement>(`#${id}`);
  const type = async (id: string, text: string) => {
    // Angular's forms listen for the `input` event, so setting the value alone would not reach the
    // control. If the field is missing, nothing happens here and a later expectation fails.
    Object.assign(field(id) ?? {}, { value: text });
    field(id)?.dispatchEvent(new Event('input'));
    await fixture.whenStable();
  };
  const submit = async () => {
    page.querySelector<HTMLElement>('#enterOk')?.click();
    await fixture.whenStable();
  };
  return { fixture, page, type, submit };
}

// Without a handed-over name the user starts at the user name; with one, that field is already
// filled and the password comes first.
test.each([
  ['user-text-field', undefined],
  ['password-input-field', 'ana@norvo.com'],
])('the sign-in page focuses #%s when the user name of the previous page is %s', async (id, email) => {
  await open(email);
  expect(document.activeElement?.id).toBe(id);
});

test('the sign-in page sends the typed user name and password, but nothing without a password', async () => {
  const { page, type, submit } = await open();
  await type('user-text-field', 'ana@norvo.com');
  // The user name is filled in but the password is still empty, so `onNextPress` stops before it
  // calls the service.
  await submit();
  expect(signIn).not.toHaveBeenCalled();

  await type('password-input-field', 'Kelda123!');
  await submit();
  // The country code 'PA' from the settings is expected in lower case. `objectContaining` leaves
  // room for further fields in the request.
  const credentials = { username: 'ana@norvo.com', password: 'Kelda123!', country: 'pa' };
  expect(signIn).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(credentials), 'EL', 'login');

  // Set only after the successful call has been checked, because the next submit calls the mock a
  // second time.
  signIn.mockResolvedValue('failed');
  await submit();
  // The message may appear after the click has settled, so the expectation is retried. No
  // translations are loaded, so the page shows the key itself.
  await vi.waitFor(() =>
    expect(page.querySelector('#errorMessageNotEmailPhone')?.textContent).toBe('AUTH.LOGIN_ERROR'),
  );
});
