/*
 * Checks which sections and categories `shownSections` keeps, using small answers built by the
 * helpers.
 */
import { expect, test } from 'vitest';
import type { OfferCategory } from '@core/records/offers';
import { shownSections } from './shown-sections';

const products = (...names: string[]) => names.map((name) => ({ name }));
/**
 * Wraps the categories in a single section and reduces the result to label, number of offers and
 * subcategory labels. This leaves out the `isOpen` signals, which are new in each result.
 */
const shown = (categories: OfferCategory[] | string, label = 'A', show = true) =>
  shownSections({ data: { sections: [{ class: 'a', label, show, categories }] } }).map((section) =>
    section.categories.map((category) => [
      category.label,
      category.products.length,
      category.subcategories.map(({ label }) => label),
    ]),
  );

// "destinations" has no offers of its own but stays because of "Europa". "nowhere" loses its only
// subcategory and is then left out itself.
test('shows only categories that contain offers', () => {
  expect(
    shown([
      { label: 'offers', products: products('x', 'y') },
      { label: 'none', products: 'No hay' },
      { label: 'empty', products: [] },
      {
        label: 'destinations',
        subcategories: [
          { label: 'Europa', products: products('z') },
          { label: 'Asia', products: 'No hay' },
        ],
      },
      { label: 'nowhere', subcategories: [{ label: 'Asia', products: 'No hay' }] },
    ]),
  ).toEqual([
    [
      ['offers', 2, []],
      ['destinations', 0, ['Europa']],
    ],
  ]);
});

// A text in place of the categories gives a section with an empty list, while a hidden section
// gives no entry.
test('keeps top-up sections, which have no categories, and leaves out hidden ones', () => {
  expect(shown('Sin categorías')).toEqual([[]]);
  expect(shown([], 'A', false)).toEqual([]);
});

// The shared label must not merge the sections, so each is recognised by its offer.
test('sections of the same name keep their own offers', () => {
  const section = (name: string, offer: string) => ({
    class: name,
    label: 'Promociones',
    show: true,
    categories: [{ products: products(offer) }],
  });
  const sections = shownSections({ data: { sections: [section('gift', 'x'), section('internet', 'y')] } });
  expect(sections.map(({ categories }) => categories[0].products[0].name)).toEqual(['x', 'y']);
});
