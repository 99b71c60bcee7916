/*
 * Checks which entries of an account template `itemsOfPage` returns for a page and an app version.
 * One test varies the version range of a single item, and the other varies the page's spelling and
 * the items' names.
 */
import { expect, test } from 'vitest';
import type { TemplateItem } from '@core/records/account';
import type { VersionRange } from '@core/records/backend';
import { itemsOfPage } from './template-page';

const always = { min: '', max: '' };

// Both ends of a range belong to it. The case with 3.10.0 fails if versions are compared as text,
// because "3.10.0" sorts before "3.2.0".
test.each<[string, VersionRange | undefined, boolean]>([
  ['from and up to this version', { min: '3.2.0', max: '3.2.0' }, true],
  ['every version', { min: '', max: null }, true],
  ['later versions', { min: '3.10.0', max: '' }, false],
  ['an unfinished range', { min: '1.0.0' }, false],
  ['no version', undefined, false],
])('lists an item only if it supports this version: %s', (_, supportedVersions, isShown) => {
  const template = { data: [{ pageType: 'mas', items: [{ componentType: 'WebComponent', supportedVersions }] }] };
  expect(itemsOfPage(template, 'mas', '3.2.0')).toHaveLength(isShown ? 1 : 0);
});

test('finds the page regardless of upper and lower case, and leaves out items without a name', () => {
  const native = (data: TemplateItem['data']) => ({
    componentType: 'NativeComponent',
    supportedVersions: always,
    data,
  });
  const items = [
    native({ component: 'A', title: 'a' }),
    native({ title: 'nobody' }),
    native({ component: 'B', title: 'b' }),
  ];
  // Order counts here: A must stay before B.
  const found = itemsOfPage({ data: [{ pageType: 'compras', items }] }, 'Compras', '3.2.0');
  expect(found.map(({ name, item }) => [name, item.data?.['title']])).toEqual([
    ['A', 'a'],
    ['B', 'b'],
  ]);
});
