import { expect, test } from 'vitest';
import { biometricsOwner, isBiometricsEnabled, previousUserUUID, userUUID } from '../storage/stored-keys';
import { findLockOf, switchLock } from './lock-switch';

function signIn(user: string): string | undefined {
  findLockOf(user);
  userUUID.set(user);
  return isBiometricsEnabled.get();
}
function signOut(): void {
  previousUserUUID.set(userUUID.get());
  userUUID.remove();
}

test.each([
  ['switched it on', () => switchLock(true)],
  ['did so in an earlier version', () => isBiometricsEnabled.set('true')],
])("who %s finds the lock again, and the phone's other users have none", (_, switchOn) => {
  signIn('ana');
  switchOn();
  signOut();
  expect(signIn('bruno')).toBeUndefined();
  switchLock(false);
  signOut();
  expect(signIn('ana')).toBe('true');
  switchLock(false);
  signOut();
  expect(signIn('ana')).toBeUndefined();
});

test('each user of a phone has a lock of their own, and an earlier version finds that of the last one', () => {
  for (const user of ['ana', 'bruno']) {
    signIn(user);
    switchLock(true);
    signOut();
  }
  expect([signIn('carla'), signIn('ana')]).toEqual([undefined, 'true']);
  expect(biometricsOwner.get()).toBe('ana');
  switchLock(false);
  signOut();
  expect([signIn('ana'), signIn('bruno')]).toEqual([undefined, 'true']);
});
