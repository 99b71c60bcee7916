/*
 * Merges the shared texts with those of a country into the table that the app loads. countryTexts
 * reads both files and passes them to mergeTexts, which works through the sections recursively.
 * Run as a program, this module writes one table per country; when imported, it writes nothing.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { type CountryCode, countryRules } from '../src/app/core/names/countries';

export type Country = Lowercase<CountryCode>;
export const countries = Object.keys(countryRules).map((code) => code.toLowerCase() as Country);

/** All texts of a country as the app loads them, grouped in sections. */
export interface TextTable {
  [name: string]: string | TextTable;
}

/**
 * Texts as the files in `texts/` contain them. In `common.json`, null marks a text that only some countries have. In
 * the file of a country, null removes a text or a whole section.
 */
export interface TextSource {
  [name: string]: string | null | TextSource;
}

/**
 * The common table decides which names exist and in what order; a country's own text wins over the
 * shared one. With { TITLE: 'Pago', NOTE: null } in common and { TITLE: 'Pagar' } in the country,
 * the result is { TITLE: 'Pagar' }.
 */
export function mergeTexts(common: TextSource, own: TextSource, section = ''): TextTable {
  // The loop below visits only common names, so without this check a misspelled key would vanish
  // silently.
  const unknown = Object.keys(own).find((name) => !Object.hasOwn(common, name));
  if (unknown !== undefined) throw new Error(`"${section}${unknown}" is not in common.json`);

  const table: TextTable = {};
  for (const [name, shared] of Object.entries(common)) {
    const path = section + name;
    const mine = own[name];
    // Null leaves the name out of the table, while undefined means that the country's file doesn't
    // mention it.
    if (mine === null) {
      if (shared === null) throw new Error(`"${path}" is taken away, but common.json has no text for it`);
    } else if (isSection(shared)) {
      if (typeof mine === 'string') throw new Error(`"${path}" is a section, not a text`);
      // Merge even if the country has nothing of its own here, because the shared section may
      // contain nulls that must not reach the table.
      table[name] = mergeTexts(shared, mine ?? {}, `${path}.`);
    } else {
      if (isSection(mine)) throw new Error(`"${path}" is a text, not a section`);
      const text = mine ?? shared;
      // Null is left only if neither file has a text. An empty text is kept.
      if (text !== null) table[name] = text;
    }
  }
  return table;
}

export function countryTexts(country: Country): TextTable {
  try {
    return mergeTexts(readSource('common'), readSource(country));
  } catch (error) {
    // The paths in the messages of mergeTexts don't tell which country is concerned, so add its
    // file name.
    throw new Error(`texts/${country}.json: ${(error as Error).message}`, { cause: error });
  }
}

function isSection(entry: string | null | undefined | TextSource): entry is TextSource {
  // The type of null is also "object", so it has to be excluded separately.
  return typeof entry === 'object' && entry !== null;
}

function readSource(name: string): TextSource {
  return JSON.parse(readFileSync(new URL(`../texts/${name}.json`, import.meta.url), 'utf8')) as TextSource;
}

// True only when this module is the program being run, so tests can import it without writing
// files.
if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const folder = new URL('../public/assets/i18n/', import.meta.url);
  mkdirSync(folder, { recursive: true });
  for (const country of countries) {
    writeFileSync(new URL(`${country}.json`, folder), JSON.stringify(countryTexts(country)));
  }
}
