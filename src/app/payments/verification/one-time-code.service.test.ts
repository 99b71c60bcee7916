import { TestBed } from '@angular/core/testing';
import { testApi } from '@core/api/testing/test-api';
import type { DirectVerification } from '@core/purchases/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { ModalsService } from '@core/ui/modals.service';
import { beforeEach, expect, test, vi } from 'vitest';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import { UNPAID } from '../order/pay-once.service';
import { OneTimeCodeService } from './one-time-code.service';

const purchase: DirectVerification = {
  by: 'line',
  method: 'invoiceChargeSecurity',
  payment: { paymentFlowName: 'recargas', selectedAccountNumber: '50588001122', enteredAmount: 5 },
  option: { paymentMethodName: 'invoiceChargeSecurity' },
  details: { data: { amount: { value: [{ amount: 5 }] } }, config: { otpTemplateId: 'COMPRA' } },
};
const paid = { orderStatus: 'success' };
const buyWithCode = vi.fn();

let submit: (code: string) => Promise<unknown>;
let close: () => void;
let end: Promise<unknown>;

/** The code was sent, and is asked for. */
beforeEach(async () => {
  buyWithCode.mockReset();
  const ask = vi.fn(({ componentProps }) => {
    submit = componentProps.question.submit;
    return new Promise<void>((resolve) => (close = resolve));
  });
  TestBed.configureTestingModule({
    providers: [
      { provide: DirectPurchaseService, useValue: { buyWithCode } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
      { provide: ModalsService, useValue: { ask } },
    ],
  });
  const { http } = testApi();
  end = TestBed.inject(OneTimeCodeService).buy(purchase);
  const sending = http.expectOne(() => true);
  expect(sending.request.body).toEqual({
    templateId: 'COMPRA',
    params: { amount: [{ amount: 5 }], targetmsisdn: '88001122' },
  });
  sending.flush({ config: {} });
  // The question's own code is loaded first, which takes a busy machine its time.
  await vi.waitFor(() => expect(ask).toHaveBeenCalled(), 8000);
});

test('closed without a code, or after a refused one, nothing was paid', async () => {
  buyWithCode.mockRejectedValue({ status: 400 });
  await expect(submit('000000')).rejects.toEqual({ status: 400 });
  close();
  expect(await end).toBe(UNPAID);
});

test('what was sent counts, though the question closed before the answer came', async () => {
  let answer: (end: object) => void = () => undefined;
  buyWithCode.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  void submit('123456');
  close();
  answer(paid);
  expect(await end).toBe(paid);
});
