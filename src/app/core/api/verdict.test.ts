/*
 * Pins down how `verdict.ts` reads answers and failures. The first tables cover answers with a
 * successful HTTP status, where the outcome has to be found in the body, and a later one covers
 * failures by their status. Three results are kept apart throughout: carried out, refused, and
 * left open, which `isDone` reports as undefined.
 */
import { expect, test, vi } from 'vitest';
import {
  UnusableAnswer,
  assertDone,
  isDone,
  isRefusal,
  hadNoEffect,
  refusalIn,
  rejectBareRefusal,
  removalText,
  requireNotRefused,
} from './verdict';

/**
 * The cases below expect code '00' to count as no error, and '51' to count as a refusal when
 * nothing else in the answer states an outcome.
 */
const approved = { code: '00', message: 'Aprobado' };
const refused = { code: '51', message: 'Sin saldo' };

// 'Transferido' is on neither list of known words, but as a text that isn't empty it counts as
// done, while 'fail' is a known no. The order in state 'NEW' stays undefined: its state keeps the
// error from counting as a refusal, yet doesn't say that anything was carried out.
test.each([
  ['with an outcome', { data: { result: { value: true } } }, true],
  [
    'with an outcome beside an error whose code means success',
    { data: { result: { value: true } }, error: approved },
    true,
  ],
  ['with an outcome beside an error', { data: { result: { value: true } }, error: refused }, true],
  ['with an outcome that is no record', { data: { result: false } }, false],
  ['with a known word as its outcome', { data: { result: { value: 'fail' } } }, false],
  ['with an unknown word as its outcome', { data: { result: { value: 'Transferido' } } }, true],
  ['with the status of an enrolment beside an error', { config: { status: 'success' }, error: refused }, true],
  ['about an additional package, with an error', { message_type: 'Success', error: refused }, true],
  ['about an additional package, with a number as its status', { status: '1', response: null }, true],
  ['about an additional package, with a word as its status', { status: 'success' }, true],
  ['about an additional package that was refused', { message_type: 'error', status: 0 }, false],
  ['with the state of an order beside an error', { data: { stateOrder: { value: 'NEW' } }, error: refused }, undefined],
  ['with `success` false', { success: false, message: 'Hoy no.' }, false],
  ['with an error alone', { error: refused }, false],
  ['with an error whose code means success', { data: null, error: approved }, undefined],
  ['with empty errors', { error: { code: 0, message: '' }, error_code: '000' }, undefined],
  ['without content', {}, undefined],
])('reads the outcome of an answer %s', (_, answer, done) => {
  expect(isDone(answer)).toBe(done);
});

test('refusalIn finds the message of a refusal in `message` and in `error`', () => {
  for (const answer of [
    { success: false, message: 'Hoy no.' },
    { error: 'Hoy no.' },
    { error: { message: 'Hoy no.' } },
  ])
    expect(refusalIn(answer)).toEqual({ message: 'Hoy no.' });
});

// An empty record is enough to count as data, and `toBe` checks that the very same answer comes
// back.
test('accepts an answer that contains data and an error, and rejects a refusal without data', async () => {
  const details = { data: {}, error: refused };
  expect(await rejectBareRefusal(Promise.resolve(details))).toBe(details);
  await expect(
    rejectBareRefusal(Promise.resolve({ data: null, success: false, message: 'Hoy no.' })),
  ).rejects.toMatchObject({
    error: { message: 'Hoy no.' },
  });
});

// Each row has its message in another place. The first is found by `refusalIn`; in the other two a
// stated status or outcome makes that return undefined, so the text comes from `config`, where it
// may be plain or in `body`.
test.each([
  ['error', { error: refused }, 'Sin saldo'],
  ['status', { config: { status: 'failed', message: 'Hoy no.' } }, 'Hoy no.'],
  ['outcome', { data: { result: { value: false } }, config: { message: { body: 'Hoy no.' } } }, 'Hoy no.'],
])('throws if the %s in a successful answer is a refusal', (_, answer, message) => {
  expect(() => requireNotRefused(answer)).toThrow(
    expect.objectContaining({ error: expect.objectContaining({ message }) }),
  );
});

// The two functions differ at 409 and 429. After 429 nothing was carried out, but the content
// wasn't judged either, so it may be sent again.
test.each([
  // Each row contains an HTTP status, and what `hadNoEffect` and `isRefusal` return for it.
  [0, false, false],
  [400, true, true],
  [408, false, false],
  [409, false, true],
  [429, true, false],
  [500, false, false],
  [504, false, false],
])('judges whether a failure with status %i means that the request was refused', (status, undone, judged) => {
  expect([hadNoEffect({ status }), isRefusal({ status })]).toEqual([undone, judged]);
});

test.each([
  ['was refused', { config: { status: 'failed', message: { body: 'Hoy no.' } } }, true],
  ['has an unknown outcome', { config: { status: null, message: null } }, false],
])('throws if the answer to a removal %s', (_, answer, isRefused) => {
  // Stays undefined if nothing is thrown, and the check after the `catch` then fails the test.
  let failure: unknown;
  try {
    removalText(answer);
  } catch (thrown) {
    failure = thrown;
  }
  expect(failure).toBeDefined();
  expect(hadNoEffect(failure)).toBe(isRefused);
  expect(() => assertDone(answer)).toThrow();
});

test('an unusable answer writes its reason to the console', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  // Creating the error is enough, since its constructor writes the warning.
  new UnusableAnswer('The order names no bank');
  expect(warn).toHaveBeenCalledWith(expect.stringContaining('The order names no bank'));
  warn.mockRestore();
});
