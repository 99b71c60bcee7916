import { isError } from './verdict';

/*
 * Back ends write numbers where texts belong, and texts or numbers where a yes or no does. Here each field gets the
 * kind that core/records/ promises, so that nobody else has to ask.
 */

/** Shown as they are, wherever they stand. */
const shownTexts = /^(label|formattedValue)$/;

/** They say yes or no; so does a `value` in a record of that name. */
const yesOrNo = new RegExp(
  '^((is|has|show|enable)([A-Z_].*)?|.*([vV]erified|[vV]alid|[rR]equired|[sS]elected)|success|result|terms|once|recurrent|' +
    'unlimited|expand|pinless|maintenanceMode|skipOffer|validForPurchase|setupFavorite|download(Url)?|(second|terti)aryAction)$',
);

/** They are reckoned with and reported as they came: their types allow a number and a text. */
const amounts = /(amount|price|cost|fee|balance(Payment)?|invoicesCount|authTime|(offer|package)Id)$/i;

/** Where an error stands, if there is one. A `code` can be a field of a form as well. */
const errors = /^(error|error_?code)$/i;
const code = /^code$/i;

/** An answer's parts are records or lists. */
const parts = ['data', 'config', 'body'];

/** Back ends write an empty text for a part that they don't have. It tells nothing, as null doesn't. */
export function withoutEmptyParts<T>(answer: T): T {
  const record = answer as Record<string, unknown> | null;
  for (const name of parts) if (record?.[name] === '') record[name] = null;
  return answer;
}

/** Of each record, the fields that have another kind here than they came in. */
const origins = new WeakMap<object, Record<string, unknown>>();

/**
 * The record as the back end wrote it. Whoever sends one of its fields back takes it from here: a back end may know no
 * other kind than its own. What the customer has changed is another record.
 */
export function asItCame<T extends object | null | undefined>(record: T): T {
  return record && { ...record, ...origins.get(record) };
}

/** Changes the answer itself. `holder`: the name under which it stands. */
export function inOneKind<T>(answer: T, holder = ''): T {
  if (typeof answer !== 'object' || answer === null) return answer;
  const isList = Array.isArray(answer);
  const record = answer as Record<string, unknown>;
  const changed: Record<string, unknown> = {};
  for (const [key, value] of Object.entries(record)) {
    const name = isList || key === 'value' ? holder : key;
    // A record or list where a text belongs tells nothing, as null doesn't.
    const isText = shownTexts.test(name);
    if (errors.test(name) && !isError(value)) record[key] = null;
    else if (typeof value === 'object') record[key] = isText ? null : inOneKind(value, name);
    else if (yesOrNo.test(name)) record[key] = yesOrNoOf(value);
    else if (code.test(name) && yesOrNoOf(value) === false) record[key] = null;
    else if (typeof value === 'number' && (isText || !amounts.test(name))) record[key] = String(value);
    if (record[key] !== value) changed[key] = value;
  }
  if (Object.keys(changed).length) origins.set(record, changed);
  return answer;
}

function yesOrNoOf(value: unknown): unknown {
  const word = String(value).toLowerCase();
  if (word === 'true' || word === '1') return true;
  return word === 'false' || word === '0' ? false : value;
}
