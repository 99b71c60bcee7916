import { readFileSync, readdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import { type TextTable, countries, countryTexts } from './texts';

/*
 * Screens show a text key as it stands if `texts/` has no text for it. This test finds the keys in the app's code by
 * their form, `'SECTION.NAME'`. It finds a key without a section only where the code translates it directly. If the code
 * builds a key from parts, the test knows only the parts that are written in the code: the beginning of the key, and
 * names that are passed to a local function.
 */

const section = String.raw`[A-Z][A-Z\d_]+\.`;
const spelledKey = new RegExp(String.raw`(['"\`])(${section}(?:[\w.]|\$\{[^}]+\})*)\1(\s*\+)?`, 'g');
const translatedWord = /'([A-Z][A-Z\d_]+)' \| translate|\.instant\('([A-Z][A-Z\d_]+)'/g;

/**
 * Returns the text keys in the code of a file. An asterisk stands for a part of a key that is known only while the app
 * runs.
 */
function textKeysIn(code: string): string[] {
  const words = [...code.matchAll(translatedWord)].map(([, inTemplate, inCode]) => inTemplate ?? inCode ?? '');
  const keys = [...code.matchAll(spelledKey)].flatMap(({ 2: key = '', 3: plus, index }) => {
    const names = namesFor(/\$\{(\w+)\}/.exec(key)?.[1], code, index);
    return names.map((name) => key.replace(/\$\{[^}]+\}/g, name) + (plus ? '*' : ''));
  });
  return [...words, ...keys];
}

/**
 * Finds the values of a variable that completes a key. If the variable is the parameter of a local function, as in
 * `const text = (name: string) => translate.instant(`LOGIN.${name}`)`, its values are the texts passed to that function.
 */
function namesFor(variable: string | undefined, code: string, index: number): string[] {
  const functions = [...code.slice(0, index).matchAll(new RegExp(String.raw`(\w+)(?: = )?\(${variable}: string`, 'g'))];
  const calls = code.matchAll(new RegExp(String.raw`\b${functions.at(-1)?.[1]}\('(\w+)'`, 'g'));
  const names = [...calls].map(([, name = '']) => name);
  return names.length ? names : ['*'];
}

function keysOf(table: TextTable, start = ''): string[] {
  return Object.entries(table).flatMap(([name, entry]) =>
    typeof entry === 'string' ? start + name : keysOf(entry, `${start}${name}.`),
  );
}

const hasText = (keys: string[], wanted: string): boolean => {
  const form = new RegExp(`^${wanted.replaceAll('.', String.raw`\.`).replaceAll('*', String.raw`[\w.]*`)}$`);
  return keys.some((key) => form.test(key));
};

const folder = new URL('../src/', import.meta.url);
const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) =>
  /(?<!\.test)\.(ts|html)$/.test(name),
);
const used = files.flatMap((file) =>
  textKeysIn(readFileSync(new URL(file, folder), 'utf8')).map((key) => ({ file, key })),
);

test.each(countries)('each text key in the code has a text in the country %s', (country) => {
  const keys = keysOf(countryTexts(country));
  expect(used.filter(({ key }) => !hasText(keys, key)).map(({ file, key }) => `${key} in ${file}`)).toEqual([]);
});

test.each([
  [`<h1>{{ 'LOGIN.TITLE' | translate }}</h1>`, ['LOGIN.TITLE']],
  [`<kelda-page title="LOGIN.TITLE" />`, ['LOGIN.TITLE']],
  [`{{ 'CANCEL' | translate }}`, ['CANCEL']],
  [`{{ 'TIPS.TEXT' + number | translate }}`, ['TIPS.TEXT*']],
  ['`TIPS.TEXT_${number}`', ['TIPS.TEXT_*']],
  ["const text = (key: string) => instant(`LOGIN.${key}`);\n[text('OK'), text('NO')]", ['LOGIN.OK', 'LOGIN.NO']],
  [`throw new Error('Nobody to pay'); trackEvent('Segment.io')`, []],
])('finds the text keys in %s', (code, keys) => expect(textKeysIn(code)).toEqual(keys));
