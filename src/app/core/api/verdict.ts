import type { RemovalAnswer } from '../records/backend';
import type { IdentityResponse } from '../records/identity';
import { isError, recordOf } from './error-fields';

/*
 * Decides whether the back end carried out a request, refused it, or left this open. Payments, changes and removals use
 * these functions, so that no other code has to interpret an HTTP status or the fields `success` and `error`.
 */

/**
 * Thrown if the back end refuses a request although the HTTP status of its answer is a success. Callers treat this
 * error like HTTP status 400 (bad request).
 */
export class RefusedInAnswer extends Error {
  readonly status = 400;

  constructor(readonly error: IdentityResponse & { message?: string | null }) {
    super('Refused');
  }
}

/**
 * Thrown if an answer with a successful HTTP status doesn't say whether the request was carried out, or lacks data that
 * the next page needs.
 */
export class UnusableAnswer extends Error {
  readonly status = 200;

  constructor(
    what: string,
    readonly error: { message?: string | null } = {},
  ) {
    super(what);
    // Log why the answer is unusable, because customers only see a general error message.
    console.warn(`Unusable answer: ${what}`);
  }
}

/** Marks a failed request whose content the back end has never read, because the token had expired. */
export interface UnreadRequestFailure {
  readonly isUnread: true;
}

/**
 * Tells whether a failure is an error in the app itself, such as a script that could not be loaded. Reloading the app
 * may then help.
 */
export function isAppError(failure: unknown): failure is Error {
  return failure instanceof Error && !(failure instanceof RefusedInAnswer) && !(failure instanceof UnusableAnswer);
}

/**
 * Tells whether the request was certainly not carried out, because the back end refused it. Status 409 (conflict)
 * doesn't prove that: browsers may repeat a request by themselves, and the first copy may have been carried out.
 */
export function hadNoEffect(failure: unknown): boolean {
  const { status } = (failure ?? {}) as { status?: number };
  return isRefusalStatus(status) && status !== 409;
}

/**
 * Tells whether the back end refused the content of the request. After any other failure, the same content can be sent
 * again.
 */
export function isRefusal(failure: unknown): boolean {
  const { status, isUnread } = (failure ?? {}) as { status?: number } & Partial<UnreadRequestFailure>;
  return isRefusalStatus(status) && !isUnread && status !== 429;
}

/**
 * Tells whether an HTTP status means that the back end refused the request. Status 408 (timeout) doesn't, because the
 * back end may not have received the whole request.
 */
const isRefusalStatus = (status = 0): boolean => status >= 400 && status < 500 && status !== 408;

/** Tells whether an answer says that the request was carried out. Undefined if the answer doesn't say. */
export function isDone(answer: unknown): boolean | undefined {
  const { success } = recordOf(answer);
  return outcomeIn(answer) ?? (refusalIn(answer) ? false : success === true || undefined);
}

/**
 * Returns the back end's message if its answer is a refusal: `success` is false or an error is set, and no other field
 * states an outcome. Otherwise returns undefined.
 */
export function refusalIn(answer: unknown): { message: string } | undefined {
  const { data, config, success, error, error_code, message } = recordOf(answer);
  // If the answer states an outcome or the state of an order, an error in the same answer is ignored.
  const isPending = recordOf(recordOf(data)['stateOrder'])['value'] || recordOf(config)['status'];
  if (outcomeIn(answer) !== undefined || isPending || success === true) return undefined;
  if (success !== false && !isError(error) && !isError(error_code)) return undefined;
  const texts = [message, error, recordOf(error)['message']];
  return { message: texts.find((text): text is string => typeof text === 'string') ?? '' };
}

function outcomeIn(answer: unknown): boolean | undefined {
  const { data, config, message_type: type, status: number } = recordOf(answer);
  const { success, result } = recordOf(data);
  const stated = typeof result === 'object' ? recordOf(result)['value'] : result;
  // The back end of additional packages states the outcome in `message_type` or `status`.
  const bought = readYesOrNo(type) === true || readYesOrNo(number) === true || (type ? false : undefined);
  const known = [readYesOrNo(stated), success, readYesOrNo(recordOf(config)['status']), bought];
  return known.find((yesOrNo) => typeof yesOrNo === 'boolean') ?? (Boolean(stated) || undefined);
}

/** Reads a yes or no that a back end has written as a word or a number. */
function readYesOrNo(value: unknown): boolean | undefined {
  if (/^(true|1|ok|success)$/i.test(String(value))) return true;
  return /^(false|0|no|ko|error|fail(ed|ure)?)$/i.test(String(value)) ? false : undefined;
}

/** Returns the message for the user that an answer contains in `config`. */
function messageOf(answer: unknown): string {
  const { message } = recordOf(recordOf(answer)['config']);
  return String((typeof message === 'string' ? message : recordOf(message)['body']) ?? '');
}

/** Throws unless the answer says that the request was carried out. */
export function assertDone(answer: unknown, message?: string | null): void {
  const done = isDone(answer);
  if (done) return;
  throw done === false
    ? new RefusedInAnswer({ message })
    : new UnusableAnswer('The answer does not tell its end', { message });
}

/** Returns the back end's answer, or throws if the answer says that the request was refused. */
export function requireNotRefused<Answer extends object>(answer: Answer | undefined): Answer | undefined {
  if (isDone(answer) !== false) return answer;
  const message = refusalIn(answer)?.message || messageOf(answer);
  throw new RefusedInAnswer(message ? { ...answer, message } : (answer ?? {}));
}

/**
 * Returns the answer to a request for data. Throws if the answer is a refusal without data. An error in an answer with
 * data is ignored.
 */
export async function rejectBareRefusal<Answer extends object>(
  request: Promise<Answer | undefined>,
): Promise<Answer | undefined> {
  const answer = await request;
  const { data, config } = recordOf(answer);
  return data || config ? answer : requireNotRefused(answer);
}

/**
 * Resolves with true if the change that `request` asks for was made, and with undefined if the session has ended.
 * Rejects if the back end refused the change. After any other failure, `isMade` asks the back end whether the change
 * was made all the same.
 */
export async function confirmChange(
  request: Promise<IdentityResponse | undefined>,
  isMade: () => Promise<boolean | undefined>,
): Promise<true | undefined> {
  try {
    return requireNotRefused(await request) && true;
  } catch (failure) {
    if (hadNoEffect(failure)) throw failure;
    const isSo = await isMade().catch(() => false);
    if (isSo === false) throw failure;
    return isSo;
  }
}

/**
 * Returns the id of the list entry that a request removes. Throws if the id is missing, because the request would then
 * address the whole list.
 */
export function idToRemove<Id extends string | number>(id: Id | null | undefined): Id {
  if (id === undefined || id === null || id === '') {
    const message = 'No pudimos eliminarlo porque le faltan datos. Intenta de nuevo más tarde.';
    throw new RefusedInAnswer({ message });
  }
  return id;
}

/**
 * Returns the back end's message after an entry was removed from a list. Throws `RefusedInAnswer` if the removal was
 * refused, and `UnusableAnswer` if the answer doesn't say whether the entry was removed.
 */
export function removalText(answer: RemovalAnswer): string {
  const text = messageOf(answer);
  assertDone(answer, text);
  return text;
}
