import { type HttpContext, HttpContextToken } from '@angular/common/http';
import type { Observable } from 'rxjs';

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

/** Wraps a request that moves money, so that its payment is followed until the outcome is known. */
export type PayingRequest = <T>(request: Observable<T>, context: HttpContext) => Observable<T>;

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
