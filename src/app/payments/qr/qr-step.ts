import { Unusable } from '@core/api/verdict';
import { type QrPayment, qrHandOver } from '@core/payment-flow/hand-overs';

/** The page with the code of the order. Without a code there is nothing to pay with. */
export function qrStep(given: QrPayment) {
  if (!given.order.data['url']?.value) throw new Unusable('No code to scan');
  return { parcel: qrHandOver.of(given) } as const;
}
