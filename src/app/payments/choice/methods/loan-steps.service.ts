/*
 * Leads a purchase on credit to the check or to a list of loans. `nextStep` builds the loan for
 * `Loan_Packets` from the option and the package, without a request. For the other methods it
 * calls `offerLoans`, which asks the API and can also be called directly, with a warning, when a
 * balance is too small.
 */
import { Injectable, inject } from '@angular/core';
import { OffersApiService } from '@core/api/offers-api.service';
import { UnusableAnswer } from '@core/api/verdict';
import { moneyOf, sumIn } from '@core/format/money';
import { listOf } from '@core/format/values';
import { loansHandOver, verificationHandOver } from '@core/payment-flow/hand-overs';
import { type PackagePurchase, type TopUp, isPurchase } from '@core/payment/payment';
import { costOf } from '@core/payment-flow/price';
import type { LoanOffer } from '@core/records/loans';
import type { OrderDetails } from '@core/records/orders';
import { SETTINGS } from '@core/settings';
import { loanOf } from './loan';
import { ChoiceReportsService } from '../choice-reports.service';
import type { MethodChoice, MethodSteps, NextStep } from './method-steps';

type LoanMethod = 'Loan_Balance' | 'Loan_Packets' | 'emergencyLoan';

/**
 * Next step for purchases on credit. The customer borrows the package itself, or an amount of balance that the line may
 * borrow.
 */
@Injectable({ providedIn: 'root' })
export class LoanSteps implements MethodSteps {
  private readonly api = inject(OffersApiService);
  private readonly money = moneyOf[inject(SETTINGS).countryCode];
  private readonly reports = inject(ChoiceReportsService);

  async nextStep(choice: MethodChoice): Promise<NextStep | undefined> {
    const { payment, option, details } = choice;
    if (!isPurchase(payment) || !details) return undefined;
    this.reports.directSelected(choice);
    const method = option.paymentMethodName as LoanMethod;
    if (method !== 'Loan_Packets') return this.offerLoans(choice, payment, method);
    const confirmation = option.confirmation ?? {};
    // The offer ID of the option is spread last, so it replaces the one from the package. Without
    // it, the package keeps its own.
    const loan = {
      ...this.packageOn(payment, details, confirmation.loanAmount),
      ...(option.offerId && { offerId: { value: option.offerId } }),
    };
    return {
      handOver: verificationHandOver.of({ by: 'loan', payment, method, loan, confirmation, isListed: true }),
    };
  }

  /**
   * Requests the loans that the line can take. `warning` tells the customer that their balance is too small for the
   * purchase.
   */
  async offerLoans(
    { option }: MethodChoice,
    payment: PackagePurchase | TopUp,
    method: LoanMethod,
    warning?: string,
  ): Promise<NextStep | undefined> {
    const offer = payment.paymentFlowName === 'compras' ? payment.packageInfo : undefined;
    // The option's ID wins, then the package's offer ID, then its package ID. A top-up has no
    // package, so only the option can supply an ID. The last `undefined` turns null into
    // undefined.
    const packageId = option.offerId ?? offer?.offerId?.value ?? offer?.packageId ?? undefined;
    const loans = await this.api.getAvailableLoans(method, packageId);
    if (!loans) return undefined;
    const first = listOf(loans.data?.products)[0];
    // Without a loan, the page can still show the warning. If that is missing too, there is
    // nothing to show, so this fails.
    if (!first && !warning) throw new UnusableAnswer('Nothing to borrow');
    // With `skipOffer`, the first loan goes straight to the check, even if the answer lists more.
    // If the list is empty, the flag has no effect.
    if (first && loans.data?.skipOffer?.value) {
      const only = { ...loanOf({ payment, method, loans }, first), warning };
      return { handOver: verificationHandOver.of(only) };
    }
    return { handOver: loansHandOver.of({ payment, method, loans, warning }) };
  }

  /** Returns the package or top-up with its price on credit. */
  private packageOn(
    payment: PackagePurchase | TopUp,
    { data }: OrderDetails,
    price: LoanOffer['price'] | undefined,
  ): LoanOffer {
    const cost = costOf(payment, data, this.money);
    // The loan amount comes first, then the normal cost. With a loan amount of 12 and a cost of
    // 10, the price is 12; without a loan amount it is 10. If both are missing, the price fields
    // stay undefined.
    const { amount, currency: currencyId, text } = sumIn(price, this.money, cost?.currency) ?? cost ?? {};
    return {
      ...(payment.paymentFlowName === 'compras' && payment.packageInfo),
      price: { value: { amount, currencyId }, formattedValue: text },
    };
  }
}
