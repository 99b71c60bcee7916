import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { testApi } from '../api/testing/test-api';
import type { FollowedPayment } from '../payment/payment';
import { PaidSubjectService } from './paid-subject.service';

const payer = { selectedAccountNumber: '50760010101' };
const subject = { product: 'Internet 1 GB', receiver: '60010301', buyer: '60010101' };

test.each<[string, FollowedPayment, string | undefined]>([
  ['the one that buys it, also with a printed card', { ...payer, paymentFlowName: 'recargas' }, '60010101'],
  [
    'the one that was on the pages before the outside one',
    { ...payer, paymentFlowName: 'compras', subject },
    '60010301',
  ],
  ['none, in a browser that knows nothing of it', { ...payer, paymentFlowName: 'compras', subject: {} }, undefined],
])('what is bought is said to be for a line that is known: %s', (_, payment, receiver) => {
  testApi({ countryCode: 'PA' });
  expect(TestBed.inject(PaidSubjectService).of(payment).receiver).toBe(receiver);
});
