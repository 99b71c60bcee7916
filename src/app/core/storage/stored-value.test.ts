import { expect, test, vi } from 'vitest';
import { clearStoredValues, storedText } from './stored-value';

test('what a full storage refuses lasts as long as the page, and leaves nothing older for the next', () => {
  const user = storedText('user');
  user.set('ana');
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError');
  });
  user.set('a longer name');
  full.mockRestore();
  expect([user.get(), localStorage.getItem('user')]).toEqual(['a longer name', null]);
  clearStoredValues();
  expect(user.get()).toBeUndefined();
});
