import { isError } from './error-fields';

/*
 * Back ends mix up types: they write numbers for texts, and texts or numbers for booleans. `unifyFieldTypes` converts
 * each field to the type that core/records/ declares, so that no other code has to check.
 */

/** Names of fields that always contain text for the screen. */
const textFields = /^(label|formattedValue)$/;

/** Names of boolean fields. If such a field contains a record, the record's `value` is the boolean. */
const booleanFields = new RegExp(
  '^((is|has|show|enable)([A-Z_].*)?|.*([vV]erified|[vV]alid|[rR]equired|[sS]elected)|success|result|terms|once|recurrent|' +
    'unlimited|expand|pinless|maintenanceMode|skipOffer|validForPurchase|setupFavorite|download(Url)?|(second|terti)aryAction)$',
);

/**
 * Names of fields in which numbers stay numbers, because their declared types allow both numbers and texts. In all
 * other fields, numbers become texts.
 */
const amountFields = /(amount|price|cost|fee|balance(Payment)?|invoicesCount|authTime|(offer|package)Id)$/i;

/** Names of fields that describe an error. `code` isn't one of them, because it can also be a field of a form. */
const errorFields = /^(error|error_?code)$/i;
const codeField = /^code$/i;

/** Top-level fields of an answer that hold a record or a list. */
const answerParts = ['data', 'config', 'body'];

/**
 * Sets the field `data`, `config` or `body` of an answer to null if it is an empty text. Back ends send null or an
 * empty text for a field without content.
 */
export function withoutEmptyParts<T>(answer: T): T {
  const record = answer as Record<string, unknown> | null;
  for (const name of answerParts) if (record?.[name] === '') record[name] = null;
  return answer;
}

/** Original values of the fields that `unifyFieldTypes` has converted, by record. */
const originalValues = new WeakMap<object, Record<string, unknown>>();

/**
 * Returns a copy of a record from a back end's answer, in which each field has the type that the back end sent. Use it
 * to send a field back, because a back end may accept only this type. If the app has created the record itself, the
 * fields keep their types.
 */
export function originalRecord<T extends object | null | undefined>(record: T): T {
  return record && { ...record, ...originalValues.get(record) };
}

/**
 * Converts each field of an answer to the type that belongs to its name, such as text or boolean. Changes `answer`
 * itself. If `answer` is a part of a larger answer, `holder` is the name of the field that contains it.
 */
export function unifyFieldTypes<T>(answer: T, holder = ''): T {
  if (typeof answer !== 'object' || answer === null) return answer;
  const isList = Array.isArray(answer);
  const record = answer as Record<string, unknown>;
  const changed: Record<string, unknown> = {};
  for (const [key, value] of Object.entries(record)) {
    const name = isList || key === 'value' ? holder : key;
    // Replace a record or list in a label with null, because the app shows labels as text.
    const isText = textFields.test(name);
    if (errorFields.test(name) && !isError(value)) record[key] = null;
    else if (typeof value === 'object') record[key] = isText ? null : unifyFieldTypes(value, name);
    else if (booleanFields.test(name)) record[key] = readBoolean(value);
    else if (codeField.test(name) && readBoolean(value) === false) record[key] = null;
    else if (typeof value === 'number' && (isText || !amountFields.test(name))) record[key] = String(value);
    if (record[key] !== value) changed[key] = value;
  }
  if (Object.keys(changed).length) originalValues.set(record, changed);
  return answer;
}

function readBoolean(value: unknown): unknown {
  const word = String(value).toLowerCase();
  if (word === 'true' || word === '1') return true;
  return word === 'false' || word === '0' ? false : value;
}
