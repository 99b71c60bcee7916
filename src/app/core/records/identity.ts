import type { ListOf } from './backend';

/** Every answer of the identity back end, on success and on failure. The first status decides. */
export interface IdentityResponse<Body = unknown> {
  success?: boolean | null;
  status?: ListOf<IdentityStatus>;
  body?: Body | null;
}

/** `code` is an area, a colon and an error number, such as "LOGIN:ERR4". Some codes are steps of a flow, not failures. */
export interface IdentityStatus {
  code?: string | null;
  errorDetails?: string | null;
}

/** A code was sent by e-mail, by SMS, or in another way. */
export type MfaCode = 'LOGIN:ERR5' | 'LOGIN:ERR6' | 'LOGIN:ERR7';

export interface SessionTokens {
  IdToken?: string | null;
  AccessToken?: string | null;
  RefreshToken?: string | null;
}

/** The claims of an id token that the app reads. Times are seconds since 1970. */
export interface IdTokenClaims {
  exp: number;
  iat: number;
  auth_time?: number;
  email?: string;
  /** With the country's dialling prefix. */
  phone?: string;
  'custom:UUID'?: string;
  /** The same, in tokens of header enrichment. */
  uuid?: string;
  /** Signed in with a password. */
  secLogin?: boolean | string;
  /** The user has a password. */
  hasPwd?: boolean | string;
  ucc?: string;
  ucct?: string;
  aud?: string;
  /** How the session was opened: "sms", "username-password", "magic-link-authentication" … */
  ct?: string;
  /** Somebody at the operator opened the session with the user. */
  agentId?: string;
  /** To whom the link was sent by which they did. */
  intRec?: string;
  /** Only in tokens issued before the move to Auth0. */
  'cognito:username'?: string;
}

export interface DigitalIdentity {
  uuid?: string | null;
  /** The user's country, in the case in which it was stored. */
  appCountry?: string | null;
  /** The main one, with which the user signs in. */
  email?: string | null;
  emailVerified?: boolean | null;
  phone?: string | null;
  phoneVerified?: boolean | null;
  party?: {
    givenName?: string | null;
    familyName?: string | null;
    formattedName?: string | null;
    dateOfBirth?: string | null;
    gender?: string | null;
  } | null;
  contactMedium?: ContactMedium | null;
  identificationList?: ListOf<IdentificationDocument>;
  /** Goes back with every change of the user. */
  trace?: { creationChannel?: string | null; creationChannelType?: string | null } | null;
}

/** Where the user can be reached besides. In a change, the one entry that is added or removed. */
export interface ContactMedium {
  phoneList?: ListOf<ContactEntry & { phone?: string | null }>;
  emailList?: ListOf<ContactEntry & { email?: string | null }>;
}

interface ContactEntry {
  verified?: boolean | null;
  lifecycle?: { isActive?: boolean | null } | null;
}

export interface IdentificationDocument {
  documentType?: string | null;
  documentNumber?: string | null;
  documentVerified?: boolean | null;
  issuingCountry?: string | null;
  /** Stands in where no issuing country is known. */
  documentAppCountry?: string | null;
}

/** The body of the identity back end's answer about the signed-in user. */
export interface UserBody {
  digitalIdentity?: DigitalIdentity | null;
  customerAccountList?: ListOf<unknown>;
}

export interface ParsedUserDetail {
  firstName: string;
  lastName: string;
  gender: string;
  email: string;
  phone: string;
  id: string;
  digitalIdentity: DigitalIdentity;
  customerAccountList?: unknown[];
}
