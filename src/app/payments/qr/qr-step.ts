import { UnusableAnswer } from '@core/api/verdict';
import { type QrPayment, qrHandOver } from '@core/payment-flow/hand-overs';

/** Opens the page with the QR code of the order. Throws if the order has no code. */
export function qrStep(qrPayment: QrPayment) {
  if (!qrPayment.order.data['url']?.value) throw new UnusableAnswer('No code to scan');
  return { handOver: qrHandOver.of(qrPayment) } as const;
}
