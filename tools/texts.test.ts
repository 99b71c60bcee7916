/*
 * Checks the merged tables of the real files in `texts/`, then the errors of mergeTexts with small
 * made-up tables. The first group flattens each country's table once into a map from full key to
 * text, which its tests share.
 */
import { readFileSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import { countries, countryTexts, mergeTexts, type Country, type TextTable } from './texts';

/**
 * Turns nested sections into pairs with full keys: { PAY: { TITLE: 'Pago' } } gives ['PAY.TITLE',
 * 'Pago'].
 */
function flatten(table: TextTable, section = ''): [path: string, text: string][] {
  return Object.entries(table).flatMap(([name, entry]): [string, string][] =>
    typeof entry === 'string' ? [[section + name, entry]] : flatten(entry, `${section}${name}.`),
  );
}

const texts = Object.fromEntries(countries.map((country) => [country, new Map(flatten(countryTexts(country)))]));

describe('the tables of the nine countries', () => {
  test('have a text for each key that back ends send, except in the countries listed beside the key', () => {
    const keys = readFileSync(new URL('../texts/back-end-keys.txt', import.meta.url), 'utf8')
      .trim()
      .split('\n');
    // Rebuild each line of the file from the tables: the key, then the sorted codes of the
    // countries without it, separated by spaces. The comparison therefore fails when a text goes
    // missing, and also when a listed country gains one.
    const found = keys.map((line) => {
      const [key] = line.split(' ');
      return [key, ...countries.filter((country) => !texts[country].has(key)).sort()].join(' ');
    });
    expect(found).toEqual(keys);
  });

  // Undefined means that the merged table has no such key, either because the country removes it
  // or because no file gives it a text.
  test.each<[Country, string, string | undefined]>([
    ['hn', 'HYBRID.SALDO_ACTUAL', 'Saldo actual'],
    ['gt', 'HYBRID.SALDO_ACTUAL', undefined],
    ['gt', 'HYBRID.TITLE', 'Saldo Principal'],
    ['co', 'PACKAGE.AVAILABLE', 'disponibles de'],
    ['bo', 'PACKAGE.AVAILABLE', undefined],
    ['co', 'BILLDATA.TITLE', undefined],
    ['cr', 'VERIFYDETAILS.SECRETCODE', undefined],
    ['ni', 'THIRDPARTY.SUBTITLE_FAVORITE', undefined],
    ['pa', 'NEQUI_PAYMENT.CARD_TITLE', 'Ingresa tu número Yappy'],
    ['py', 'BILLPAY.CHOOSE_PAYMENTMETHOD', 'Elegí tu forma de pago'],
    ['sv', 'ADD_DOCUMENT_PAGE.TITLE', 'Ingresa tu documento'],
    ['sv', 'BILLINGHISTORY.ERROR.MINPAYMENT', 'El valor debe ser mayor a '],
  ])('%s: %s is %j', (country, path, text) => expect(texts[country].get(path)).toBe(text));

  test('contain HTML elements only in texts that screens bind as markup', () => {
    // Only "<" or "</" directly before a small letter counts as an element, so a text such as "<
    // 5" passes.
    const marked = countries.flatMap((country) =>
      [...texts[country]].filter(([, text]) => /<\/?[a-z]/.test(text)).map(([path]) => path),
    );
    // Several countries can mark up the same key, so the set reduces them to one entry. A new key
    // belongs here only if its screen binds the text as markup.
    expect([...new Set(marked)].sort()).toEqual([
      'DASHBOARD.UPDATE_ACCOUNTS_TEXT',
      'HYBRID.TRANSFIERE_BTN',
      'LOGIN_METHODS.EMAIL_TEXT',
      'LOGIN_METHODS.LOGIN_WITH_TELEPHONE',
      'TERMS_CONDITIONS_POPUP.MESSAGE',
      'USERS.DOCUMENT_TEXT_ONE',
      'USERS.DOCUMENT_TEXT_TWO',
    ]);
  });
});

// Each case is merged with the same common table, in which TITLE has a shared text and ONLY_SOME
// has none.
test.each([
  ['an unknown text', { PAY: { TITEL: 'Pago' } }, '"PAY.TITEL" is not in common.json'],
  ['an unknown section', { PAID: null }, '"PAID" is not in common.json'],
  ['the removal of a text that is not shared', { PAY: { ONLY_SOME: null } }, '"PAY.ONLY_SOME" is taken away'],
  ['a text in place of a section', { PAY: 'Pago' }, '"PAY" is a section'],
  ['a section in place of a text', { PAY: { TITLE: {} } }, '"PAY.TITLE" is a text'],
])('rejects a country file with %s', (_, own, message) => {
  expect(() => mergeTexts({ PAY: { TITLE: 'Pago', ONLY_SOME: null } }, own)).toThrow(message);
});
