/**
 * What must not reach analytics: the one-time values of sign-in addresses, and what a failed call
 * may repeat of tokens, passwords, codes, cards and scans.
 */

const oneTimeValues = /([?&#](?:ott|code|state)=)[^&#\s]*/gi;

/** Cuts the one-time values from every address in a record, at any depth. */
export function withoutOneTimeValues<T>(value: T): T {
  return mapValues(value, (item) => (typeof item === 'string' ? item.replace(oneTimeValues, '$1') : item)) as T;
}

const secretNames = 'token|passw|pwd|secret|otp|cvv|cvc|numcard|card_?number|authorization|cookie|scan_?result';
const secretName = new RegExp(secretNames, 'i');
/** In form text, in JSON text, also one that was cut off, and a number or a quotation that a sentence names. */
const secretPairs = new RegExp(
  `((?:${secretNames})\\w*(?:=|\\\\?"\\s*:\\s*(?:\\\\?")?|(?::\\s*|\\s+)(?=\\d)|:\\s*["']))[^"'\\\\&\\s,}]+`,
  'gi',
);
/** Passwords are words like others: whatever stands after the colon. */
const passwords = /((?:passw|pwd)\w*:\s*)[^"'\s]+/gi;
const webTokens = /\beyJ[\w-]+(?:\.[\w-]*)+/g;
const cardNumbers = /\b(?:\d[ -]?){13,18}\d\b/g;
/** One-time codes that a sentence names. */
const sentCodes = /(\bc[oó]d(?:e|igo)\W{1,4})\d{6}\b/gi;
const hidden = '***';

/** What is cut from any text, in this order. The monitoring service's agent applies the list to all that it sends. */
export const secretRules: readonly { regex: RegExp; replacement: string }[] = [
  { regex: oneTimeValues, replacement: '$1' },
  { regex: webTokens, replacement: hidden },
  { regex: secretPairs, replacement: `$1${hidden}` },
  { regex: passwords, replacement: `$1${hidden}` },
  { regex: sentCodes, replacement: `$1${hidden}` },
  { regex: cardNumbers, replacement: hidden },
];

/**
 * A failed call as analytics may know it: what the back end answered, without the answer's headers
 * and without secrets.
 */
export function reportableFailure(failure: unknown): unknown {
  if (typeof failure !== 'object' || failure === null) return hideSecrets(failure, '');
  const { status, statusCode, statusText, url, message, error } = failure as Record<string, unknown>;
  const known = Object.entries({ status, statusCode, statusText, url, message, error });
  return mapValues(Object.fromEntries(known.filter(([, value]) => value !== undefined)), hideSecrets);
}

function hideSecrets(value: unknown, path: string): unknown {
  if (typeof value !== 'string' && typeof value !== 'number') return value;
  if (secretName.test(path)) return hidden;
  const text = String(value);
  const safe = secretRules.reduce((left, { regex, replacement }) => left.replace(regex, replacement), text);
  return safe === text ? value : safe;
}

/** `path`: the names that lead to a value, so that a secret's own fields count as secret, too. */
function mapValues(value: unknown, change: (value: unknown, path: string) => unknown, path = ''): unknown {
  if (Array.isArray(value)) return value.map((item) => mapValues(item, change, path));
  if (!isPlain(value)) return change(value, path);
  return Object.fromEntries(
    Object.entries(value).map(([key, item]) => [key, mapValues(item, change, `${path}.${key}`)]),
  );
}

function isPlain(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && [Object.prototype, null].includes(Object.getPrototypeOf(value));
}
