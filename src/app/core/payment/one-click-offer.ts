import type { OneClickPaymentOffer } from '../records/orders';

/** Methods that can pay at one tap, by priority: if several are stored, the first one is shown and pays. */
const methods = ['Async_Bancolombia', 'Async_Nequi', 'creditCard'] as const;
export type OneClickMethod = (typeof methods)[number];
/** Whether the method can pay at one tap. After a payment with such a method, it is offered first. */
export const isOneClickMethod = (method: string | undefined): method is OneClickMethod =>
  methods.some((known) => known === method);
/** Names of the methods in lower case, as deep links may write them. */
export const oneClickNames: readonly string[] = methods.map((method) => method.toLowerCase());

/** Returns the stored method that can pay an order at one tap, or undefined if none is offered. */
export function oneClickMethodOf(offer: OneClickPaymentOffer | null | undefined): OneClickMethod | undefined {
  const isPayable = offer?.show && offer.params?.purchaseorderId;
  return isPayable ? methods.find((method) => offer.paymentMethod?.[method]) : undefined;
}
