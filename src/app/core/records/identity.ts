import type { ListOf } from './backend';

/** Format of all answers of the identity back end. The first entry of `status` tells whether the request succeeded. */
export interface IdentityResponse<Body = unknown> {
  success?: boolean | null;
  status?: ListOf<IdentityStatus>;
  body?: Body | null;
}

/**
 * Status of an answer. `code` consists of an area and an error number, such as "LOGIN:ERR4". Some codes don't mean a
 * failure, but request another step, such as a one-time code.
 */
export interface IdentityStatus {
  code?: string | null;
  errorDetails?: string | null;
}

/** Codes of answers which say that a one-time code was sent: by e-mail, by SMS, or in another way. */
export type MfaCode = 'LOGIN:ERR5' | 'LOGIN:ERR6' | 'LOGIN:ERR7';

export interface SessionTokens {
  IdToken?: string | null;
  AccessToken?: string | null;
  RefreshToken?: string | null;
}

/** Claims of an id token that the app reads. Times are seconds since 1970. */
export interface IdTokenClaims {
  exp: number;
  iat: number;
  auth_time?: number;
  email?: string;
  /** Phone number with the country's dialling prefix. */
  phone?: string;
  'custom:UUID'?: string;
  /** Id of the user in tokens of header enrichment. Other tokens have it in "custom:UUID". */
  uuid?: string;
  /** True if the user signed in with a password. */
  secLogin?: boolean | string;
  /** True if the user has a password. */
  hasPwd?: boolean | string;
  ucc?: string;
  ucct?: string;
  aud?: string;
  /** Way in which the user signed in: "sms", "username-password", "magic-link-authentication" … */
  ct?: string;
  /** Id of the operator's agent who sent the user a sign-in link. */
  agentId?: string;
  /** Recipient of the sign-in link that an operator's agent sent. */
  intRec?: string;
  /** User name in tokens issued before the move to Auth0. */
  'cognito:username'?: string;
}

export interface DigitalIdentity {
  uuid?: string | null;
  /** Country of the user. The letter case varies. */
  appCountry?: string | null;
  /** Main e-mail address, with which the user signs in. */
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
  /** Channel through which the user was created. Requests that change the user's profile send it back unchanged. */
  trace?: { creationChannel?: string | null; creationChannelType?: string | null } | null;
}

/**
 * Additional phone numbers and e-mail addresses of the user. A request that changes them contains only the entry to add
 * or remove.
 */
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
  /** Country that issued the identity document. The app uses this field if `issuingCountry` is missing. */
  documentAppCountry?: string | null;
}

/** Body of the identity back end's answer about the signed-in user. */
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
