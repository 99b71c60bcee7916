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
 * Check of a payment with the operator's wallet. The order says whether it needs the wallet's PIN, a one-time code,
 * both or neither.
 */
@Injectable()
export class WalletCheck implements PaymentCheck<OrderVerification> {
  private readonly codes = inject(OneTimeCodeService);
  private readonly payments = inject(WalletPaymentService);
  private readonly rows = inject(DetailRowsService);

  contentOf(given: OrderVerification): VerificationContent {
    return orderContent(given, this.rows, asksFor(given) !== undefined);
  }

  invoiceFormOf({ order }: OrderVerification): BillingDataForm | null | undefined {
    return order.billingDataForm;
  }

  pay(given: OrderVerification) {
    return this.payments.pay(given);
  }

  codeFor(given: OrderVerification, invoice?: BillingDataForm): Promise<PaymentCode | undefined> | undefined {
    const asked = asksFor(given);
    if (!asked) return undefined;
    const billingData = invoiceDataOf(invoice);
    return factsOfMethod(given.method).place === 'page'
      ? this.codeAfterItsPage(given, billingData)
      : this.pin(given, billingData, asked === 'code');
  }

  private async codeAfterItsPage(
    given: OrderVerification,
    billingData: ReturnType<typeof invoiceDataOf>,
  ): Promise<PaymentCode | undefined> {
    const template = await this.codes.sendWalletCode(given);
    const { newCode, confirm } = template?.config?.actions ?? {};
    return (
      template && {
        template,
        buttons: factsOfMethod(given.method).asksPayer
          ? { resend: newCode?.label, confirm: confirm?.label }
          : undefined,
        resend: () => this.codes.sendWalletCode(given, true),
        pay: ({ code }, onTaken) => {
          const msisdn = given.payment.selectedAccountNumber;
          const secrets = { msisdn, code: given.norvoMoneyCode, verificationCode: code, billingData };
          return this.payments.pay(given, secrets, onTaken);
        },
      }
    );
  }

  private async pin(
    given: OrderVerification,
    billingData: ReturnType<typeof invoiceDataOf>,
    needsCode: boolean,
  ): Promise<PaymentCode | undefined> {
    if (needsCode && !(await this.codes.sendWalletCode(given))) return undefined;
    const { norvoMoneyForm, config } = given.order;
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
      pay: ({ code, otp }, onTaken) =>
        this.payments.pay(given, { code: code || undefined, verificationCode: otp, billingData }, onTaken),
    };
  }
}

function asksFor({ method, order }: OrderVerification): 'code' | 'pin' | undefined {
  const { code, otp } = order.norvoMoneyForm ?? {};
  if (otp?.show) return 'code';
  // The customer has already identified themselves on the wallet's page.
  const isPinless = factsOfMethod(method).place === 'page' || order.data['pinless']?.value === true;
  return code?.show && !isPinless ? 'pin' : undefined;
}
