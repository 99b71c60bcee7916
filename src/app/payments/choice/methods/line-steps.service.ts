/*
 * Decides how a purchase on the line itself goes on: to the check, to a loan or to a top-up. A
 * balance that is too small leads to `LoanSteps` if the line can borrow, and otherwise to a
 * request to top up first.
 */
import { Injectable, inject } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { countryRules } from '@core/names/countries';
import { verificationHandOver } from '@core/payment-flow/hand-overs';
import { isPurchase } from '@core/payment/payment';
import { SETTINGS } from '@core/settings';
import { ChoiceReportsService } from '../choice-reports.service';
import { LoanSteps } from './loan-steps.service';
import type { MethodChoice, MethodSteps, NextStep } from './method-steps';

/** Next step for payments from the balance or charged to the bill, which need no order. */
@Injectable({ providedIn: 'root' })
export class LineSteps implements MethodSteps {
  private readonly accounts = inject(AccountsService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly loans = inject(LoanSteps);
  private readonly reports = inject(ChoiceReportsService);

  async nextStep(choice: MethodChoice): Promise<NextStep | undefined> {
    const { payment, option, details } = choice;
    if (!isPurchase(payment) || !details) return undefined;
    this.reports.directSelected(choice);
    const { paymentMethodName: method, description, confirmation } = option;
    // A missing description counts as too small a balance. Other methods skip this test and go
    // straight to the check.
    if (method === 'coreBalance' && !description?.validForPurchase) {
      const text = confirmation?.message?.label || 'Tu saldo actual no te permite realizar esta compra.';
      if (this.canBorrow()) {
        const loan = payment.paymentFlowName === 'compras' ? 'Loan_Packets' : 'Loan_Balance';
        // Calls `offerLoans` and not `nextStep`, which would report the selection a second time.
        // With `text` as the warning, an empty list of loans is no failure.
        return this.loans.offerLoans(choice, payment, loan, text);
      }
      this.reports.lowBalance(choice);
      return { first: 'topUp', text };
    }
    return {
      handOver: verificationHandOver.of({ by: 'line', payment, method, details, option }),
    };
  }

  private canBorrow(): boolean {
    // A country with an empty `lendsTo` rules out loans before the accounts are looked at.
    return countryRules[this.country].lendsTo.length > 0 && this.accounts.featureAll(['prepaid', 'hybrid']);
  }
}
