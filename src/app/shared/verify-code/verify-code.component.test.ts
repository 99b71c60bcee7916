/*
 * Tests a question for a code from the call of `askText` to the answer that the page receives,
 * with the real service and the real modal component. Only the opening of the modal is replaced:
 * `ask` creates the component in a fixture and waits until it is dismissed. A test calls `open`
 * first, then acts through `type`, `pass` and `confirm`, and finally looks at `given`. These
 * helpers share the variables below, and the timers are fake, so tests move the time themselves.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { numberForLengthLimits, typedNumber } from '@core/accounts/phone-numbers';
import type { CodeField } from '@core/records/orders';
import { LoadingService } from '@core/ui/loading.service';
import { ModalsService } from '@core/ui/modals.service';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CodeQuestionService, type ShownQuestion, type TextQuestion, sentCode } from './code-question.service';
import { VerifyCodeComponent } from './verify-code.component';

/**
 * `ask` replaces the implementation for each question, so that a call also ends the wait for the
 * modal.
 */
const dismiss = vi.fn(async () => true);
let fixture: ComponentFixture<VerifyCodeComponent>;
/**
 * Stays 'open' until the question is answered, which tells an open question from `undefined`, the
 * answer when the user gives up.
 */
let given: unknown;

const find = <E extends HTMLElement = HTMLInputElement>(id: string) =>
  fixture.nativeElement.querySelector(`#${id}`) as E | null;
const text = () => (fixture.nativeElement as HTMLElement).textContent.replace(/\s+/g, ' ');

async function open(otpForm: CodeField, more: Partial<TextQuestion<string>> = {}): Promise<void> {
  const template = sentCode({ forms: [{ otpForm }], actions: { resend: { show: true, label: 'Otro código' } } });
  // Not awaited, because `askText` resolves only after the question has closed.
  void TestBed.inject(CodeQuestionService)
    .askText({ template, ...more })
    .then((answer) => (given = answer));
  // The service loads the component with a dynamic import, so the fixture doesn't exist right
  // after the call.
  await vi.waitFor(() => expect(fixture).toBeDefined());
  await pass(0);
}

async function pass(seconds: number): Promise<void> {
  // Runs the timers that fall due and lets promises settle before rendering. `pass(0)` moves no
  // time and only finishes pending work.
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  fixture.detectChanges();
}

async function type(id: string, typed: string): Promise<void> {
  const field = find(id) as HTMLInputElement;
  field.value = typed;
  field.dispatchEvent(new Event('input'));
  await pass(0);
}

async function confirm(): Promise<void> {
  // Sends `submit` to the form instead of clicking the button, so a disabled button doesn't stop
  // it and the component itself has to refuse.
  fixture.nativeElement.querySelector('form').dispatchEvent(new Event('submit'));
  await pass(0);
}

/** Shows the modal with a question for a code, and resolves when the modal closes. */
const ask = async ({ componentProps }: { componentProps: { question: ShownQuestion } }) => {
  fixture = TestBed.createComponent(VerifyCodeComponent);
  fixture.componentRef.setInput('question', componentProps.question);
  fixture.detectChanges();
  return new Promise<void>((close) => dismiss.mockImplementation(async () => (close(), true)));
};

beforeEach(() => {
  vi.useFakeTimers();
  given = 'open';
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ModalController, useValue: { dismiss } },
      { provide: ModalsService, useValue: { ask } },
      {
        provide: LoadingService,
        useValue: { during: (_: string, work: () => unknown) => work(), isLoading: () => false },
      },
    ],
  });
});
afterEach(() => vi.useRealTimers());

/**
 * The duration is in minutes: 61 seconds after opening, 3:59 is left.
 */
const timed = { show: true, timerDuration: { show: true, value: 5 }, timerMessage: { show: true, value: 'Venció' } };

test('returns a code of any length, without the blanks around it', async () => {
  await open(timed, { orderAgain: async () => 'order' });
  await type('codeInput', ' 1234567890 ');
  await confirm();
  expect(given).toEqual({ text: '1234567890' });
});

test('accepts a code that was copied with blanks', async () => {
  await open({ show: true, type: 'tel', validations: { minLength: 6, maxLength: 6 } });
  // -1 means that the field has no `maxlength`. With a limit of 6, the browser would cut a pasted
  // '123 4567' to '123 45' before the blank is removed.
  expect(find<HTMLInputElement>('codeInput')?.maxLength).toBe(-1);
  await type('codeInput', '123 4567');
  await confirm();
  expect(given).toEqual({ text: '123456' });
});

test("asks for a code even if the back end doesn't describe the field", async () => {
  await open({});
  expect(text()).toContain('VERIFY_CODE.TEXTLABEL');
  // The field is still empty, so this attempt must not send anything.
  await confirm();
  expect(given).toBe('open');
  await type('codeInput', '1234');
  await confirm();
  expect(given).toEqual({ text: '1234' });
});

test('once a code has expired, only lets the user request a new one, even if the device has slept', async () => {
  const renew = vi.fn(async (): Promise<string> => Promise.reject(new Error('offline')));
  await open(timed, { orderAgain: renew });
  await type('codeInput', '123456');
  await pass(61);
  expect(text()).toContain('3:59');
  // With 3:59 left the code is still valid, so this press must not order a new one. The count of 0
  // calls below checks that.
  find('reSendOTP')?.click();
  // Moves the clock without running timers, as when a device sleeps. A countdown that only counted
  // its ticks would still show almost four minutes afterwards.
  vi.setSystemTime(Date.now() + 5 * 60_000);
  await pass(1);
  expect(text()).toContain('Venció');
  await confirm();
  expect([given, renew.mock.calls.length]).toEqual(['open', 0]);

  find('reSendOTP')?.click();
  await pass(0);
  // A failed order keeps the question open, so the user can press the button again.
  expect([text().includes('RE_SEND_FAIL'), given]).toEqual([true, 'open']);
  renew.mockResolvedValue('order');
  find('reSendOTP')?.click();
  await pass(0);
  expect(given).toEqual({ renewed: 'order' });
});

test("counts minutes, then seconds, and hides the field at the end if the user can't get a new code", async () => {
  await open(timed);
  const shown = [text()];
  // Of 300 seconds, 179, 59 and 29 are left after the first three steps. The last step goes past
  // the end, so the text then shows no time.
  for (const seconds of [121, 120, 30, 30]) {
    await pass(seconds);
    shown.push(text());
  }
  expect(shown.map((all) => /\d+ (min|seg)/.exec(all)?.[0])).toEqual(['5 min', '3 min', '59 seg', '29 seg', undefined]);
  expect(find('codeInput')).toBeNull();
});

// The required length applies to the result of `countedText`, not to the text that is sent:
// '0981512101' passes with a length of 9 and still keeps its ten digits.
test.each([
  ['0981512101', 9, '0981512101'],
  ['0981512101', 10, '0981512101'],
  ['+595 981 512101', 9, '981512101'],
  ['981512101', 10, '981512101'],
])('accepts an account typed as %s if %d digits are required', async (typed, length, sent) => {
  const field = { show: true, validations: { minLength: length, maxLength: length } };
  await open(field, {
    typedAs: (text) => typedNumber(text, 'PY'),
    countedText: (text, minLength) => numberForLengthLimits(text, minLength, 'PY'),
  });
  expect(find('codeInput')?.maxLength).toBe(-1);
  await type('codeInput', typed);
  await confirm();
  expect(given).toEqual({ text: sent });
});

test('if the back end sends a list of accounts, accepts only an account from that list', async () => {
  await open({ show: true, options: ['70012345', '70054321'], validations: { maxLength: 8 } });
  const submit = () => find<HTMLButtonElement>('verifyCodeSubmit')?.disabled;
  // `type` finds a field by its id, so take the id from the element with the role `combobox`.
  await type(fixture.nativeElement.querySelector('[role=combobox]').id, '70099999');
  await pass(1);
  // '70099999' has eight digits and fits `maxLength`, so only the list rules it out.
  expect(submit()).toBe(true);
  await type(fixture.nativeElement.querySelector('[role=combobox]').id, '70054321');
  await pass(1);
  expect(submit()).toBe(false);
  await confirm();
  expect(given).toEqual({ text: '70054321' });
});
