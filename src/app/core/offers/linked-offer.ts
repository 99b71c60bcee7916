import { getCurrentData, listOf } from '../format/values';
import type { AvailableOffers, OfferProduct } from '../records/offers';
import { sectionCalled } from './offer-section';

/** Returns the id that identifies an offer in the catalogue and in links that customers share. */
export const productIdOf = (product: OfferProduct) => getCurrentData(product, 'packageId', 'offerId');

/**
 * Finds the offer that a deep link names. Links from the back end contain other ids and names than links that customers
 * share, so both are accepted.
 */
export function offerOf(
  offers: AvailableOffers | { error: string } | undefined,
  category: string | undefined,
  productId: string | undefined,
): OfferProduct | undefined {
  const sections = offers && 'data' in offers ? listOf(offers.data?.sections) : [];
  return listOf(sectionCalled(sections, category)?.categories)
    .flatMap(({ products, subcategories }) => [
      ...listOf(products),
      ...listOf(subcategories).flatMap((subcategory) => listOf(subcategory.products)),
    ])
    .find((product) => idsOf(product).includes(productId ?? ''));
}

const idsOf = (product: OfferProduct): string[] => [product.offerId?.value, productIdOf(product)].map(String);
