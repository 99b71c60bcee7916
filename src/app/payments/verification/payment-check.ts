import { type Payment, renewsItself } from '@core/payment/payment';
import type { Verification } from '@core/payment-flow/hand-overs';
import type { BillingDataForm } from '@core/records/cards';
import type { CheckTitles, CodeTemplate } from '@core/records/orders';
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import type { CodeQuestion } from '@shared/verify-code/code-question.service';
import type { PayingWork } from '../order/checkout.service';
import { type Actions, labelOf } from '../order/shown-actions';

/** Content of the check. Texts may be translation keys. */
export interface VerificationContent {
  heading?: string | null;
  subtitle?: string | null;
  /** Further information about a transfer. */
  description?: string | null;
  /** Effect of the payment method on the customer's money. */
  message?: string | null;
  /** Payment that the head of the page describes, if it differs from the one that was handed over. */
  paid?: Payment;
  detailsTitle: string;
  /** Rows that the back end lists for this payment. */
  details: LabelValueRow[];
  note?: string | null;
  methodTitle: string;
  method: LabelValueRow[];
  /** Title of the invoice data, and the label of the button for changing it. Without a label, it can't be changed. */
  invoiceTitle?: string | null;
  invoiceEdit?: string | null;
  hasTerms: boolean;
  actions: Actions;
  /** Reason why the payment can't go on, and the ways to solve that. */
  notice?: CheckNotice;
}

/**
 * Notice that the chosen method can't pay. The customer can choose another method, or open an account at the wallet.
 */
export interface CheckNotice {
  text: string;
  change?: string | null;
  register?: { text: string; url: string };
}

/**
 * Dialog that asks for a code after the pay button was pressed. The payment is made when the customer submits the code.
 */
export interface PaymentCode {
  template: CodeTemplate;
  buttons?: CodeQuestion<void>['buttons'];
  resend?: () => Promise<unknown>;
  /**
   * `otp` is the text of the template's second field. `onAccepted` is called once the code was accepted, while the payment
   * may still go on.
   */
  pay: (typed: { code: string; otp?: string }, onAccepted: () => void) => ReturnType<PayingWork>;
}

/**
 * Check of one way to pay: what the page shows, and what pays. Each way has its own file, and an entry in
 * `payment-checks.ts`.
 */
export interface PaymentCheck<T extends Verification = Verification> {
  contentOf(verification: T): VerificationContent;
  /** Returns the form for the data of the electronic invoice, if the payment accepts it. */
  invoiceFormOf?(verification: T): BillingDataForm | null | undefined;
  /**
   * Makes the payment, as the `work` of `CheckoutService.pay`. Missing if the payment always needs a code: then
   * `PaymentCode.pay` makes it.
   */
  pay?(verification: T, invoice?: BillingDataForm): ReturnType<PayingWork>;
  /** Sends a code, if the payment needs one. Resolves with undefined if the request was dropped. */
  codeFor?(verification: T, invoice?: BillingDataForm): Promise<PaymentCode | undefined> | undefined;
}

/** Returns the headings that all checks have. The back end may send its own. */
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

/** Returns a sentence that warns of a commitment beyond this payment: a loan, or automatic payments later on. */
export function commitmentOf(verification: Verification): string | undefined {
  if (verification.by === 'loan') return 'Estás pidiendo un préstamo.';
  if (verification.by === 'card' && verification.enrollMe)
    return 'Tus próximas facturas también se cobrarán a esta tarjeta.';
  return renewsItself(verification.payment) ? 'Tu paquete se renovará y se cobrará automáticamente.' : undefined;
}

/** Returns the label of the pay button, or undefined if the back end hides it. */
export function submitButtonLabel(actions: Actions): string | undefined {
  return labelOf(actions, ['purchase', 'confirm', 'summarySubmit', 'submit'], 'GENERIC.CONFIRM');
}
