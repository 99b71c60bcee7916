import { listOf } from '../format/values';
import type { IdentityResponse, ParsedUserDetail, UserBody } from '../records/identity';

/** Reads the user's details from an answer of the identity back end. Missing fields become empty. */
export function parseUserDetail({ body }: IdentityResponse<UserBody>): ParsedUserDetail {
  const digitalIdentity = body?.digitalIdentity ?? {};
  const { party, email, phone, uuid } = digitalIdentity;
  return {
    firstName: party?.givenName ?? '',
    lastName: party?.familyName ?? '',
    gender: party?.gender ?? '',
    email: email ?? '',
    phone: phone ?? '',
    id: uuid ?? '',
    digitalIdentity,
    customerAccountList: listOf(body?.customerAccountList),
  };
}

/**
 * Splits a full name into first and last name. The identity back end needs both, so a missing one becomes "usuario".
 */
export function getFirstAndLastName(fullName = ''): { firstName: string; lastName: string } {
  const [firstName, ...others] = fullName.trim().split(/\s+/);
  return { firstName: firstName || 'usuario', lastName: others.join(' ') || 'usuario' };
}

/** Returns the name of the analytics property for the user name that somebody has typed before they are signed in. */
export function getAnonUserFieldName(userName: string): 'email_anon_user' | 'msisdn_anon_user' {
  return userName.includes('@') ? 'email_anon_user' : 'msisdn_anon_user';
}
