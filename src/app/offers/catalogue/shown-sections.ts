import { type WritableSignal, signal } from '@angular/core';
import type { AvailableOffers, OfferProduct, OfferSection } from '@core/records/offers';

/** Offers under a heading by which phones fold them away. */
export interface OfferGroup {
  readonly label: string;
  readonly show: boolean;
  readonly products: OfferProduct[];
  readonly isOpen: WritableSignal<boolean>;
}

export interface ShownCategory extends OfferGroup {
  readonly subcategories: readonly OfferGroup[];
}

export interface ShownSection extends Pick<OfferSection, 'class' | 'banner'> {
  readonly label: string;
  readonly categories: readonly ShownCategory[];
}

/** The tabs of the catalogue, each with the categories in which there is something to buy. */
export function shownSections(offers: AvailableOffers): ShownSection[] {
  const sections = offers.data?.sections ?? [];
  return sections
    .filter(({ show }) => show)
    .map(({ categories, label = '', ...section }) => ({
      class: section.class,
      banner: section.banner,
      label,
      categories: listOf(categories)
        .map((category) => ({
          ...groupOf(category),
          // One without offers has a text in place of its list.
          subcategories: listOf(category.subcategories)
            .filter(({ products }) => typeof products !== 'string')
            .map(groupOf),
        }))
        .filter(({ products, subcategories }) => products.length || subcategories.length),
    }));
}

function groupOf(group: { label?: string; show?: boolean; expand?: boolean; products?: OfferProduct[] | string }) {
  const { label = '', show = false, expand = true, products } = group;
  return { label, show, products: listOf(products), isOpen: signal(expand) };
}

function listOf<T>(list: readonly T[] | string | undefined): T[] {
  return Array.isArray(list) ? list : [];
}
