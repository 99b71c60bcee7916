import { expect, test } from 'vitest';
import {
  assertDone,
  isDone,
  isRefusal,
  isUndone,
  refusalIn,
  rejectBareRefusal,
  removalText,
  requireNotRefused,
} from './verdict';

const approved = { code: '00', message: 'Aprobado' };
const refused = { code: '51', message: 'Sin saldo' };

test.each([
  ['an outcome', { data: { result: { value: true } } }, true],
  ['an outcome beside an error without a code', { data: { result: { value: true } }, error: approved }, true],
  ['an outcome beside an error of its own', { data: { result: { value: true } }, error: refused }, true],
  ['a bare outcome', { data: { result: false } }, false],
  ['an outcome in words', { data: { result: { value: 'fail' } } }, false],
  ['an outcome in words of its own', { data: { result: { value: 'Transferido' } } }, true],
  ['the state of an enrolment beside an error', { config: { status: 'success' }, error: refused }, true],
  ['an additional package beside an error', { message_type: 'Success', error: refused }, true],
  ['an additional package by its number', { status: '1', response: null }, true],
  ['an additional package by its status', { status: 'success' }, true],
  ['an additional package that was refused', { message_type: 'error', status: 0 }, false],
  ['an order whose state is for others to read', { data: { stateOrder: { value: 'NEW' } }, error: refused }, undefined],
  ['a refusal inside a success', { success: false, message: 'Hoy no.' }, false],
  ['an error alone', { error: refused }, false],
  ['an error that is none', { data: null, error: approved }, undefined],
  ['empty errors', { error: { code: 0, message: '' }, error_code: '000' }, undefined],
  ['nothing', {}, undefined],
])('what an answer says of its end: %s', (_, answer, done) => {
  expect(isDone(answer)).toBe(done);
});

test('a refusal keeps its words, wherever they stand', () => {
  for (const answer of [
    { success: false, message: 'Hoy no.' },
    { error: 'Hoy no.' },
    { error: { message: 'Hoy no.' } },
  ])
    expect(refusalIn(answer)).toEqual({ message: 'Hoy no.' });
});

test('what was asked for is good, whatever error stands beside it; without it, a refusal is one', async () => {
  const details = { data: {}, error: refused };
  expect(await rejectBareRefusal(Promise.resolve(details))).toBe(details);
  await expect(
    rejectBareRefusal(Promise.resolve({ data: null, success: false, message: 'Hoy no.' })),
  ).rejects.toMatchObject({
    error: { message: 'Hoy no.' },
  });
});

test.each([
  ['an error', { error: refused }, 'Sin saldo'],
  ['its state', { config: { status: 'failed', message: 'Hoy no.' } }, 'Hoy no.'],
  ['its outcome', { data: { result: { value: false } }, config: { message: { body: 'Hoy no.' } } }, 'Hoy no.'],
])('what a success refuses by %s is not accepted', (_, answer, message) => {
  expect(() => requireNotRefused(answer)).toThrow(
    expect.objectContaining({ error: expect.objectContaining({ message }) }),
  );
});

test.each([
  // status, certainly not done, judged
  [0, false, false],
  [400, true, true],
  [408, false, false],
  [429, true, false],
  [500, false, false],
  [504, false, false],
])('a failure with the status %i', (status, undone, judged) => {
  expect([isUndone({ status }), isRefusal({ status })]).toEqual([undone, judged]);
});

test.each([
  ['refused', { config: { status: 'failed', message: { body: 'Hoy no.' } } }, true],
  ['of which nothing is known', { config: { status: null, message: null } }, false],
])('a removal that is %s', (_, answer, isRefused) => {
  let failure: unknown;
  try {
    removalText(answer);
  } catch (thrown) {
    failure = thrown;
  }
  expect(failure).toBeDefined();
  expect(isUndone(failure)).toBe(isRefused);
  expect(() => assertDone(answer)).toThrow();
});
