/*
 * The fields shown on the order decide which secret the payer still has to enter, and `asksFor`
 * makes that decision for both the page content and the code request, so the two agree. `codeFor`
 * then takes one of two paths, depending on whether the payment method has its place on a page.
 * Both paths produce a template and a `pay` callback, which hands the typed secrets and the
 * invoice data to the same payment service that `pay` calls without them.
 */
import { Injectable, inject } from '@angular/core';
import type { OrderVerification } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { BillingDataForm } from '@core/records/cards';
import { invoiceDataOf } from '../invoice-data/invoice-data';
import { DetailRowsService } from '../order/detail-rows.service';
import { WalletPaymentService } from '../order/wallet-payment.service';
import { OneTimeCodeService } from './one-time-code.service';
import { orderContent } from './order-content';
import type { PaymentCheck, PaymentCode, VerificationContent } from './payment-check';

/**
 * Content and pay button of the last step, the check, for payments with the operator's wallet. The order says whether
 * it needs the wallet's PIN, a one-time code, both or neither.
 */
@Injectable()
export class WalletCheck implements PaymentCheck<OrderVerification> {
  private readonly codes = inject(OneTimeCodeService);
  private readonly payments = inject(WalletPaymentService);
  private readonly rows = inject(DetailRowsService);

  contentOf(verification: OrderVerification): VerificationContent {
    return orderContent(verification, this.rows, asksFor(verification) !== undefined);
  }

  invoiceFormOf({ order }: OrderVerification): BillingDataForm | null | undefined {
    return order.billingDataForm;
  }

  pay(verification: OrderVerification) {
    return this.payments.pay(verification);
  }

  /**
   * A plain undefined means that there is nothing to ask. A promise that resolves with undefined
   * means that a code was needed but sending it gave no result.
   */
  codeFor(verification: OrderVerification, invoice?: BillingDataForm): Promise<PaymentCode | undefined> | undefined {
    const asked = asksFor(verification);
    if (!asked) return undefined;
    const billingData = invoiceDataOf(invoice);
    // On the page path `asked` can only be "code", because `asksFor` never answers "pin" for a
    // method whose place is "page".
    return factsOfMethod(verification.method).place === 'page'
      ? this.codeAfterWalletPage(verification, billingData)
      : this.askForPin(verification, billingData, asked === 'code');
  }

  private async codeAfterWalletPage(
    verification: OrderVerification,
    billingData: ReturnType<typeof invoiceDataOf>,
  ): Promise<PaymentCode | undefined> {
    const template = await this.codes.sendWalletCode(verification);
    const { newCode, confirm } = template?.config?.actions ?? {};
    return (
      template && {
        template,
        buttons: factsOfMethod(verification.method).asksPayer
          ? { resend: newCode?.label, confirm: confirm?.label }
          : undefined,
        resend: () => this.codes.sendWalletCode(verification, true),
        // The typed `code` is the one-time code here, so it travels as `verificationCode`, while
        // `code` is filled from the verification. In `askForPin` the typed `code` keeps its name
        // and `otp` becomes `verificationCode`.
        pay: ({ code }, onAccepted) => {
          const msisdn = verification.payment.selectedAccountNumber;
          const secrets = { msisdn, code: verification.norvoMoneyCode, verificationCode: code, billingData };
          return this.payments.pay(verification, secrets, onAccepted);
        },
      }
    );
  }

  private async askForPin(
    verification: OrderVerification,
    billingData: ReturnType<typeof invoiceDataOf>,
    needsCode: boolean,
  ): Promise<PaymentCode | undefined> {
    // The result is only tested here, since the form comes from the order itself. Without a result
    // no form is offered.
    if (needsCode && !(await this.codes.sendWalletCode(verification))) return undefined;
    const { norvoMoneyForm, config } = verification.order;
    const { code, otp } = norvoMoneyForm ?? {};
    const { cancel, purchase, change } = config.confirmation?.actions ?? {};
    const { description } = config;
    return {
      template: {
        config: {
          description: typeof description === 'string' ? { show: true, value: description } : description,
          forms: { code: code && { ...code, type: code.type ?? 'password' }, otp },
        },
      },
      buttons: { cancel: cancel?.label, confirm: purchase?.label ?? change?.label },
      // An empty `code` is passed on as undefined, not as an empty string.
      pay: ({ code, otp }, onAccepted) =>
        this.payments.pay(verification, { code: code || undefined, verificationCode: otp, billingData }, onAccepted),
    };
  }
}

/**
 * The one-time code is tested first. An order that shows both fields therefore gives "code", and
 * the form built by `askForPin` carries both. A pinless order that shows `otp` also gives "code",
 * as the pinless test only holds back the PIN.
 */
function asksFor({ method, order }: OrderVerification): 'code' | 'pin' | undefined {
  const { code, otp } = order.norvoMoneyForm ?? {};
  if (otp?.show) return 'code';
  // Don't ask for the PIN if the customer has already identified themselves on the wallet's page.
  const isPinless = factsOfMethod(method).place === 'page' || order.data['pinless']?.value === true;
  return code?.show && !isPinless ? 'pin' : undefined;
}
