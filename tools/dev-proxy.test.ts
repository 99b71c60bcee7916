/*
 * Compares the proxy's addresses with the files in the asset folders that angular.json lists for
 * development.
 */
import { readFileSync, readdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { expect, test } from 'vitest';
import proxy from './dev-proxy.mjs';

const root = resolve(import.meta.dirname, '..');
const { build } = JSON.parse(readFileSync(join(root, 'angular.json'), 'utf8')).projects.kelda.architect;
/**
 * The spread is shallow: an `assets` list in the development configuration replaces the general
 * one.
 */
const assets: { input: string; ignore?: string[] }[] = { ...build.options, ...build.configurations.development }.assets;

test('forwards no address for which the development server has a file of its own', () => {
  const served = assets.flatMap(({ input, ignore = [] }) =>
    readdirSync(join(root, input), { recursive: true, encoding: 'utf8' }).filter((file) => !ignore.includes(file)),
  );
  // Plain addresses match as prefixes; those with `^` already are regular expressions.
  const proxied = Object.keys(proxy).map((address) => new RegExp(address.startsWith('^') ? address : `^${address}`));
  // Without this, an empty list would pass the next check.
  expect(served).toContain('start-page.js');
  expect(served.filter((file) => proxied.some((address) => address.test(`/${file}`)))).toEqual([]);
});
