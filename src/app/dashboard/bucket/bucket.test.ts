/*
 * Checks how balances from the back end become the texts and the bar of a widget, for minutes and
 * messages in `usageBucket` and for data packages in `dataBucket`. Both groups start from the same
 * amounts, and each case changes only the part it is about.
 */
import { describe, expect, test } from 'vitest';
import type { CountryCode } from '@core/names/countries';
import type { DataBucket, UsageBalance } from '@core/records/consumption';
import { dataBucket, usageBucket } from './bucket';

/**
 * 75 of 300 remain, so the expected share is 25 percent.
 */
const left = { value: 75, formattedValue: '75 minutos', label: 'disponibles', show: true };
const total = { value: 300, formattedValue: '300 minutos', label: 'de', show: true };
/**
 * Kept apart from the amounts, because without this flag there is no bar, whatever they are.
 */
const bar = { showBar: { value: true } };

describe('a balance of minutes or messages', () => {
  const limited: UsageBalance = { remainingValue: left, reservedAmount: total, ...bar };
  // It has no total, so its share of 100 can only come from the flag `unlimited`.
  const unlimited: UsageBalance = {
    ...bar,
    remainingValue: { formattedValue: 'Ilimitado', show: true },
    unlimited: { value: true },
  };

  // Only the fields named in a case are compared. A total of 0 gives no share, because nothing can
  // be divided by it. Hiding the remaining amount also drops its label, so "disponibles de 300
  // minutos" shrinks to "de 300 minutos". Amounts sent as texts still count as numbers: "0.9" of
  // "1.0" gives 90.
  test.each<[string, UsageBalance, CountryCode, object]>([
    [
      'has a bar with the share that remains',
      limited,
      'SV',
      { remaining: '75 minutos', total: 'disponibles de 300 minutos', share: 25, hasInfinitySign: false },
    ],
    [
      'has a full bar and an infinity sign if it is unlimited',
      unlimited,
      'SV',
      { remaining: 'Ilimitado', total: '', share: 100, hasInfinitySign: true },
    ],
    [
      'has no infinity sign in Guatemala',
      unlimited,
      'GT',
      { remaining: 'Ilimitado', share: 100, hasInfinitySign: false },
    ],
    ['has no bar if the back end hides it', { ...limited, showBar: undefined }, 'SV', { share: undefined }],
    ['has no bar if the total is zero', { ...limited, reservedAmount: { value: 0 } }, 'SV', { share: undefined }],
    [
      'omits the remaining amount if the back end hides it',
      { ...limited, remainingValue: { ...left, show: false } },
      'SV',
      { remaining: '', total: 'de 300 minutos' },
    ],
    [
      'has a bar even if its amounts are sent as decimal texts',
      { ...limited, remainingValue: { value: '0.9' }, reservedAmount: { value: '1.0' } },
      'SV',
      { share: 90 },
    ],
  ])('%s', (_, balance, country, expected) => expect(usageBucket(balance, country)).toMatchObject(expected));
});

describe('a data package', () => {
  // `isActive` has to be set here, because a package without it counts as waiting.
  const limited: DataBucket = { remainingValue: left, reservedAmount: total, isActive: { value: true }, ...bar };

  // A data package is unlimited if the formatted total is exactly "Ilimitado". That text is read
  // even with `show: false`, and then replaces the remaining amount of "75 minutos".
  test.each<[string, DataBucket, object]>([
    [
      'has a bar with the share that remains',
      limited,
      { remaining: '75 minutos', total: 'disponibles de 300 minutos', share: 25, isWaiting: false },
    ],
    [
      'is unlimited if its total says so, even if the total is hidden',
      { ...limited, reservedAmount: { formattedValue: 'Ilimitado', show: false } },
      { remaining: 'Ilimitado', total: '', share: 100 },
    ],
    ['is waiting if it is not active yet', { ...limited, isActive: undefined }, { isWaiting: true }],
  ])('%s', (_, bucket, expected) => expect(dataBucket(bucket)).toMatchObject(expected));

  // The path's final slash is removed before the file name is joined to it, so "/icons/" and
  // "a.png" give one slash between them. Without a path the list is empty, because a bare file
  // name leads to no icon.
  test('has the icons of its applications if the answer contains their path', () => {
    const bucket = { tags: { imageName: ['a.png', 'b.png'] } };
    expect(dataBucket(bucket, '/icons/').icons).toEqual(['/icons/a.png', '/icons/b.png']);
    expect(dataBucket(bucket).icons).toEqual([]);
  });
});
