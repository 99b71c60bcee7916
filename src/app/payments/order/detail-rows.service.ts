import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { type Sum, moneyOf, sumIn } from '@core/format/money';
import { getCurrentData, listOf } from '@core/format/values';
import type { PaymentFlowName } from '@core/names/payments';
import { type FollowedPayment, type Payment, isPurchase } from '@core/payment/payment';
import { PaidSubjectService } from '@core/payment-flow/paid-subject.service';
import type { BackendValue } from '@core/records/backend';
import type { OrderDetails } from '@core/records/orders';
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import { rowNames } from './row-names';

export interface DetailField extends Pick<LabelValueRow, 'canShowDataWithMoreOption' | 'moreButtonLabel' | 'label'> {
  keyName: string;
  /**
   * Record that contains the row's value, if the back end sends the value and the label in different records.
   * `currentDataAltKey` is another name that the value may have in this record.
   */
  currentDataObj?: object;
  currentDataAltKey?: string;
  /**
   * Number of another line for which the customer buys. The row shows this number instead of the value that the back
   * end sends.
   */
  thirdPartyAccountNumber?: string;
}

type Fields = Readonly<Record<string, unknown>>;

/**
 * Row that shows one detail of a payment, such as its price, with a label. `field` is the back end's name for this
 * detail.
 */
export interface DetailRow extends LabelValueRow {
  field?: string;
}

const amountFields = ['amount', 'dueAmount', 'invoiceAmount', 'loanAmount', 'transferAmount', 'totalTransferAmount'];
const lineFields = ['accountNumber', 'msisdn', 'targetAccountNumber', 'targetMsisdn'];
/**
 * Text of the row "Tipo de producto" for packages and top-ups. Other payments show their description there, such as
 * "Transferencia de saldo".
 */
const purchaseKinds: Partial<Record<PaymentFlowName, string>> = { compras: 'Paquetes', recargas: 'Recargas' };
const isMoney = /(amount|fee|balance)$/i;
const isNeeded = (field: string) => amountFields.includes(field) || lineFields.includes(field);

/**
 * Creates the rows that describe a payment, from the fields that the back end sends. Two pages show these rows: the one
 * for choosing the payment method, and the check.
 */
@Injectable({ providedIn: 'root' })
export class DetailRowsService {
  private readonly country = inject(CountryService);
  private readonly money = moneyOf[this.country.countryCode];
  private readonly subjects = inject(PaidSubjectService);

  /**
   * Returns rows for those details of a payment that `fields` names, unless they are hidden or missing in `data`. A
   * second row with the same label is left out, unless it has another amount. `currency` applies to amounts that name
   * none.
   */
  rowsOf(data: object | null | undefined, fields: readonly (DetailField | string)[], currency?: string): DetailRow[] {
    const rows: DetailRow[] = [];
    for (const field of fields) {
      const asked = typeof field === 'string' ? { keyName: field } : field;
      const row = this.shownRow((data ?? {}) as Fields, asked, currency);
      if (row && !rows.some((other) => repeats(row, other))) rows.push(row);
    }
    return rows;
  }

  /**
   * Returns the rows that describe a payment. Some repeat the head of the page, but must stay: operators' pages and
   * automated checks find the rows by their ids, and each id contains the position of its row.
   */
  paidRowsOf(
    payment: Payment | FollowedPayment,
    data: object | null | undefined,
    fields: readonly (DetailField | string)[],
  ): DetailRow[] {
    const { cost, formerCost } = this.subjects.of(payment);
    const isSum = (field: unknown, sum: Sum | undefined) => {
      const { value, currency } = sumIn(field, this.money, cost?.currency) ?? {};
      return sum !== undefined && value === sum.value && currency === sum.currency;
    };
    const known = this.withSubject(payment, (data ?? {}) as Fields);
    const { dueAmount } = known;
    // If the customer pays only a part of a bill, label `dueAmount` as the total of the bill, because it contains the
    // amount of the whole bill.
    const isPart = cost && !isSum(dueAmount, cost) && !isSum(dueAmount, formerCost);
    const label = rowNames['invoiceAmount'];
    const named = fields.map((field) => (field === 'dueAmount' && isPart ? { keyName: field, label } : field));
    return this.rowsOf(known, named, cost?.currency).map((row) => {
      // The price may have changed when the order was created. If a row still shows the former price, show the new one.
      const isFormer = amountFields.includes(row.field ?? '') && isSum(row.value, formerCost);
      return cost && isFormer ? { ...row, value: cost.text } : row;
    });
  }

  /**
   * Returns the rows of a purchase: what is bought, the line that gets it, and the price. Some back ends send the
   * line's number as `accountNumber`, others as `msisdn`.
   */
  purchaseRowsOf(
    payment: Payment | FollowedPayment,
    data: object | null | undefined,
    product: string[],
    price: string[],
  ) {
    const thirdPartyAccountNumber = isPurchase(payment) ? payment.thirdPartyNumber : undefined;
    const keyName = fieldOf((data ?? {}) as Fields, 'accountNumber')?.show ? 'accountNumber' : 'msisdn';
    return this.paidRowsOf(payment, data, [...product, { keyName, thirdPartyAccountNumber }, ...price]);
  }

  /**
   * Makes sure that the page lists what is paid, such as "Recargas", and the account of a single bill, even if the back
   * end has left these fields out of `data`.
   */
  private withSubject(payment: Payment | FollowedPayment, data: Fields): Fields {
    const always = (name: string) => fieldOf(data, name) && { [name]: { ...fieldOf(data, name), show: true } };
    if ('productType' in data) return { ...data, ...always('productType'), ...always('accountId') };
    const { product, receiver } = this.subjects.of(payment);
    const kind = purchaseKinds[payment.paymentFlowName] ?? product;
    const isOneBill = payment.paymentFlowName === 'factura' && !payment.invoices;
    return {
      productType: kind && fieldWith(data, 'Tipo de producto:', kind),
      accountId: isOneBill && receiver && fieldWith(data, 'Número de línea:', receiver),
      ...data,
    };
  }

  private shownRow(data: Fields, field: DetailField, currency?: string): DetailRow | undefined {
    const show = fieldOf(data, field.keyName)?.show;
    if (show) return this.rowOf(data, field, currency);
    const row = show !== false && isNeeded(field.keyName) ? this.rowOf(data, field, currency) : undefined;
    return row?.value ? row : undefined;
  }

  private rowOf(data: Fields, field: DetailField, currency?: string): DetailRow {
    const { keyName, currentDataObj, currentDataAltKey, thirdPartyAccountNumber, ...look } = field;
    const source = (currentDataObj ?? data) as Fields;
    const sum = isMoney.test(keyName)
      ? sumIn(source[keyName] ?? source[currentDataAltKey ?? ''], this.money, currency)
      : undefined;
    const value = thirdPartyAccountNumber
      ? this.country.getClippedAccountNum(thirdPartyAccountNumber)
      : (sum?.text ?? String(getCurrentData(source, keyName, currentDataAltKey)));
    return { field: keyName, label: fieldOf(data, keyName)?.label || rowNames[keyName], value, ...look };
  }
}

/**
 * Tells whether a row repeats another one: both have the same label and, if the row shows an amount, the same value.
 */
function repeats(row: DetailRow, other: DetailRow): boolean {
  const isOtherAmount = amountFields.includes(row.field ?? '') && row.value !== other.value;
  return Boolean(row.label) && row.label === other.label && !isOtherAmount;
}

function fieldOf(data: Fields, name: string): BackendValue | undefined {
  const field = data[name];
  return typeof field === 'object' && field !== null ? field : undefined;
}

/**
 * Looks for `text` among the details of a payment that the back end has sent (`data`), and returns the detail that
 * shows it. If none does, returns a new one with this label and text.
 */
function fieldWith(data: Fields, label: string, text: string): BackendValue {
  const isSame = ({ show, formattedValue }: BackendValue) =>
    show === true && String(formattedValue).toLowerCase() === text.toLowerCase();
  const same = Object.keys(data).find((name) => isSame(fieldOf(data, name) ?? {}));
  return (same && fieldOf(data, same)) || { label, formattedValue: text, show: true };
}

/** Returns a row with the pictures of what a package includes. */
export function includeRow(
  include: NonNullable<OrderDetails['data']>['include'],
  imagePath: string | null | undefined,
): LabelValueRow[] {
  if (!include?.show) return [];
  const images = listOf(include.tags?.imageName).map((name) => `${imagePath ?? ''}/${name}`);
  return [{ id: 'include', label: include.label, value: images }];
}
