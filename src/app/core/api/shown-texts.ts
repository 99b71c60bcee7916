/** These fields are shown as they are, wherever they stand. */
const shownTexts: ReadonlySet<string> = new Set(['label', 'formattedValue']);

/** An answer's parts are records or lists. */
const parts = ['data', 'config', 'body'];

/** Back ends write an empty text for a part that they don't have. It tells nothing, as null doesn't. */
export function withoutEmptyParts<T>(answer: T): T {
  const record = answer as Record<string, unknown> | null;
  for (const name of parts) if (record?.[name] === '') record[name] = null;
  return answer;
}

/** Back ends also write a record or a list where a text belongs. It tells nothing, as null doesn't. */
export function withoutOddTexts<T>(answer: T): T {
  if (typeof answer !== 'object' || answer === null) return answer;
  const record = answer as Record<string, unknown>;
  for (const [name, value] of Object.entries(record)) {
    if (typeof value !== 'object' || value === null) continue;
    if (shownTexts.has(name)) record[name] = null;
    else withoutOddTexts(value);
  }
  return answer;
}
