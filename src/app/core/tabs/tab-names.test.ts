import { expect, test } from 'vitest';
import type { PlanKind } from '../names/accounts';
import type { CountryCode } from '../names/countries';
import { tabNumberName } from './tab-names';

test.each<[CountryCode, PlanKind, string, string]>([
  ['GT', 'postpaid', 'consumos', 'tab2'],
  ['GT', 'prepaid', 'consumos', 'tab1'],
  ['BO', 'prepaid', 'consumos', 'tab3'],
  ['BO', 'prepaid', 'facturacion', 'facturacion'],
  ['BO', 'postpaid', 'compras', 'tab4'],
  ['BO', 'home', 'soporte-tecnico', 'tab4'],
])('in %s, on a %s account, the tab name "%s" is converted to "%s"', (country, kind, word, name) => {
  expect(tabNumberName(word, kind, country)).toBe(name);
});
