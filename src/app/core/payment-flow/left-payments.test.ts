/*
 * Checks that the link back to a payment is given out once, and only while the payment is less
 * than an hour old.
 */
import { expect, test } from 'vitest';
import { untoldPayments, userUUID } from '../storage/stored-keys';
import { wayBackToPayment } from './left-payments';

test.each([
  ['just now', Date.now(), '/status'],
  ['yesterday', Date.now() - 24 * 60 * 60_000, undefined],
  ['before this version, which would have said when', undefined, '/status'],
])('who was led away from a payment %s gets back to it once, if at all', async (_, at, link) => {
  userUUID.set('ana');
  untoldPayments.set([{ id: 'order', user: 'ana', link: '/status', at }]);
  // The first call clears the stored link, so the second finds none.
  expect([await wayBackToPayment(), await wayBackToPayment()]).toEqual([link, undefined]);
});
