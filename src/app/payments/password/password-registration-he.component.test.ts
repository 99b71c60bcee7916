/*
 * Operates the rendered form as a user would, with `StoredMethodsService` mocked, and checks when
 * the surrounding page may go on. `open` has to run first, because it creates the component and
 * page that `type` and `choose` act on. All three wait for the fixture to become stable, so that
 * signals and template are up to date before a test reads them.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import type { SignUpForm } from '@core/records/cards';
import { AlertsService } from '@core/ui/alerts.service';
import { beforeEach, expect, test, vi } from 'vitest';
import { StoredMethodsService } from './stored-methods.service';
import { PasswordRegistrationHeComponent } from './password-registration-he.component';

/**
 * Passes `passwordValidator`, also with the `?` that a test appends.
 */
const good = 'Nueva123!';
const setFirstPassword = vi.fn();
let fixture: ComponentFixture<PasswordRegistrationHeComponent>;
let block: PasswordRegistrationHeComponent;
let page: HTMLElement;

// Resetting also drops unused `Once` results, so that none reaches the next test.
beforeEach(() => vi.resetAllMocks());

async function open(signUpForm?: SignUpForm) {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AlertsService, useValue: {} },
      { provide: StoredMethodsService, useValue: { ownNumber: () => '60000101', setFirstPassword } },
    ],
  });
  fixture = TestBed.createComponent(PasswordRegistrationHeComponent);
  // Set before the first rendering. Undefined selects `cardLayout`, which requires a password.
  fixture.componentRef.setInput('signUpForm', signUpForm);
  block = fixture.componentInstance;
  page = fixture.nativeElement;
  await fixture.whenStable();
}

async function type(password: string) {
  const field = page.querySelector<HTMLInputElement>('#passwordHe');
  if (!field) throw new Error('No password is asked for');
  field.value = password;
  // Angular forms read the field on this event; assigning `value` alone would leave the control
  // unchanged.
  field.dispatchEvent(new Event('input'));
  await fixture.whenStable();
}

async function choose(answer: 'Yes' | 'No') {
  page.querySelector<HTMLInputElement>(`#saveCard${answer}`)?.click();
  await fixture.whenStable();
}

test('requires a strong password to store the card, and no password otherwise', async () => {
  await open();
  expect(block.isValid()).toBe(false);
  await type('nueva123');
  expect(block.isValid()).toBe(false);
  expect(page.textContent).toContain('SETPASSWORD.PASSWORD_CRITERIA_TEXT');

  // Without storing, `asksForPassword` is false, so the weak password still in the control no
  // longer counts.
  await choose('No');
  expect(block.isValid()).toBe(true);
  expect(await block.register('Julia Vega')).toBe(true);
  expect(setFirstPassword).not.toHaveBeenCalled();

  // The control depends only on the layout, so it still holds the weak password, which blocks the
  // page again.
  await choose('Yes');
  expect(block.isValid()).toBe(false);
});

test('accepts another password after a refusal, but sets a password only once', async () => {
  await open();
  await type(good);
  setFirstPassword.mockRejectedValueOnce(new Error('Refused'));
  expect(await block.register('Julia Vega')).toBe(false);
  await fixture.whenStable();
  expect(page.textContent).toContain('AUTH.LOGIN_ERROR');

  // A new value clears the error through the subscription to `valueChanges`.
  await type(`${good}?`);
  expect(page.textContent).not.toContain('AUTH.LOGIN_ERROR');
  // Simulate a user who doesn't enter the code that confirms the new password.
  setFirstPassword.mockResolvedValueOnce(false);
  expect(await block.register('Julia Vega')).toBe(false);
  setFirstPassword.mockResolvedValueOnce(true);
  expect(await block.register('Julia Vega')).toBe(true);
  expect(setFirstPassword).toHaveBeenLastCalledWith(`${good}?`, 'Julia Vega');

  // When a refused payment is sent again, the password must not be set a second time.
  await fixture.whenStable();
  expect(page.querySelector('#passwordHe')).toBeNull();
  expect(await block.register('Julia Vega')).toBe(true);
  // One refusal, one unconfirmed code and one success make three calls. The last `register` adds
  // none, because `isPasswordSet` makes it return early.
  expect(setFirstPassword).toHaveBeenCalledTimes(3);
});

// An empty optional password is valid because `unlessEmpty` skips the strength check. In the last
// case `required` has no effect: with `show` false, the layout contains no password at all.
test.each<[string, SignUpForm, { storesMethod: boolean; isValid: boolean }]>([
  [
    'the answer "no" selected',
    { title: { options: { show: true, default: { value: 'no' } } }, password: { show: true } },
    { storesMethod: false, isValid: true },
  ],
  ['an optional password', { password: { show: true } }, { storesMethod: true, isValid: true }],
  [
    'a required password',
    { password: { show: true, validations: { required: true } } },
    { storesMethod: true, isValid: false },
  ],
  [
    'a hidden field for the password',
    { password: { show: false, validations: { required: true } } },
    { storesMethod: true, isValid: true },
  ],
])('asks for a password as the back end’s form says: %s', async (_, form, expected) => {
  await open(form);
  expect({ storesMethod: block.storesMethod(), isValid: block.isValid() }).toEqual(expected);
});
