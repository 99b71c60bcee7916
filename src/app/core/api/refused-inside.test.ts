/*
 * Checks that `removalText` throws both for a refused removal and for one of unknown outcome, and
 * that `isRefusal` tells them apart by status 400 and 0.
 */
import { expect, test } from 'vitest';
import { isRefusal, removalText } from './refused-inside';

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
  expect(isRefusal(failure)).toBe(isRefused);
});
