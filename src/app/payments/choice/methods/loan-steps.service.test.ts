/*
 * Calls `offerLoans` directly with different lists of loans and checks whether it opens the list,
 * opens the check or fails.
 */
import { TestBed } from '@angular/core/testing';
import { OffersApiService } from '@core/api/offers-api.service';
import { loansHandOver, verificationHandOver } from '@core/payment-flow/hand-overs';
import type { PackagePurchase } from '@core/payment/payment';
import { SETTINGS } from '@core/settings';
import { expect, test, vi } from 'vitest';
import { ChoiceReportsService } from '../choice-reports.service';
import { LoanSteps } from './loan-steps.service';

/**
 * Neither this package nor the option below has an ID, so the loans are requested without one.
 */
const payment: PackagePurchase = { paymentFlowName: 'compras', selectedAccountNumber: '1', packageInfo: {} };
const loan = { offerId: { value: 'P-2' } };

// Each row holds a title, the answer of the API, the warning and the expected page. A row without
// a page expects a rejection. The single loan skips the list because `skipOffer` is true, not
// because it is alone. The empty string stands for a list without loans.
test.each([
  [
    'opens the list of loans if there are several',
    { data: { products: [loan, loan] } },
    'No te alcanza',
    loansHandOver,
  ],
  [
    'opens the check if there is only one loan',
    { data: { products: [loan], skipOffer: { value: true } } },
    undefined,
    verificationHandOver,
  ],
  [
    'opens the page for loans even if there is none, to say that the balance is too small',
    { data: { products: '' as const } },
    'No te alcanza',
    loansHandOver,
  ],
  ['fails if there is neither a loan nor a warning', { data: null }, undefined, undefined],
])('buying on credit %s', async (_, loans, warning, page) => {
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { countryCode: 'PA' } },
      { provide: ChoiceReportsService, useValue: { directSelected: vi.fn() } },
      { provide: OffersApiService, useValue: { getAvailableLoans: async () => loans } },
    ],
  });
  const option = { paymentMethodName: 'coreBalance' } as const;
  const next = TestBed.inject(LoanSteps).offerLoans({ payment, option }, payment, 'Loan_Packets', warning);
  // The request itself succeeded and only its content is unusable, hence the status 200 on the
  // error.
  if (!page) return expect(next).rejects.toMatchObject({ status: 200 });
  expect(await next).toMatchObject({ handOver: { kind: page } });
});
