/*
 * Supplies the form for the details on an electronic invoice and checks the details that come back
 * with a payment. Both functions consult the same list of countries, so details are demanded only
 * where the form exists.
 */
import type { CountryCode } from '@core/names/countries';
import type { BillingDataForm } from '@core/records/cards';
import type { CardPaymentRequest } from '@core/records/orders';
import { refuse } from '../http/endpoints';
import type { Customer } from '../world/customers';

/** Countries in which purchases have an electronic invoice. */
const countries: readonly CountryCode[] = ['GT', 'PA'];

/** Returns the form for the customer's details on the electronic invoice, filled in with what the back end knows. */
export function invoiceForm(country: CountryCode, customer: Customer): BillingDataForm | undefined {
  if (!countries.includes(country)) return undefined;
  const field = (label: string, value: string, maxLength: number, required = true) => ({
    show: true,
    label,
    placeholder: label,
    value,
    validations: { required, minLength: 2, maxLength },
  });
  // The tax number starts as "CF" in Guatemala. In Panama it is the number of the customer's first
  // document, or empty if there is none.
  return {
    detail: { label: 'Tu factura electrónica', show: false },
    fullname: field('Nombre completo', `${customer.givenName} ${customer.familyName}`, 60),
    nit: field(
      country === 'GT' ? 'NIT' : 'RUC',
      country === 'GT' ? 'CF' : String(customer.documents[0]?.['documentNumber'] ?? ''),
      15,
    ),
    address: field('Dirección', 'Ciudad', 80, false),
    email: field('Correo electrónico', customer.email ?? '', 80),
  };
}

export function requireInvoiceData(country: CountryCode, data: CardPaymentRequest['billingData']): void {
  if (!countries.includes(country)) return;
  // An empty string counts as missing, as does absent `data`. Only the first gap is reported, and
  // the address isn't checked because the form marks it as optional.
  const missing = (['fullname', 'nit', 'email'] as const).find((field) => !data?.[field]);
  if (missing) throw refuse(400, `The field "billingData.${missing}" is missing`);
}
