import { type HttpContext, HttpContextToken } from '@angular/common/http';
import { EMPTY, type Observable, catchError, concat, defer, finalize, map, throwError } from 'rxjs';
import { isPaymentUnanswered } from '../storage/stored-keys';

/**
 * Milliseconds that the app waits for the answer to what pays or makes an order: it covers the screen all the while.
 * They count from the sending, as a renewal of the session may come before it.
 */
export const ORDER_TIME_LIMIT = 30_000;

/** No back end has the request: it waits for the session's token, or came back because that had expired. */
export const IS_HELD = new HttpContextToken(() => false);

/**
 * It is certain that nothing was paid, and the customer may pay again. Whatever else goes wrong with a payment says
 * nothing of the money: it may have moved.
 */
export class Unpaid extends Error {
  /** `reason`: the failure that tells why. None when the customer knows already, as at the end of the session. */
  constructor(readonly reason?: unknown) {
    super('Nothing was paid');
  }
}

/** Has a request that moves money fail as `Unpaid` when it never got there, or was refused. */
export function payingRequest<T>(request: Observable<T>, context: HttpContext): Observable<T> {
  const end = defer(() => (context.get(IS_HELD) ? throwError(() => new Unpaid()) : EMPTY));
  const sent = defer(() => {
    isPaymentUnanswered.set('true');
    return concat(request, end);
  });
  return sent.pipe(
    map((answer) => {
      const refusal = refusalIn(answer);
      if (refusal) throw new Unpaid({ status: 200, error: refusal });
      return answer;
    }),
    catchError((failure) => throwError(() => (isRefusal(failure) ? new Unpaid(failure) : failure))),
    finalize(forgetPayment),
  );
}

let followed = 0;

/** Work that also asks how its payment ended. Until it knows, a start of the app tells that money may have moved. */
export async function followPayment<T>(work: () => Promise<T>): Promise<T> {
  followed++;
  try {
    return await work();
  } finally {
    followed--;
    forgetPayment();
  }
}

/** Some browsers let requests fail when the page goes. No timer runs then any more, so that the next start knows. */
function forgetPayment(): void {
  setTimeout(() => {
    if (!followed) isPaymentUnanswered.remove();
  });
}

/** The back end looked at what was sent, and did not do it. After any other failure it may have been carried out. */
function isRefusal(failure: unknown): boolean {
  const { status = 0 } = (failure as { status?: number } | undefined) ?? {};
  const timedOut = status === 408;
  return status >= 400 && status < 500 && !timedOut;
}

interface RefusingAnswer {
  success?: unknown;
  error?: unknown;
  message?: unknown;
}

/** Some back ends refuse inside a success, with `success` false or an `error`: here are their words. */
export function refusalIn(answer: unknown): { message: string } | undefined {
  const { success, error, message } = (answer ?? {}) as RefusingAnswer;
  if (success !== false && !isTold(error)) return undefined;
  const texts = [message, error, (error as RefusingAnswer | null | undefined)?.message];
  return { message: texts.find((text): text is string => typeof text === 'string') ?? '' };
}

/** Empty values tell nothing, nor does a record or a list that holds no others. */
function isTold(error: unknown): boolean {
  return typeof error === 'object' && error !== null ? Object.values(error).some(isTold) : Boolean(error);
}
