/*
 * Checks the request that sends a one-time code, once for a purchase from the balance and once for
 * a balance transfer. Both fixtures go through the same test, which calls the service, picks up
 * the single request that this causes, and compares the paying line in its URL and the template in
 * its body.
 */
import { TestBed } from '@angular/core/testing';
import { testApi } from '@core/api/testing/test-api';
import type { DirectVerification, TransferVerification } from '@core/payment-flow/hand-overs';
import { expect, test } from 'vitest';
import { OneTimeCodeService } from './one-time-code.service';

const purchase: DirectVerification = {
  by: 'line',
  method: 'invoiceChargeSecurity',
  payment: { paymentFlowName: 'recargas', selectedAccountNumber: '50588001122', enteredAmount: 5 },
  option: { paymentMethodName: 'invoiceChargeSecurity' },
  details: { data: { amount: { value: [{ amount: 5 }] } }, config: { otpTemplateId: 'COMPRA' } },
};
const transfer: TransferVerification = {
  by: 'transfer',
  method: 'coreBalance',
  payment: {
    paymentFlowName: 'saldoTransfer',
    selectedAccountNumber: '50588001122',
    enteredAmount: 7,
    targetMsisdn: '50577001122',
  },
  order: { config: { confirmation: { otpTemplateId: 'TRANSFERENCIA' } } },
};

// The purchase sends the amount list from its details and its own line, clipped to 88001122. The
// transfer sends the entered 7 and the receiving line with its country code.
test.each([
  [purchase, 'COMPRA', { amount: [{ amount: 5 }], targetmsisdn: '88001122' }],
  [transfer, 'TRANSFERENCIA', { amount: 7, targetmsisdn: '50577001122' }],
])('sends the code to the paying line, with a text about the purchase: $by', (given, templateId, params) => {
  const { http } = testApi();
  void TestBed.inject(OneTimeCodeService).sendCode(given);
  const { request } = http.expectOne(() => true);
  expect(request.url).toContain('/subscribers/50588001122/code?');
  expect(request.body).toEqual({ templateId, params });
});
