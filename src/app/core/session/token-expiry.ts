import { idToken, tokenExpiry, userUUID } from '../storage/stored-keys';

/** Tells whether a session is stored, with everything that a renewal needs. */
export function isSessionStored(): boolean {
  return Boolean(idToken.get() && tokenExpiry.get() && userUUID.get());
}

/** Tells whether the session must be renewed before it is used. */
export function isTokenExpired(): boolean {
  return !isSessionStored() || Date.now() > Number(tokenExpiry.get());
}
