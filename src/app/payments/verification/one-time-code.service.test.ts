import { TestBed } from '@angular/core/testing';
import { testApi } from '@core/api/testing/test-api';
import type { DirectVerification } from '@core/purchases/hand-overs';
import { expect, test } from 'vitest';
import { OneTimeCodeService } from './one-time-code.service';

test('a code goes to the paying line, and names what it confirms', () => {
  const { http } = testApi();
  const purchase: DirectVerification = {
    by: 'line',
    method: 'invoiceChargeSecurity',
    payment: { paymentFlowName: 'recargas', selectedAccountNumber: '50588001122', enteredAmount: 5 },
    option: { paymentMethodName: 'invoiceChargeSecurity' },
    details: { data: { amount: { value: [{ amount: 5 }] } }, config: { otpTemplateId: 'COMPRA' } },
  };
  void TestBed.inject(OneTimeCodeService).sendCode(purchase);
  const { request } = http.expectOne(() => true);
  expect(request.url).toContain('/subscribers/50588001122/code?');
  expect(request.body).toEqual({
    templateId: 'COMPRA',
    params: { amount: [{ amount: 5 }], targetmsisdn: '88001122' },
  });
});
