import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { testApi } from '../api/testing/test-api';
import type { FollowedPayment } from '../payment/payment';
import { PaidSubjectService } from './paid-subject.service';

const payer = { selectedAccountNumber: '50760010101' };
const subject = { product: 'Internet 1 GB', receiver: '60010301', buyer: '60010101' };

test.each<[string, FollowedPayment, string | undefined]>([
  ['of the line that buys it', { ...payer, paymentFlowName: 'recargas', enteredAmount: 5 }, '60010101'],
  ['as the pages before the outside one said it', { ...payer, paymentFlowName: 'compras', subject }, '60010301'],
  ['nobody’s, in a browser that knows nothing of it', { ...payer, paymentFlowName: 'compras' }, undefined],
])('what is bought is said to be for a line that is known: %s', (_, payment, receiver) => {
  testApi({ countryCode: 'PA' });
  expect(TestBed.inject(PaidSubjectService).of(payment).receiver).toBe(receiver);
});
