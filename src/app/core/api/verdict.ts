import type { RemovalAnswer } from '../records/backend';
import type { IdentityResponse } from '../records/identity';

/*
 * What became of something that was asked for: it was done, it was refused, or nobody knows. Payments, changes and
 * removals ask here; nobody else judges a status, a `success` or an `error`.
 */

/** A refusal that came as a success: told like one that came with its own status. */
export class RefusedInAnswer extends Error {
  readonly status = 400;

  constructor(readonly error: IdentityResponse & { message?: string | null }) {
    super('Refused');
  }
}

/** A success that doesn't tell its end, or lacks what the next page lives on. */
export class UnusableAnswer extends Error {
  readonly status = 200;

  constructor(
    what: string,
    readonly error: { message?: string | null } = {},
  ) {
    super(what);
  }
}

/** A failure of what was turned away for its token, which nobody could renew: what was sent has not been read. */
export interface UnreadRequestFailure {
  readonly isUnread: true;
}

/** A fault of the app itself, such as a part of it that is missing: no back end said so, and a reload may help. */
export function isFault(failure: unknown): failure is Error {
  return failure instanceof Error && !(failure instanceof RefusedInAnswer) && !(failure instanceof UnusableAnswer);
}

/**
 * Whether the request was certainly not carried out: the back end refused it, or turned it away unread. A conflict (409)
 * leaves that open: browsers repeat requests by themselves, and the first copy may have been carried out.
 */
export function isUndone(failure: unknown): boolean {
  const { status } = (failure ?? {}) as { status?: number };
  return isTurnedDown(status) && status !== 409;
}

/** Whether the back end has judged what was sent. After other failures, such as too many requests, it can be sent again. */
export function isRefusal(failure: unknown): boolean {
  const { status, isUnread } = (failure ?? {}) as { status?: number } & Partial<UnreadRequestFailure>;
  return isTurnedDown(status) && !isUnread && status !== 429;
}

/** Status 408 says that the request came too late or not at all. */
const isTurnedDown = (status = 0): boolean => status >= 400 && status < 500 && status !== 408;

type Told = Readonly<Record<string, unknown>>;
const recordOf = (value: unknown): Told => (typeof value === 'object' && value !== null ? (value as Told) : {});

/** Whether an answer says that it was done; nothing when it doesn't tell. */
export function isDone(answer: unknown): boolean | undefined {
  const { success } = recordOf(answer);
  return outcomeIn(answer) ?? (refusalIn(answer) ? false : success === true || undefined);
}

/** The words of an answer that says no, and nothing else: with `success` false, or an `error`. */
export function refusalIn(answer: unknown): { message: string } | undefined {
  const { data, config, success, error, error_code, message } = recordOf(answer);
  // What says how it ended counts for more than an error beside it.
  const isPending = recordOf(recordOf(data)['stateOrder'])['value'] || recordOf(config)['status'];
  if (outcomeIn(answer) !== undefined || isPending || success === true) return undefined;
  if (success !== false && !isError(error) && !isError(error_code)) return undefined;
  const texts = [message, error, recordOf(error)['message']];
  return { message: texts.find((text): text is string => typeof text === 'string') ?? '' };
}

function outcomeIn(answer: unknown): boolean | undefined {
  const { data, config, message_type: type, status: number } = recordOf(answer);
  const { success, result } = recordOf(data);
  const told = typeof result === 'object' ? recordOf(result)['value'] : result;
  // The back end of additional packages has a form of its own.
  const bought = inWords(type) === true || inWords(number) === true || (type ? false : undefined);
  const known = [inWords(told), success, inWords(recordOf(config)['status']), bought];
  return known.find((yesOrNo) => typeof yesOrNo === 'boolean') ?? (Boolean(told) || undefined);
}

/** A yes or no, also where a word or a number stands for it. */
function inWords(told: unknown): boolean | undefined {
  if (/^(true|1|ok|success)$/i.test(String(told))) return true;
  return /^(false|0|no|ko|error|fail(ed|ure)?)$/i.test(String(told)) ? false : undefined;
}

/** Empty values tell nothing, nor does a record or a list that holds no others. The code 0 says that all went well. */
export function isError(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return Boolean(error) && !saysNone(error);
  return !saysNone(recordOf(error)['code']) && Object.values(error).some(isError);
}
const saysNone = (code: unknown) => /^(0+|false)$/i.test(String(code));

/** What an answer says beside its outcome. */
function wordsOf(answer: unknown): string {
  const { message } = recordOf(recordOf(answer)['config']);
  return String((typeof message === 'string' ? message : recordOf(message)['body']) ?? '');
}

/** Throws unless the answer says that it was done. */
export function assertDone(answer: unknown, message?: string | null): void {
  const done = isDone(answer);
  if (done) return;
  throw done === false
    ? new RefusedInAnswer({ message })
    : new UnusableAnswer('The answer does not tell its end', { message });
}

/** The answer, unless it refuses what was asked for. */
export function requireNotRefused<Answer extends object>(answer: Answer | undefined): Answer | undefined {
  if (isDone(answer) !== false) return answer;
  const message = refusalIn(answer)?.message || wordsOf(answer);
  throw new RefusedInAnswer(message ? { ...answer, message } : (answer ?? {}));
}

/** What was asked for. Who says no and brings nothing refuses it; an error beside what they bring is none. */
export async function rejectBareRefusal<Answer extends object>(
  request: Promise<Answer | undefined>,
): Promise<Answer | undefined> {
  const answer = await request;
  const { data, config } = recordOf(answer);
  return data || config ? answer : requireNotRefused(answer);
}

/**
 * Whether a change was made; nothing when the session ended meanwhile. It rejects when it was refused. Without an answer
 * it may have been made all the same: `isMade` looks.
 */
export async function confirmChange(
  request: Promise<IdentityResponse | undefined>,
  isMade: () => Promise<boolean | undefined>,
): Promise<true | undefined> {
  try {
    return requireNotRefused(await request) && true;
  } catch (failure) {
    if (isUndone(failure)) throw failure;
    const isSo = await isMade().catch(() => false);
    if (isSo === false) throw failure;
    return isSo;
  }
}

/** The address of one entry would be that of the whole list without its id: nothing is sent then. */
export function idToRemove<Id extends string | number>(id: Id | null | undefined): Id {
  if (id === undefined || id === null || id === '') {
    const message = 'No pudimos eliminarlo porque le faltan datos. Intenta de nuevo más tarde.';
    throw new RefusedInAnswer({ message });
  }
  return id;
}

/** What is said of a removal. An answer that doesn't tell its end is no refusal: it may have happened. */
export function removalText(answer: RemovalAnswer): string {
  const text = wordsOf(answer);
  assertDone(answer, text);
  return text;
}
