import type { OneClickPaymentOffer } from '../records/orders';

/**
 * Payment methods that can pay at one tap, by priority: if a customer has stored several, the first one is shown and
 * pays.
 */
const methods = ['Async_Bancolombia', 'Async_Nequi', 'creditCard'] as const;
export type OneClickMethod = (typeof methods)[number];
/**
 * Whether a payment method can pay at one tap. After a successful payment with such a method, the app offers it first
 * the next time.
 */
export const isOneClickMethod = (method: string | undefined): method is OneClickMethod =>
  methods.some((known) => known === method);
/** Names of the payment methods that can pay at one tap, in lower case, because deep links may write them so. */
export const oneClickNames: readonly string[] = methods.map((method) => method.toLowerCase());

/**
 * Returns the stored payment method that can pay an order at one tap. Returns undefined if the back end offers none.
 */
export function oneClickMethodOf(offer: OneClickPaymentOffer | null | undefined): OneClickMethod | undefined {
  const isPayable = offer?.show && offer.params?.purchaseorderId;
  return isPayable ? methods.find((method) => offer.paymentMethod?.[method]) : undefined;
}
