import type { OneClickPaymentOffer } from '../records/orders';

/** In the order in which they count: of several stored methods the first is shown, and pays. */
const methods = ['Async_Bancolombia', 'Async_Nequi', 'creditCard'] as const;
export type OneClickMethod = (typeof methods)[number];
/** It is offered first, once the customer has paid with it. */
export const isOneClickMethod = (method: string | undefined): method is OneClickMethod =>
  methods.some((known) => known === method);
/** As links may write them. */
export const oneClickNames: readonly string[] = methods.map((method) => method.toLowerCase());

/** The stored method with which an order can be paid at one tap; nothing when none is offered. */
export function oneClickMethodOf(offer: OneClickPaymentOffer | null | undefined): OneClickMethod | undefined {
  const isPayable = offer?.show && offer.params?.purchaseorderId;
  return isPayable ? methods.find((method) => offer.paymentMethod?.[method]) : undefined;
}
