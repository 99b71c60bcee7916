/*
 * Checks how a home product gets its icon, and how the country decides which facts about installed
 * devices are shown and in which groups.
 */
import { describe, expect, test } from 'vitest';
import type { CountryCode } from '@core/names/countries';
import { offeringGroups, productIcon } from './home-product';

// A class takes precedence over the name: "televisión" beats the name "Internet". An unknown class
// such as "otra" gives no icon at all, although the name would match.
test.each([
  ['combo', 'Paquete', 'bundle.png'],
  ['televisión', 'Internet', 'tv.png'],
  ['otra', 'Internet', undefined],
  [undefined, 'TV Digital', 'tv.png'],
  [undefined, 'Telefonía fija', 'telephonia.svg'],
  [undefined, 'Combo total', undefined],
])('a product of class %s called %s has the icon %s', (type, formattedValue, file) => {
  const icon = productIcon({ productName: { class: type, formattedValue } });
  expect(icon).toBe(file && `assets/imgs/${file}`);
});

describe('the installed devices of a home product', () => {
  const device = (place: number) => ({
    modelName: { formattedValue: `model ${place}`, show: true },
    extendedUniqueIdentifier: { formattedValue: `id ${place}`, show: true },
  });
  const each = [1, 2, 3].map((place) => [`model ${place}`, `id ${place}`]);

  test.each<[CountryCode, string[][]]>([
    ['PA', each],
    ['CR', [...each, ['model 2', 'id 3']]],
    ['NI', [['model 1', 'id 2']]],
    ['GT', [['model 2', 'id 3']]],
    ['BO', []],
  ])('are grouped by the rules of %s', (country, expected) => {
    // The offering has no facts of its own, so its first group is empty and dropped. Only the
    // groups about devices remain.
    const groups = offeringGroups({ devicesList: [1, 2, 3].map(device) }, country);
    expect(groups.map((group) => group.map((row) => row.formattedValue))).toEqual(expected);
  });

  test('are omitted if the back end’s list of devices does not contain them', () => {
    // With two devices, the model comes from the second and the identifier would come from the
    // third, so only the model is left.
    expect(offeringGroups({ devicesList: [device(1), device(2)] }, 'SV')).toEqual([[device(2).modelName]]);
    expect(offeringGroups({}, 'SV')).toEqual([]);
  });
});
