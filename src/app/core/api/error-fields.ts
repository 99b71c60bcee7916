type AnswerRecord = Readonly<Record<string, unknown>>;

/** Returns a part of an answer as a record: an empty one if the back end sent something else in its place. */
export const recordOf = (value: unknown): AnswerRecord =>
  typeof value === 'object' && value !== null ? (value as AnswerRecord) : {};

/** Tells whether a value describes an error. Empty values, records and lists of empty values, and the code 0 don't. */
export function isError(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return Boolean(error) && !isNoError(error);
  return !isNoError(recordOf(error)['code']) && Object.values(error).some(isError);
}
const isNoError = (code: unknown) => /^(0+|false)$/i.test(String(code));
