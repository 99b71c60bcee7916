/*
 * Checks that `offerOf` finds an offer by section and id, in a catalogue that has texts or null
 * where lists are expected.
 */
import { expect, test } from 'vitest';
import type { AvailableOffers } from '../records/offers';
import { offerOf } from './linked-offer';

const offer = (value: string, formattedValue = value) => ({ offerId: { value, formattedValue } });
/**
 * Offer 2 sits in a subcategory, behind a text and a null that the search must pass over.
 */
const offers: AvailableOffers = {
  data: {
    sections: [
      { class: 'internet', label: 'Internet y más', categories: 'Sin categorías' },
      {
        class: 'roaming',
        label: 'Roaming',
        categories: [
          { products: 'No hay promociones' },
          { products: [offer('1')] },
          { subcategories: [{ products: null }, { products: [offer('2', 'N-2')] }] },
        ],
      },
      { class: 'minutos', label: 'Minutos y SMS', categories: [{ products: [offer('3')] }] },
    ],
  },
};

// Offer 1 exists, but under roaming, so a link that names the internet section must not find it.
// Offer 2 answers to both of its ids.
test.each([
  ['roaming', '2', '2'],
  ['Roaming', 'N-2', '2'],
  ['minutes-sms', '3', '3'],
  ['Internet y más', '1', undefined],
  ['roaming', '9', undefined],
  [undefined, undefined, undefined],
])('a link to the section %s and the offer %s finds the offer %s', (category, id, found) => {
  expect(offerOf(offers, category, id)?.offerId?.value).toBe(found);
  expect(offerOf({ error: 'Sin servicio' }, category, id)).toBeUndefined();
});
