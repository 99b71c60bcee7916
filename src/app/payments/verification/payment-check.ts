import { type Payment, renewsItself } from '@core/payment/payment';
import type { Verification } from '@core/payment-flow/hand-overs';
import type { BillingDataForm } from '@core/records/cards';
import type { CheckTitles, CodeTemplate } from '@core/records/orders';
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import type { CodeQuestion } from '@shared/verify-code/code-question.service';
import type { PayingWork } from '../order/checkout.service';
import { type Actions, labelOf } from '../order/shown-actions';

/** What the check of the data shows. Texts may be keys. */
export interface VerificationContent {
  heading?: string | null;
  subtitle?: string | null;
  /** What else there is to know of a transfer. */
  description?: string | null;
  /** What the method means for the user's money. */
  message?: string | null;
  /** What the head of the page says is paid, where it isn't the payment as it was handed over. */
  paid?: Payment;
  detailsTitle: string;
  /** Rows that the back end lists for this payment. */
  details: LabelValueRow[];
  note?: string | null;
  methodTitle: string;
  method: LabelValueRow[];
  /** The data of the electronic invoice: their title, and what changes them, where they can be changed. */
  invoiceTitle?: string | null;
  invoiceEdit?: string | null;
  hasTerms: boolean;
  actions: Actions;
  /** What stands in the way of the payment, and the ways on. */
  notice?: CheckNotice;
}

/** The method that was chosen can't pay: another one is chosen, or an account opened at the wallet that is to pay. */
export interface CheckNotice {
  text: string;
  change?: string | null;
  register?: { text: string; url: string };
}

/** A code that is typed above the page. It pays, not the button. */
export interface PaymentCode {
  template: CodeTemplate;
  buttons?: CodeQuestion<void>['buttons'];
  resend?: () => Promise<unknown>;
  /** `onTaken`: the code was right, though the payment goes on. `otp`: what the template's second field holds. */
  pay: (typed: { code: string; otp?: string }, onTaken: () => void) => ReturnType<PayingWork>;
}

/** One way to pay, checked and then carried out: a file for each, and a row of `payment-checks.ts`. */
export interface PaymentCheck<Given extends Verification = Verification> {
  contentOf(given: Given): VerificationContent;
  /** The data of the electronic invoice, where the payment takes them. */
  invoiceFormOf?(given: Given): BillingDataForm | null | undefined;
  /** The work of `CheckoutService.pay`. None where a code always pays. */
  pay?(given: Given, invoice?: BillingDataForm): ReturnType<PayingWork>;
  /** Has a code sent, where one pays. It resolves with nothing when the request was dropped. */
  codeFor?(given: Given, invoice?: BillingDataForm): Promise<PaymentCode | undefined> | undefined;
}

/** The headings of every check, for which the back end may have words of its own. */
export function commonContent({ orderDetailsTitle, paymentMethodsTitle }: CheckTitles = {}) {
  return {
    heading: 'BILLPAY.Verification_SUMMARY',
    detailsTitle: (orderDetailsTitle?.show && orderDetailsTitle.label) || 'BILLPAY.PAYMENT_DETAILS',
    methodTitle: (paymentMethodsTitle?.show && paymentMethodsTitle.label) || 'BILLPAY.WAY_TO_PAY',
    invoiceTitle: 'BILLPAY.INVOICE_DETAILS',
    invoiceEdit: 'BILLPAY.CARD_EDIT',
    hasTerms: true,
  };
}

/** Says what the pay button starts besides this payment. */
export function commitmentOf(given: Verification): string | undefined {
  if (given.by === 'loan') return 'Estás pidiendo un préstamo.';
  if (given.by === 'card' && given.enrollMe) return 'Tus próximas facturas también se cobrarán a esta tarjeta.';
  return renewsItself(given.payment) ? 'Tu paquete se renovará y se cobrará automáticamente.' : undefined;
}

/** What the pay button says; nothing when the back end lets nobody pay. */
export function submitButtonLabel(actions: Actions): string | undefined {
  return labelOf(actions, ['purchase', 'confirm', 'summarySubmit', 'submit'], 'GENERIC.CONFIRM');
}
