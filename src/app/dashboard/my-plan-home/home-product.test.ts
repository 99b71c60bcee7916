import { describe, expect, test } from 'vitest';
import type { CountryCode } from '@core/names/countries';
import { offeringRows, productIcon } from './home-product';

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

describe('the devices of an offering', () => {
  const device = (place: number) => ({
    modelName: { formattedValue: `model ${place}`, show: true },
    extendedUniqueIdentifier: { formattedValue: `id ${place}`, show: true },
  });
  const all = ['model 1', 'id 1', 'model 2', 'id 2', 'model 3', 'id 3'];

  test.each<[CountryCode, string[]]>([
    ['PA', all],
    ['CR', [...all, 'model 2', 'id 3']],
    ['NI', ['model 1', 'id 2']],
    ['GT', ['model 2', 'id 3']],
    ['BO', []],
  ])('in %s', (country, expected) => {
    const rows = offeringRows({ devicesList: [1, 2, 3].map(device) }, country);
    expect(rows.map((row) => row.formattedValue)).toEqual(expected);
  });

  test('are missing where there are fewer', () => {
    expect(offeringRows({ devicesList: [device(1), device(2)] }, 'SV')).toHaveLength(1);
    expect(offeringRows({}, 'SV')).toEqual([]);
  });
});
