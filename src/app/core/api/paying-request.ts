import { type HttpContext, HttpContextToken } from '@angular/common/http';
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
import { type EndWatch, type StartedPayment, type WatchEnd, watchPayment } from '../payment/pending-payments';
import { paymentsOnDisk } from '../storage/payment-database';
import { hadNoEffect, refusalIn } from './verdict';

/**
 * Milliseconds that the app waits for the answer to a payment or an order, with its screen covered. The time starts
 * when the request is sent, because the session may have to be renewed first.
 */
export const ORDER_TIME_LIMIT = 30_000;

/**
 * True while the request has certainly had no effect: it is waiting for a token, or the back end has rejected it
 * because its token had expired.
 */
export const IS_WAITING_FOR_TOKEN = new HttpContextToken(() => false);

/**
 * Thrown if it is certain that nothing was paid, so that the customer may pay again. After any other failure of a
 * payment, the money may have moved.
 */
export class Unpaid extends Error {
  /**
   * `reason` is the failure that prevented the payment. Undefined if the customer has already been told, for example
   * that the session has ended.
   */
  constructor(readonly reason?: unknown) {
    super('Nothing was paid');
  }
}

const OFFLINE = 'No tienes conexión a internet. Inténtalo de nuevo cuando vuelva.';

/** Throws `Unpaid` if the browser is offline, so that the customer doesn't wait for a request that must fail. */
export function assertOnline(): void {
  if (!navigator.onLine) throw new Unpaid({ status: 0, error: { message: OFFLINE } });
}

/**
 * Wraps a request that moves money: it fails as `Unpaid` if it was refused or never sent, and its payment is pending
 * until the outcome is known. `paid` describes the payment.
 */
export function payingRequest<T>(
  request: Observable<T>,
  context: HttpContext,
  paid: StartedPayment = {},
): Observable<T> {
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
