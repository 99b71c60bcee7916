import { type HttpContext, HttpContextToken } from '@angular/common/http';
import { EMPTY, type Observable, catchError, concat, defer, finalize, map, throwError } from 'rxjs';
import { type PressedPayment, type Told, untilTold } from '../payment/untold-payments';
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
  paid: PressedPayment = {},
): Observable<T> {
  const end = defer(() => (context.get(IS_HELD) ? throwError(() => new Unpaid()) : EMPTY));
  return defer(() => {
    assertOnline();
    const told = untilTold(paid);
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
      finalize(() => tellWith([isKnown ? told : (outcome) => setTimeout(() => told(outcome))])),
    );
  });
}

const untold: Told[] = [];
let followed = 0;

/** Work that also asks how its payment ended, and tells it: until then the payment is untold. `tell`: what was told. */
export async function followPayment<T>(work: (tell: Told) => Promise<T>): Promise<T> {
  let told: Parameters<Told>[0];
  followed++;
  try {
    return await work((outcome) => (told = outcome));
  } finally {
    followed--;
    tellWith([], told);
  }
}

function tellWith(ends: Told[], outcome?: Parameters<Told>[0]): void {
  untold.push(...ends);
  if (!followed) for (const end of untold.splice(0)) end(outcome);
}
