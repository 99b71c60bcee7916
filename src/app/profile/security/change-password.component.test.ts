/*
 * Checks which message the password page shows for each kind of answer from the back end, and that
 * a double press sends one request. The function save builds the page with replaced services,
 * fills in both fields, submits the form and waits until the page is stable. The replaced services
 * write to two shared arrays, which the tests then compare with what they expect.
 * SessionSecurityService is not replaced, so its handling of the answers is tested along with the
 * page.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { BrowserService } from '@core/browser/browser.service';
import { SessionEndService } from '@core/session/session-end.service';
import { SETTINGS } from '@core/settings';
import { EncryptionService } from '@core/storage/encryption.service';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { PageService } from '@core/ui/page.service';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { beforeEach, expect, test } from 'vitest';
import { ChangePasswordComponent } from './change-password.component';

/**
 * Collects the errors shown in the page frame and the titles of alerts in one list, so that
 * comparing the whole list also proves that no second message appeared.
 */
let log: string[];
let sent: unknown[];

/**
 * Takes the place of the page frame under the same selector. The page looks for its frame with
 * viewChild and the PageFrameComponent class, so that class is provided here as an alias of this
 * component. Without the alias the required query would fail.
 */
@Component({
  selector: 'kelda-page-frame',
  template: '<ng-content />',
  providers: [{ provide: PageFrameComponent, useExisting: FrameComponent }],
})
class FrameComponent {
  show = (_: string, text: string) => void log.push(text);
  hideAlert = () => undefined;
}

/**
 * Takes a function instead of a promise, so that a rejected answer comes into being only when the
 * page sends its request and can handle it.
 */
async function save(answer: () => Promise<unknown>, presses = 1): Promise<void> {
  const api = {
    identityServer: '',
    // Records the body before answering, so that failed requests count as well.
    postData: (_: string, body: unknown) => {
      sent.push(body);
      return answer();
    },
  };
  // The override has to come before createComponent, because the page's own imports would
  // otherwise bring in the real frame.
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AlertsService, useValue: { presentCustomAlert: async (title: string) => void log.push(title) } },
      { provide: BrowserService, useValue: {} },
      { provide: EncryptionService, useValue: { decrypt: async () => 'access' } },
      { provide: KeldaApiService, useValue: api },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: PageService, useValue: {} },
      { provide: SessionEndService, useValue: {} },
      { provide: SETTINGS, useValue: { countryCode: 'PA' } },
      { provide: TrackingService, useValue: { segmentTrack: () => undefined } },
    ],
  }).overrideComponent(ChangePasswordComponent, {
    remove: { imports: [PageFrameComponent] },
    add: { imports: [FrameComponent] },
  });
  const fixture = TestBed.createComponent(ChangePasswordComponent);
  const page: HTMLElement = fixture.nativeElement;
  // Wait for the first rendering, because the fields are looked up in the page right after it.
  await fixture.whenStable();
  for (const [id, text] of Object.entries({ oldPassword: 'Vieja123!', newPassword: 'Nueva123!' })) {
    const input = page.querySelector<HTMLInputElement>(`#${id}`);
    if (!input) throw new Error(`No field "${id}"`);
    input.value = text;
    // Setting the value in code fires no event, so the form would stay empty and invalid, and
    // onSavePassword would send nothing.
    input.dispatchEvent(new Event('input'));
  }
  // All presses happen without a pause between them, so the second one arrives while the first
  // change is still running.
  for (let press = 0; press < presses; press++) page.querySelector('form')?.dispatchEvent(new Event('submit'));
  await fixture.whenStable();
}

beforeEach(() => {
  // The arrays are shared by all tests, so entries of an earlier test would otherwise spoil the
  // comparison.
  log = [];
  sent = [];
});

/**
 * Builds an answer that fails with the given HTTP status. Angular reports status 0 when no
 * response has arrived.
 */
const failed = (status: number) => () => Promise.reject(new HttpErrorResponse({ status }));
const changed = 'Tu contraseña ha sido cambiada';
/**
 * No translations are provided, so the translate service returns the key itself, and the tests can
 * expect keys.
 */
const refused = 'CHANGE_PASSWORD.ERROR_MESSAGE';
const unknown = 'ERROR_MESSAGES.DEFAULT_ERROR_MSG';

// Each row holds the end of the test's name, the answer and the expected messages. Status 400 and
// { success: false } both count as a refusal, while 503 and 0 leave the outcome open and give the
// general message. An empty object counts as success, but undefined leads to no message at all.
test.each<[string, () => Promise<unknown>, string[]]>([
  ['accepted', async () => ({ success: true }), [changed]],
  ['accepted with an empty answer', async () => ({}), [changed]],
  ['refused', failed(400), [refused]],
  ['refused in a successful answer', async () => ({ success: false }), [refused]],
  ['answered with a server error', failed(503), [unknown]],
  ['never answered', failed(0), [unknown]],
  ['dropped at the end of the session', async () => undefined, []],
])('shows the right message after a change that is %s', async (_, answer, told) => {
  await save(answer);
  expect(log).toEqual(told);
});

test('two presses of the button change the password only once', async () => {
  await save(async () => ({}), 2);
  // The list must have exactly one entry, so a second request would fail the test. The token
  // 'access' comes from the replaced decrypt function.
  expect(sent).toEqual([
    expect.objectContaining({ oldPassword: 'Vieja123!', newPassword: 'Nueva123!', cognitoAccessToken: 'access' }),
  ]);
});
