import type { HttpContext } from '@angular/common/http';
import {
  EMPTY,
  type Observable,
  catchError,
  concat,
  defer,
  finalize,
  from,
  ignoreElements,
  map,
  throwError,
} from 'rxjs';
import type { PaidSubject } from '../payment/payment';
import { type EndWatch, type StartedPayment, type WatchEnd, watchPayment } from '../payment/pending/pending-payments';
import { paymentsOnDisk } from '../storage/payment-database';
import { IS_WAITING_FOR_TOKEN, type PayingRequest, Unpaid } from './paying-request';
import { hadNoEffect, refusalIn } from './verdict';

const OFFLINE = 'No tienes conexión a internet. Inténtalo de nuevo cuando vuelva.';

/** Throws `Unpaid` if the browser is offline, so that the customer doesn't wait for a request that must fail. */
export function assertOnline(): void {
  if (!navigator.onLine) throw new Unpaid({ status: 0, error: { message: OFFLINE } });
}

/**
 * Returns the option `pays` for a request that moves money. `paid` describes the payment. If it names the order and the
 * outcome stays unknown, the app asks the back end for the outcome at its next start.
 */
export const paying =
  (paid: StartedPayment = {}): PayingRequest =>
  (request, context) =>
    follow(request, context, paid);

/**
 * Wraps a request that moves money: it fails as `Unpaid` if it was refused or never sent, and its payment is pending
 * until the outcome is known.
 */
function follow<T>(request: Observable<T>, context: HttpContext, paid: StartedPayment): Observable<T> {
  const end = defer(() => (context.get(IS_WAITING_FOR_TOKEN) ? throwError(() => new Unpaid()) : EMPTY));
  return defer(() => {
    assertOnline();
    const endWatch = watchPayment({ subject: followedSubjects.at(-1), ...paid }, paid.leadsOn ? 'opened' : 'sent');
    let isKnown = false;
    // Send nothing before the record of the payment is on the disk, because the phone may end the app at any moment.
    const onDisk = paymentsOnDisk();
    return concat(onDisk ? from(onDisk).pipe(ignoreElements()) : EMPTY, request, end).pipe(
      map((answer) => {
        const refusal = refusalIn(answer);
        if (refusal) throw new Unpaid({ status: 200, error: refusal });
        isKnown = true;
        return answer;
      }),
      catchError((failure) => {
        const thrown = hadNoEffect(failure) ? new Unpaid(failure) : failure;
        isKnown = thrown instanceof Unpaid;
        throw thrown;
      }),
      // If the outcome is unknown, call `endWatch` from a timer, because the request may only have failed because the
      // browser is closing the app. Timers no longer run then, so the payment stays pending until the next start.
      finalize(() => endWatches([isKnown ? endWatch : (end) => setTimeout(() => endWatch(end))])),
    );
  });
}

/** Payments that the app is making now and whose outcome it will show, each described by what it pays for. */
const followedSubjects: PaidSubject[] = [];
const waiting: EndWatch[] = [];

/**
 * Runs work that sends a payment, asks for its outcome and shows it to the customer. The payment stays pending until
 * the work has ended. The work calls `report` with the outcome that the customer has read.
 */
export async function followPayment<T>(
  work: (report: (end: WatchEnd) => void) => Promise<T>,
  subject: PaidSubject = {},
): Promise<T> {
  let reported: WatchEnd = 'undone';
  followedSubjects.push(subject);
  try {
    return await work((end) => (reported = end));
  } finally {
    followedSubjects.splice(followedSubjects.indexOf(subject), 1);
    endWatches([], reported);
  }
}

function endWatches(ended: EndWatch[], end: WatchEnd = 'undone'): void {
  waiting.push(...ended);
  if (!followedSubjects.length) for (const endWatch of waiting.splice(0)) endWatch(end);
}
