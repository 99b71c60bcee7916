/*
 * Signs invented users in and out on one device, in the order that `restoreLockOf` needs, and
 * checks whose biometric lock is on after each sign-in.
 */
import { expect, test } from 'vitest';
import { biometricsOwner, isBiometricsEnabled, previousUserUUID, userUUID } from '../storage/stored-keys';
import { restoreLockOf, switchLock } from './lock-switch';

function signIn(user: string): string | undefined {
  restoreLockOf(user);
  userUUID.set(user);
  return isBiometricsEnabled.get();
}
function signOut(): void {
  // `restoreLockOf` falls back to this id when a lock has no stored owner. In the second row this
  // makes ana the owner, not bruno.
  previousUserUUID.set(userUUID.get());
  userUUID.remove();
}

test.each([
  ['switched on', () => switchLock(true)],
  ['switched on by an earlier version of the app', () => isBiometricsEnabled.set('true')],
])('a lock that was %s applies to its own user only', (_, switchOn) => {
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

test('each user of a phone has their own lock, and earlier versions of the app find the latest user who has one', () => {
  for (const user of ['ana', 'bruno']) {
    signIn(user);
    switchLock(true);
    signOut();
  }
  // The loop leaves the owners as bruno, ana. Carla changes nothing in that list, and ana's
  // sign-in moves her to the front.
  expect([signIn('carla'), signIn('ana')]).toEqual([undefined, 'true']);
  expect(biometricsOwner.get()).toBe('ana');
  switchLock(false);
  signOut();
  expect([signIn('ana'), signIn('bruno')]).toEqual([undefined, 'true']);
});
