import { idToken, tokenExpiry, userUUID } from '../storage/stored-keys';

/** The session is there, with all that a renewal needs. */
export function isSessionStored(): boolean {
  return Boolean(idToken.get() && tokenExpiry.get() && userUUID.get());
}

/** Whether the session must be renewed before it is used. */
export function isTokenExpired(): boolean {
  return !isSessionStored() || Date.now() > Number(tokenExpiry.get());
}
