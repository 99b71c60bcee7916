/*
 * Checks that a class with the `NeverFails` decorator returns undefined instead of throwing,
 * throws the error later from a timer, and passes ordinary results through.
 */
import { expect, test, vi } from 'vitest';
import { NeverFails } from './never-fails';

@NeverFails
class Reports {
  private readonly sent: string[] = [];

  purchase(account: { id: string }): number {
    return this.sent.push(account.id.trim());
  }
}

test('a failing report does not disturb its caller, and its error is thrown later', () => {
  vi.useFakeTimers();
  const reports = new Reports();
  // The account has no id, so `trim` fails on undefined with a TypeError.
  expect(reports.purchase({} as { id: string })).toBeUndefined();
  expect(() => vi.runAllTimers()).toThrow(TypeError);
  expect(reports.purchase({ id: '1' })).toBe(1);
  vi.useRealTimers();
});
