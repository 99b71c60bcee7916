import { type Payment, renewsItself } from '@core/payment/payment';
import type { Verification } from '@core/payment-flow/hand-overs';
import type { BillingDataForm } from '@core/records/cards';
import type { CheckTitles, CodeTemplate } from '@core/records/orders';
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import type { CodeQuestion } from '@shared/verify-code/code-question.service';
import type { PayingWork } from '../order/checkout.service';
import { type Actions, labelOf } from '../order/shown-actions';

/** Content of the last step of a payment, the check. Texts may be translation keys. */
export interface VerificationContent {
  heading?: string | null;
  subtitle?: string | null;
  /** Explanation of a balance transfer, for example that the other line receives the money at once. */
  description?: string | null;
  /** Text about the payment method, for example how much a loan costs. */
  message?: string | null;
  /**
   * Payment that the head of the page describes, if it differs from the one that the customer chose. For example, the
   * customer may borrow another package.
   */
  paid?: Payment;
  detailsTitle: string;
  /** Rows that describe what the customer pays for. */
  details: LabelValueRow[];
  note?: string | null;
  methodTitle: string;
  method: LabelValueRow[];
  invoiceTitle?: string | null;
  /** Label of the button that changes the invoice data. If it is missing, the button is hidden. */
  invoiceEdit?: string | null;
  hasTerms: boolean;
  actions: Actions;
  notice?: CheckNotice;
}

/**
 * Warning that the chosen payment method can't pay, for example because the balance is too small. The customer can
 * choose another method, or open an account at the wallet.
 */
export interface CheckNotice {
  text: string;
  change?: string | null;
  register?: { text: string; url: string };
}

/**
 * Dialog that asks for a PIN or one-time code after the pay button was pressed. The payment is made when the customer
 * submits the code.
 */
export interface PaymentCode {
  template: CodeTemplate;
  buttons?: CodeQuestion<void>['buttons'];
  resend?: () => Promise<unknown>;
  /**
   * Pays with the PIN or one-time code that the customer has typed. If the dialog asks for both, `code` is the PIN and
   * `otp` is the one-time code. `onAccepted` is called once the back end has accepted what was typed, even if the
   * payment is still being processed.
   */
  pay: (typed: { code: string; otp?: string }, onAccepted: () => void) => ReturnType<PayingWork>;
}

/**
 * Content and pay button of the last step, the check, for one way to pay. Each way has a class of its own, which
 * `payment-checks.ts` lists.
 */
export interface PaymentCheck<T extends Verification = Verification> {
  contentOf(verification: T): VerificationContent;
  /** Returns the form for the customer's details on the electronic invoice, if the payment accepts them. */
  invoiceFormOf?(verification: T): BillingDataForm | null | undefined;
  /**
   * Makes the payment. Missing if the payment always needs a PIN or one-time code, because `PaymentCode.pay` then makes
   * it.
   */
  pay?(verification: T, invoice?: BillingDataForm): ReturnType<PayingWork>;
  /**
   * Returns the dialog that asks for a PIN or one-time code, if the payment needs one. A one-time code is sent first.
   * Resolves with undefined if that request was dropped because the session has ended.
   */
  codeFor?(verification: T, invoice?: BillingDataForm): Promise<PaymentCode | undefined> | undefined;
}

/**
 * Returns the default headings of the check, which are the same for all payment methods. Headings that the back end
 * sends take precedence.
 */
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
