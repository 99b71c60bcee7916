/*
 * Checks how the country service converts phone numbers and picks currencies for several
 * countries. Each case builds the service through `setUp` with a country code as the only setting,
 * then calls it directly. Cases that depend on the selected account first write it to the shared
 * `DataService`, from which the service reads it at the time of the call.
 */
import { TestBed } from '@angular/core/testing';
import { describe, expect, test } from 'vitest';
import type { CountryCode } from '../names/countries';
import { DataService } from '../state/data.service';
import { SETTINGS } from '../settings';
import { CountryService } from './country.service';

function setUp(countryCode: CountryCode) {
  // The country must be in the settings before the service is injected, because the service reads
  // it once, while it is constructed.
  TestBed.configureTestingModule({ providers: [{ provide: SETTINGS, useValue: { countryCode } }] });
  return { country: TestBed.inject(CountryService), data: TestBed.inject(DataService) };
}

describe('dialling prefixes', () => {
  // Length decides, not the first digits. `50212345` starts with Guatemala's 502, but the
  // remaining `12345` is too short for a national number, so it stays whole and gains the prefix.
  // `57001` is too short either way and remains unchanged.
  test.each<[CountryCode, string, string, string]>([
    ['CO', '573157001234', '3157001234', '573157001234'],
    ['CO', '3157001234', '3157001234', '573157001234'],
    ['GT', '50212345', '50212345', '50250212345'],
    ['GT', '+50250212345', '50212345', '50250212345'],
    ['PA', '5072345678', '2345678', '5072345678'],
    ['GT', '5f3c502a-57', '5f3c502a-57', '5f3c502a-57'],
    ['CO', '57001', '57001', '57001'],
  ])('%s: %s is %s without its prefix and %s with it', (code, number, national, international) => {
    const { country } = setUp(code);
    expect(country.getClippedAccountNum(number)).toBe(national);
    expect(country.getDestinationAccountNumber(number)).toBe(international);
  });

  test('does not change the id of a home account that looks like a phone number', () => {
    const { country, data } = setUp('GT');
    // Without the check for home ids, 502 would be cut off here, because the remaining `12345678`
    // has the length of a national number.
    data.selectedAccount.set({ businessUnit: 'home', billingAccountId: '50212345678' });
    expect(country.getClippedAccountNum('50212345678')).toBe('50212345678');
    expect(country.getDestinationAccountNumber()).toBe('50212345678');
  });

  test('recognises the selected line with and without its prefix', () => {
    const { country, data } = setUp('BO');
    data.selectedAccount.set({ businessUnit: 'mobile', msisdn: '59170012345' });
    // Both sides are compared in prefixed form: `70012345` becomes `59170012345`, which equals the
    // selected line.
    expect(country.getDestinationObjDetails('70012345')).toBe('Self');
    expect(country.getDestinationObjDetails('70012346')).toBe('Other');
  });

  test.each<[CountryCode, string, string]>([
    ['CO', '+57 (315) 700-1234', '3157001234'],
    ['GT', '+502 5021-2345', '50212345'],
    ['PA', '+507 234-5678', '2345678'],
  ])('%s: the number %s of a contact becomes %s', (code, written, expected) => {
    const { country } = setUp(code);
    expect(country.getNumberList(written)).toBe(expected);
  });

  test('removes the leading zero of Paraguayan numbers only', () => {
    expect(setUp('PY').country.getCurrentPhoneNumber('0981123456')).toBe('981123456');
    // A test module can't be configured again once something was injected from it, so the second
    // country needs a reset.
    TestBed.resetTestingModule();
    expect(setUp('CO').country.getCurrentPhoneNumber('0981123456')).toBe('0981123456');
  });
});

test('the currency of Colombian payments is the dollar, or the peso if the calling code asks for it', () => {
  const { country } = setUp('CO');
  expect([country.getCurrencyCode(), country.getCurrencyCode(false)]).toEqual(['USD', 'COP']);
});

test('an amount has the currency of the listed price that equals it, or else the country’s currency', () => {
  const { country } = setUp('BO');
  const prices = [
    { amount: 10, currencyId: 'BOB' },
    { amount: 25.5, currencyId: 'USD' },
  ];
  // The comparison is numeric: the text yields 25.5, which matches the second price. Without a
  // list nothing matches, and Bolivia's own currency is returned.
  expect(country.getCurrencyForAmount(prices, 'Bs. 25.50')).toBe('USD');
  expect(country.getCurrencyForAmount(undefined, 'Bs. 25.50')).toBe('BOB');
});
