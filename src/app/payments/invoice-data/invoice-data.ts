import { originalRecord } from '@core/api/field-types';
import type { FollowedPayment, Payment } from '@core/payment/payment';
import type { BillingDataForm } from '@core/records/cards';
import type { CardPaymentRequest } from '@core/records/orders';
import { StepHandOver } from '@core/payment-flow/payment-steps.service';
import { fieldNames } from '@shared/forms/field-names';
import type { LabelValueRow } from '@shared/label-value/label-value-row';

/** Customer's details that an electronic invoice needs, in display order. */
export const invoiceFields = ['fullname', 'nit', 'address', 'email', 'identificationNumber'] as const;
export type InvoiceField = (typeof invoiceFields)[number];

export function invoiceRows(form: BillingDataForm | undefined): LabelValueRow[] {
  return invoiceFields.flatMap((name) => {
    const field = form?.[name];
    return field?.show && hasText(field.value) ? [{ label: field.label, value: field.value }] : [];
  });
}

const hasText = (value: unknown) => String(value ?? '').trim() !== '';

/** Returns the labels of required fields that are still empty. */
export function missingInvoiceFields(form: BillingDataForm | undefined): string[] {
  return invoiceFields.flatMap((name) => {
    const field = form?.[name];
    const isMissing = field?.show && field.validations?.required === true && !hasText(field.value);
    return isMissing ? [field.label || (fieldNames[name] ?? name)] : [];
  });
}

/** Returns the customer's details for the electronic invoice, as the request that pays an order contains them. */
export function invoiceDataOf(form: BillingDataForm | undefined): CardPaymentRequest['billingData'] {
  return form ? Object.fromEntries(invoiceFields.map((name) => [name, originalRecord(form[name])?.value ?? ''])) : {};
}

/** Data for the page on which the user changes their details for the electronic invoice. */
export const invoiceDataHandOver = new StepHandOver<
  'invoiceData',
  {
    payment: Payment | FollowedPayment;
    form: BillingDataForm;
    /** Called with the form after the user has changed their details in it. It isn't called if the user cancels. */
    save: (form: BillingDataForm) => void;
  }
>('invoiceData');
