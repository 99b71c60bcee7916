/*
 * Checks the two functions that translate back-end answers: one turns a list of packages into the
 * texts on the page, the other turns a purchase answer into an outcome. Both are called directly,
 * without Angular.
 */
import { expect, test } from 'vitest';
import type { CountryCode } from '@core/names/countries';
import type { InternetPackageGroups, InternetPackageList, InternetPackagePurchase } from '@core/records/offers';
import { groupsOf, purchaseOutcomeOf } from './additional-packages';

/**
 * The two periods differ to show which field was read: grouped packages show `validity` (1 día),
 * ungrouped ones `vigency` (2 días).
 */
const item = { packageId: 'A', name: 'Extra', description: 'Extra 1 GB', validity: '1 día', vigency: '2 días' };

// Ungrouped costs keep the back end's text, so `4.000` becomes `$ 4.000`, while a grouped fee of 5
// is formatted as `Q 5.00`. A package without a price or id is dropped, and so is a group that
// this leaves empty.
test.each<[CountryCode, InternetPackageGroups & InternetPackageList, string[]]>([
  ['CO', { USD: [{ ...item, cost: '4.000' }, null] }, [' Extra 2 días $ 4.000']],
  ['GT', { products: [{ nombre: 'Día', paquetes: [{ ...item, recurrentFee: 5 }] }] }, ['Día Extra 1 GB 1 día Q 5.00']],
  [
    'GT',
    { products: { a: null, b: { nombre: 'Nada', paquetes: [] }, c: { paquetes: [{ ...item, recurrentFee: 5 }] } } },
    [' Extra 1 GB 1 día Q 5.00'],
  ],
  ['GT', { products: [{ nombre: 'Sin precio', paquetes: [item] }] }, []],
  ['CO', { USD: [{ ...item, cost: 1, packageId: '' }] }, []],
  ['CO', { USD: [{ packageId: 'A', cost: 1, name: null }] }, [' Paquete adicional  $ 1']],
  ['NI', { USD: '' }, []],
  ['PA', {}, []],
])('in %s, reads the answer %o as the packages %o', (country, answer, expected) => {
  const shown = groupsOf(answer, country).flatMap(({ name, packages }) =>
    packages.map(({ text, validity, price }) => `${name} ${text} ${validity} ${price}`),
  );
  expect(shown).toEqual(expected);
});

// A status of 200 or none leaves the purchase undecided, hence `warning`. `toEqual` ignores keys
// that are undefined, so cases without `words` need not list them.
test.each<[InternetPackagePurchase, object]>([
  [
    { message_type: 'SUCCESS', data: { responseMessage: 'Listo' } },
    { outcome: 'success', words: 'Listo' },
  ],
  [
    { status: 1, response: 'Activo', data: { responseMessage: '' } },
    { outcome: 'success', words: 'Activo' },
  ],
  [{ status: 1, data: { responseMessage: '' } }, { outcome: 'success' }],
  [{ status: 0 }, { outcome: 'failed' }],
  [{ status: 200 }, { outcome: 'warning' }],
  [{ message_type: 'error', status: null }, { outcome: 'failed' }],
  [{ status: null, data: null }, { outcome: 'warning' }],
])('reads the answer %o as the outcome %o', (answer, end) => expect(purchaseOutcomeOf(answer)).toEqual(end));
