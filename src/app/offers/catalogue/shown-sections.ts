import { type WritableSignal, signal } from '@angular/core';
import { listOf } from '@core/format/values';
import type { AvailableOffers, OfferProduct, OfferSection, OfferSubcategory } from '@core/records/offers';

/** Offers below a heading. On phones a tap on the heading folds them. */
export interface OfferGroup {
  readonly label: string;
  readonly show: boolean;
  readonly products: OfferProduct[];
  readonly isOpen: WritableSignal<boolean>;
}

export interface ShownCategory extends OfferGroup {
  readonly subcategories: readonly OfferGroup[];
}

export interface ShownSection extends Pick<OfferSection, 'banner'> {
  /** Name by which the app identifies the section, such as "internet". Users see `label` instead. */
  readonly class: string;
  readonly label: string;
  readonly categories: readonly ShownCategory[];
}

/** Returns the sections that the catalogue shows. Within each section, categories without offers are left out. */
export function shownSections(offers: AvailableOffers): ShownSection[] {
  return listOf(offers.data?.sections)
    .filter(({ show }) => show)
    .map(({ categories, label, ...section }) => ({
      class: section.class ?? '',
      banner: section.banner,
      label: label || section.class || '',
      categories: listOf(categories)
        .map((category) => ({
          ...groupOf(category),
          // If a subcategory has no offers, the back end sends a text in place of the list.
          subcategories: listOf(category.subcategories)
            .filter(({ products }) => typeof products !== 'string')
            .map(groupOf),
        }))
        .filter(({ products, subcategories }) => products.length || subcategories.length),
    }));
}

function groupOf({ label, show, expand, products }: OfferSubcategory) {
  return { label: label ?? '', show: show === true, products: listOf(products), isOpen: signal(expand ?? true) };
}
