import {
  biometricsOwner,
  isBiometricsEnabled,
  otherBiometricsOwners,
  previousUserUUID,
  userUUID,
} from '../storage/stored-keys';

/** Turns the biometric lock of this device on or off for the signed-in user. */
export function switchLock(isOn: boolean): void {
  isBiometricsEnabled.set(isOn ? 'true' : 'false');
  const user = userUUID.get() ?? '';
  storeOwners(isOn ? [user, ...ownersExcept(user)] : ownersExcept(user));
}

/**
 * Turns the biometric lock on if the user who signs in has turned it on before, and off otherwise, so that nobody takes
 * over the lock of another user. Call it before `userUUID` changes to the new user.
 */
export function restoreLockOf(user: string | undefined): void {
  // The first versions of the app didn't store which user had turned on the biometric lock. Assume that it was the
  // previous user of the app.
  if (isBiometricsEnabled.get() === 'true' && !biometricsOwner.get()) {
    biometricsOwner.set(userUUID.get() ?? previousUserUUID.get());
  }
  const isOwner = user !== undefined && owners().includes(user);
  if (isOwner) storeOwners([user, ...ownersExcept(user)]);
  isBiometricsEnabled.set(isOwner ? 'true' : undefined);
}

function owners(): string[] {
  return [biometricsOwner.get() ?? '', ...(otherBiometricsOwners.get() ?? [])].filter(Boolean);
}

const ownersExcept = (user: string) => owners().filter((owner) => owner !== user);

/**
 * Stores the ids of the users who have turned on the biometric lock. The first id has a storage key of its own, because
 * earlier versions of the app read only that key.
 */
function storeOwners([first, ...others]: string[]): void {
  biometricsOwner.set(first);
  otherBiometricsOwners.set(others.length ? others : undefined);
}
