import type { RemovalAnswer } from '../records/backend';
import type { IdentityResponse } from '../records/identity';

/** A refusal that came as a success: told like one that came with its own status. */
export class RefusedInside extends Error {
  readonly status = 400;

  constructor(readonly error: IdentityResponse & { message?: string }) {
    super('Refused');
  }
}

/** The back end has judged what was sent. Any other failure says nothing of it: none answered, or one in trouble. */
export function isRefusal(failure: unknown): boolean {
  const { status = 0 } = (failure as { status?: number } | undefined) ?? {};
  return status >= 400 && status < 500 && ![408, 429].includes(status);
}

/** The answer, unless it refuses what was asked for. */
export function accepted<Answer extends IdentityResponse>(answer: Answer | undefined): Answer | undefined {
  if (answer?.success === false) throw new RefusedInside(answer);
  return answer;
}

/**
 * Whether a change was made; nothing when the session ended meanwhile. It rejects when it was refused. Without an answer
 * it may have been made all the same: `isMade` looks.
 */
export async function decided(
  request: Promise<IdentityResponse | undefined>,
  isMade: () => Promise<boolean | undefined>,
): Promise<true | undefined> {
  try {
    return accepted(await request) && true;
  } catch (failure) {
    if (isRefusal(failure)) throw failure;
    const isSo = await isMade().catch(() => false);
    if (isSo === false) throw failure;
    return isSo;
  }
}

/** The address of one entry would be that of the whole list without its id: nothing is sent then. */
export function idToRemove<Id extends string | number>(id: Id | null | undefined): Id {
  if (id === undefined || id === null || id === '') {
    const message = 'No pudimos eliminarlo porque le faltan datos. Intenta de nuevo más tarde.';
    throw new RefusedInside({ message });
  }
  return id;
}

/** What is said of a removal. An answer that doesn't tell its end is no refusal: it may have happened. */
export function removalText({ config }: RemovalAnswer): string {
  const { status, message } = config ?? {};
  const text = message?.body ?? '';
  if (status === 'success') return text;
  throw Object.assign(new Error('Not removed'), { status: status ? 400 : 0, error: { message: text } });
}
