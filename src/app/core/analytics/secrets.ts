/**
 * Removes secrets from data for analytics: the one-time values of sign-in addresses, and the tokens, passwords, codes,
 * cards and identity scans that a failed call may repeat.
 */

const oneTimeValues = /([?&#](?:ott|code|state)=)[^&#\s]*/gi;

/** Removes the one-time values from every address in a record, at any depth. */
export function withoutOneTimeValues<T>(value: T): T {
  return mapValues(value, (item) => (typeof item === 'string' ? item.replace(oneTimeValues, '$1') : item)) as T;
}

const secretNames = 'token|passw|pwd|secret|otp|cvv|cvc|numcard|card_?number|authorization|cookie|scan_?result';
const secretName = new RegExp(secretNames, 'i');
/**
 * Matches the value after a secret's name: in form data, in JSON (even if it was cut off), and as a number or quoted
 * text in a sentence.
 */
const secretPairs = new RegExp(
  `((?:${secretNames})\\w*(?:=|\\\\?"\\s*:\\s*(?:\\\\?")?|(?::\\s*|\\s+)(?=\\d)|:\\s*["']))[^"'\\\\&\\s,}]+`,
  'gi',
);
/**
 * Matches the word after "password:" and similar names. Any word counts, because a password may be an ordinary word.
 */
const passwords = /((?:passw|pwd)\w*:\s*)[^"'\s]+/gi;
const webTokens = /\beyJ[\w-]+(?:\.[\w-]*)+/g;
const cardNumbers = /\b(?:\d[ -]?){13,18}\d\b/g;
/** Matches one-time codes in a sentence. */
const sentCodes = /(\bc[oó]d(?:e|igo)\W{1,4})\d{6}\b/gi;
const hidden = '***';

/**
 * Replacements that remove secrets from any text, in this order. The agent of the monitoring service applies them to
 * all that it sends.
 */
export const secretRules: readonly { regex: RegExp; replacement: string }[] = [
  { regex: oneTimeValues, replacement: '$1' },
  { regex: webTokens, replacement: hidden },
  { regex: secretPairs, replacement: `$1${hidden}` },
  { regex: passwords, replacement: `$1${hidden}` },
  { regex: sentCodes, replacement: `$1${hidden}` },
  { regex: cardNumbers, replacement: hidden },
];

/**
 * Returns what analytics may receive about a failed request: the back end's answer, without its headers and without
 * secrets.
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

/**
 * Applies `change` to each value of a record, at any depth. `path` contains the names of all fields that lead to the
 * value, so that every value inside a secret field counts as secret.
 */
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
