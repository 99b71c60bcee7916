import { biometricsOwner, isBiometricsEnabled, previousUserUUID, userUUID } from '../storage/stored-keys';

/** The signed-in user wants to be asked by this device who they are, or doesn't any more. */
export function switchLock(isOn: boolean): void {
  isBiometricsEnabled.set(isOn ? 'true' : 'false');
  if (isOn) biometricsOwner.set(userUUID.get());
  else if (biometricsOwner.get() === userUUID.get()) biometricsOwner.remove();
}

/** To be called at a sign-in, before the former user is forgotten: nobody takes over the lock of somebody else. */
export function findLockOf(user: string | undefined): void {
  // Earlier versions didn't note whose it is.
  if (isBiometricsEnabled.get() === 'true' && !biometricsOwner.get()) {
    biometricsOwner.set(userUUID.get() ?? previousUserUUID.get());
  }
  isBiometricsEnabled.set(user && biometricsOwner.get() === user ? 'true' : undefined);
}
