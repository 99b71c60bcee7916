import { asItCame } from '@core/api/one-kind';
import type { FollowedPayment, Payment } from '@core/payment/payment';
import type { BillingDataForm } from '@core/records/cards';
import type { CardPaymentRequest } from '@core/records/orders';
import { StepHandOver } from '@core/payment-flow/payment-steps.service';
import type { LabelValueRow } from '@shared/label-value/label-value-row';

/** The data of the electronic invoice, in the order in which they are shown. */
export const invoiceFields = ['fullname', 'nit', 'address', 'email', 'identificationNumber'] as const;
export type InvoiceField = (typeof invoiceFields)[number];

export function invoiceRows(form: BillingDataForm | undefined): LabelValueRow[] {
  return invoiceFields.flatMap((name) => {
    const field = form?.[name];
    return field?.show && hasText(field.value) ? [{ label: field.label, value: field.value }] : [];
  });
}

const hasText = (value: unknown) => String(value ?? '').trim() !== '';

/** Something that the invoice can't do without isn't known yet. */
export function lacksInvoiceData(form: BillingDataForm | undefined): boolean {
  return invoiceFields.some((name) => {
    const field = form?.[name];
    return field?.show && field.validations?.required === true && !hasText(field.value);
  });
}

/** As orders carry them. */
export function invoiceDataOf(form: BillingDataForm | undefined): CardPaymentRequest['billingData'] {
  return form ? Object.fromEntries(invoiceFields.map((name) => [name, asItCame(form[name])?.value ?? ''])) : {};
}

/** To the page on which they are changed. */
export const invoiceDataHandOver = new StepHandOver<
  'invoiceData',
  {
    payment: Payment | FollowedPayment;
    form: BillingDataForm;
    /** Takes what was accepted; not called when the user gives up. */
    save: (form: BillingDataForm) => void;
  }
>('invoiceData');
