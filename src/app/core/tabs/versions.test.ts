/*
 * Checks the range rule against app version 1.10.0, which lies above a `max` of 1.9.9 because
 * parts compare as numbers, 10 against 9.
 */
import { expect, test } from 'vitest';
import { checkSupportedVersions } from './versions';

test.each([
  [{ min: '1.2.0', max: '' }, true],
  [{ min: '1.2.0', max: '1.9.9' }, false],
  [{ min: '1.10', max: '1.10.0' }, true],
  [{ min: '', max: null }, true],
  [{ min: '1.10.1', max: '' }, false],
  [{ min: '1.2.0' }, false],
  [undefined, false],
])('version 1.10.0 is within %j: %s', (range, isWithin) => {
  expect(checkSupportedVersions(range, '1.10.0')).toBe(isWithin);
});
