import { listOf } from '../format/values';
import type { OfferProduct, Price } from '../records/offers';

/** Back ends send a list with one price, that price alone, or just its amount. */
export function priceOf(field: OfferProduct['price']): Price {
  const value = Array.isArray(field?.value) ? listOf(field.value)[0] : field?.value;
  if (typeof value === 'object' && value !== null) return value as Price;
  return { amount: Number(value) ? value : undefined };
}
