/*
 * Compares the country list written into start-page.js with the rules in countryRules, which the
 * app's code uses.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { countryRules } from '../src/app/core/names/countries';

test('start-page.js names the countries with two back ends, so that the first requests go to the right one', () => {
  const script = readFileSync(new URL('../public/start-page.js', import.meta.url), 'utf8');
  const named = /\[([^\]]*)\]\.includes\(countryCode\)/.exec(script)?.[1].match(/[A-Z]{2}/g);
  const twoBackEnds = Object.entries(countryRules).flatMap(([country, { unified }]) => (unified ? [] : [country]));
  // The order counts too: the script must name the countries as countryRules orders them.
  expect(named).toEqual(twoBackEnds);
});
