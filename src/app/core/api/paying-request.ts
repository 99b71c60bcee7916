import { type HttpContext, HttpContextToken } from '@angular/common/http';
import { EMPTY, type Observable, catchError, concat, defer, finalize, map, throwError } from 'rxjs';
import type { PaidSubject } from '../payment/payment';
import { type EndWatch, type StartedPayment, type WatchEnd, watchPayment } from '../payment/pending-payments';
import { isUndone, refusalIn } from './verdict';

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

const OFFLINE = 'No tienes conexión a internet. Inténtalo de nuevo cuando vuelva.';

/** The browser knows that nothing can be sent: the customer needn't wait to hear it. */
export function assertOnline(): void {
  if (!navigator.onLine) throw new Unpaid({ status: 0, error: { message: OFFLINE } });
}

/** Has a request that moves money fail as `Unpaid` when it never got there, or was refused. `paid`: what it pays. */
export function payingRequest<T>(
  request: Observable<T>,
  context: HttpContext,
  paid: StartedPayment = {},
): Observable<T> {
  const end = defer(() => (context.get(IS_HELD) ? throwError(() => new Unpaid()) : EMPTY));
  return defer(() => {
    assertOnline();
    const endWatch = watchPayment({ subject: followed.at(-1), ...paid });
    let isKnown = false;
    return concat(request, end).pipe(
      map((answer) => {
        const refusal = refusalIn(answer);
        if (refusal) throw new Unpaid({ status: 200, error: refusal });
        isKnown = true;
        return answer;
      }),
      catchError((failure) => {
        const thrown = isUndone(failure) ? new Unpaid(failure) : failure;
        isKnown = thrown instanceof Unpaid;
        throw thrown;
      }),
      // Some browsers let requests fail when the page goes. No timer runs then any more, so that the next start tells.
      finalize(() => endWatches([isKnown ? endWatch : (end) => setTimeout(() => endWatch(end))])),
    );
  });
}

/** What is paid by the work that is being followed. */
const followed: PaidSubject[] = [];
const waiting: EndWatch[] = [];

/**
 * Runs work that sends a payment, asks for its outcome and tells the customer. Until it has ended, what it sent stays
 * pending. The work reports through `tell` what the customer has read.
 */
export async function followPayment<T>(
  work: (tell: (end: WatchEnd) => void) => Promise<T>,
  subject: PaidSubject = {},
): Promise<T> {
  let told: WatchEnd = 'undone';
  followed.push(subject);
  try {
    return await work((end) => (told = end));
  } finally {
    followed.splice(followed.indexOf(subject), 1);
    endWatches([], told);
  }
}

function endWatches(ended: EndWatch[], end: WatchEnd = 'undone'): void {
  waiting.push(...ended);
  if (!followed.length) for (const endWatch of waiting.splice(0)) endWatch(end);
}
