import { expect, test, vi } from 'vitest';
import { pendingPayments } from './stored-keys';
import { clearStoredValues, storedText } from './stored-value';

test('a value that a full storage refuses lasts until the page closes, and the older value is removed', () => {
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

test.each([
  ['"true"', undefined],
  ['{"id":"7","user":"ana"}', undefined],
  [
    '[null,{"id":7,"user":"ana"},{"id":"8","user":"ana","link":"/po/8"}]',
    [{ id: '8', user: 'ana', link: '/po/8', state: 'unknown' }],
  ],
])('reads the valid pending payments of a list that another version stored as %s', (stored, payments) => {
  localStorage.setItem(pendingPayments.key, stored);
  expect(pendingPayments.get()).toEqual(payments);
});
