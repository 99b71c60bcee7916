import {
  biometricsOwner,
  isBiometricsEnabled,
  otherBiometricsOwners,
  previousUserUUID,
  userUUID,
} from '../storage/stored-keys';

/** The signed-in user wants to be asked by this device who they are, or doesn't any more. */
export function switchLock(isOn: boolean): void {
  isBiometricsEnabled.set(isOn ? 'true' : 'false');
  const user = userUUID.get() ?? '';
  keepOwners(isOn ? [user, ...ownersBeside(user)] : ownersBeside(user));
}

/** To be called at a sign-in, before the former user is forgotten: nobody takes over the lock of somebody else. */
export function findLockOf(user: string | undefined): void {
  // The first versions didn't note whose it is.
  if (isBiometricsEnabled.get() === 'true' && !biometricsOwner.get()) {
    biometricsOwner.set(userUUID.get() ?? previousUserUUID.get());
  }
  const isOwner = user !== undefined && owners().includes(user);
  if (isOwner) keepOwners([user, ...ownersBeside(user)]);
  isBiometricsEnabled.set(isOwner ? 'true' : undefined);
}

function owners(): string[] {
  return [biometricsOwner.get() ?? '', ...(otherBiometricsOwners.get() ?? [])].filter(Boolean);
}

const ownersBeside = (user: string) => owners().filter((owner) => owner !== user);

/** Earlier versions know the first one alone: the user who is asked now. */
function keepOwners([first, ...others]: string[]): void {
  biometricsOwner.set(first);
  otherBiometricsOwners.set(others.length ? others : undefined);
}
