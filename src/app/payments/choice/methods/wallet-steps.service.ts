/*
 * Takes a wallet payment from the choice of the method to its progress page or to the check. For
 * methods that ask for a payer, `prepare` has to run first, because it adds the `payerAccount`
 * that `nextStep` passes on with the order. The typed account is also kept in storage, from where
 * the question fills it in the next time.
 */
import { Injectable, inject } from '@angular/core';
import { numberForLengthLimits, typedNumber } from '@core/accounts/phone-numbers';
import { CountryService } from '@core/accounts/country.service';
import { progressHandOver, verificationHandOver } from '@core/payment-flow/hand-overs';
import { openOrderOf, orderIdOf } from '@core/payment-flow/open-order';
import type { OfferedMethod } from '@core/payment/payment';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { BackendValue } from '@core/records/backend';
import type { CodeField } from '@core/records/orders';
import { SETTINGS } from '@core/settings';
import { norvoMoneyPayerAccount } from '@core/storage/stored-keys';
import { CodeQuestionService } from '@shared/verify-code/code-question.service';
import { AsyncOrdersService } from '../../order/async-orders.service';
import { OrderReportsService } from '../../order/order-reports.service';
import { ChoiceReportsService } from '../choice-reports.service';
import type { MethodChoice, MethodSteps, NextStep } from './method-steps';

/** Form for the wallet account that pays a bill. */
interface PayerForms {
  otpForm?: { title?: BackendValue<string> | null } | null;
  description?: BackendValue<string> | null;
  /** Field for the wallet account. With `options`, the account is chosen from a list. */
  payerAccount?: CodeField | null;
}

/**
 * Next step for the operator's wallet. The customer pays in the app, or first allows the payment on the wallet's page.
 */
@Injectable({ providedIn: 'root' })
export class WalletSteps implements MethodSteps {
  private readonly country = inject(CountryService);
  private readonly countryCode = inject(SETTINGS).countryCode;
  private readonly orders = inject(AsyncOrdersService);
  private readonly orderReports = inject(OrderReportsService);
  private readonly question = inject(CodeQuestionService);
  private readonly reports = inject(ChoiceReportsService);

  async prepare(choice: MethodChoice): Promise<MethodChoice | undefined> {
    // Methods that don't ask for a payer go on with the same choice, and nothing is stored.
    if (!factsOfMethod(choice.option.paymentMethodName).asksPayer) return choice;
    const account = await this.askForPayer(choice.option);
    // Covers both a cancelled question and an empty text. The stored account stays as it was.
    if (!account) return undefined;
    const payerAccount = this.country.prependCountryCode(account);
    // Stored before the order exists, so the number is still there to correct if the order is
    // refused.
    norvoMoneyPayerAccount.set(payerAccount);
    // The account goes into a copy, so the caller has to continue with the returned choice and not
    // with the one it passed in.
    return { ...choice, payerAccount };
  }

  async nextStep(choice: MethodChoice): Promise<NextStep | undefined> {
    const { payment, option, details, payerAccount } = choice;
    if (payment.paymentFlowName === 'autopayment') throw new Error('Only cards pay bills automatically');
    const { paymentMethodName: method } = option;
    this.reports.orderedSelected(choice);
    const { place, asksPayer } = factsOfMethod(method);
    const hasOwnPage = place === 'page';
    // With a page of its own and no question about the payer, the checkout is reported before the
    // order is requested, so a failed order is counted too. In the other cases this method reports
    // no checkout.
    if (hasOwnPage && !asksPayer) this.orderReports.checkoutStarted({ payment, method, data: details?.data });
    // `payerAccount` is undefined unless `prepare` has set it.
    const ordered = await this.orders.create(payment, option, payerAccount);
    if (!ordered) return undefined;
    const { order: answer, payment: asOrdered } = ordered;
    if (hasOwnPage) {
      // A missing address is no failure here. Null becomes undefined, and the progress page opens
      // without one.
      const redirectUrl = answer.data?.redirectUrl ?? undefined;
      const order = { payment: asOrdered, method, purchaseOrderId: orderIdOf(answer), redirectUrl, payerAccount };
      return { handOver: progressHandOver.of(order) };
    }
    const order = openOrderOf(answer, this.countryCode);
    // Reached by methods without their own page. The check gets the order as `openOrderOf` returns
    // it, not the raw answer.
    return { handOver: verificationHandOver.of({ by: 'wallet', payment: asOrdered, method, order, payerAccount }) };
  }

  private async askForPayer({ forms, actions }: OfferedMethod): Promise<string | undefined> {
    // An option without forms gives an empty object, so the question is still asked, but without
    // title, description or field settings.
    const { otpForm, description, payerAccount }: PayerForms = forms ?? {};
    const answer = await this.question.askText({
      template: { config: { title: otpForm?.title, description, forms: { code: payerAccount } } },
      buttons: { confirm: actions?.['continue']?.label, cancel: actions?.['cancel']?.label },
      typedAs: (text) => typedNumber(text, this.countryCode),
      // Fill in the phone number of the wallet account that the customer typed last, so that they can correct it after
      // a refused order. A paid order removes the stored number.
      initial: this.country.getClippedAccountNum(norvoMoneyPayerAccount.get()),
      // The length limits apply to the number that this returns and not to the raw text. The
      // country code is passed along because the result depends on the country.
      countedText: (typed, minLength) => numberForLengthLimits(typed, minLength, this.countryCode),
    });
    // No answer becomes undefined, which `prepare` treats as giving up.
    return answer?.text;
  }
}
