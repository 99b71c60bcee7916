import { readFileSync, readdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import { type CountryCode, countryRules } from '../src/app/core/names/countries';
import { paymentMethodCodes } from '../src/app/core/names/payments';
import { templateOf } from './accounts/templates';
import { methodsFor } from './payments/payment-methods';
import { offers } from './world/catalogue';
import type { PurchaseKind } from './world/purchase-types';
import { World } from './world/world';

// These tests fail if the sandbox lacks a payment method or widget of the app, because then nobody could try it, and no
// browser test would cover it.

const worlds = (Object.keys(countryRules) as CountryCode[]).map((country) => new World(country, ''));
const lines = worlds.flatMap((world) =>
  world.customers.flatMap((customer) => customer.lines.map((line) => ({ world, customer, line }))),
);

/**
 * Payment methods that are offered on pages of their own instead of for a purchase: a loan of balance, and an account
 * that is stored for later bills.
 */
const beside = ['Loan_Balance', 'Async_Wompi'];

test('payments/payment-methods.ts offers each payment method for at least one purchase', () => {
  const kinds: PurchaseKind[] = ['packets', 'topups', 'invoices'];
  const offered = lines.flatMap(({ world, customer, line }) =>
    kinds.flatMap((kind) =>
      (kind === 'packets' ? offers : [undefined]).flatMap((offer) =>
        Object.keys(
          methodsFor(
            { kind, customer, line, receiver: line, amount: offer?.dollars ?? line.bill?.total ?? 1, offer },
            world,
          ),
        ),
      ),
    ),
  );
  expect([...new Set([...offered, ...beside])].sort()).toEqual([...paymentMethodCodes].sort());
});

test('accounts/templates.ts shows each widget of the app on at least one page', () => {
  const shown = lines.flatMap(({ world, line }) =>
    [false, true].map((prepaidInShop) =>
      JSON.stringify(templateOf(line.account, { strangeWidgets: false, prepaidInShop }, world.country)),
    ),
  );
  const app = new URL('../src/app/', import.meta.url);
  const tables = readdirSync(app).flatMap((feature) => {
    try {
      return readFileSync(new URL(`${feature}/widgets.ts`, app), 'utf8');
    } catch {
      return [];
    }
  });
  const widgets = tables.flatMap((table) => Array.from(table.matchAll(/^ {2}(\w+): \{$/gm), ([, name = '']) => name));
  expect(widgets.length).toBeGreaterThan(20);
  expect(widgets.filter((name) => !shown.some((template) => template.includes(`"${name}"`)))).toEqual([]);
});

test('every account has a unique number, including the home account that no user has linked yet', () => {
  for (const { country, customers, unlinkedHome } of worlds) {
    const accounts = [...customers.flatMap((customer) => customer.lines), unlinkedHome];
    const numbers = accounts.map(({ account }) => account.billingAccountId);
    expect(
      numbers.filter((number, place) => numbers.indexOf(number) !== place),
      country,
    ).toEqual([]);
  }
});
