/*
 * Checks which line a purchase description names as receiver: the one in the stored `subject` if
 * the payment has that record, otherwise the payer's own number without its leading 507.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { testApi } from '../api/testing/test-api';
import type { FollowedPayment } from '../payment/payment';
import { PaidSubjectService } from './paid-subject.service';

const payer = { selectedAccountNumber: '50760010101' };
const subject = { product: 'Internet 1 GB', receiver: '60010301', buyer: '60010101' };

// An empty `subject` still counts as a record, so `receiver` stays undefined instead of falling
// back to the payer's number.
test.each<[string, FollowedPayment, string | undefined]>([
  ['the paying line, also with a printed card', { ...payer, paymentFlowName: 'recargas' }, '60010101'],
  ['the line shown before an outside page', { ...payer, paymentFlowName: 'compras', subject }, '60010301'],
  [
    'no line in a browser without a record of the payment',
    { ...payer, paymentFlowName: 'compras', subject: {} },
    undefined,
  ],
])('names the line that gets a purchase only if it is known: %s', (_, payment, receiver) => {
  testApi({ countryCode: 'PA' });
  expect(TestBed.inject(PaidSubjectService).of(payment).receiver).toBe(receiver);
});
