import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { moneyOf, numberIn, sumIn } from '@core/format/money';
import { getCurrentData, listOf } from '@core/format/values';
import { type FollowedPayment, type Payment, isPurchase } from '@core/payment/payment';
import { PaidSubjectService } from '@core/purchases/paid-subject.service';
import type { BackendValue } from '@core/records/backend';
import type { OrderDetails } from '@core/records/orders';
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import { rowNames } from './row-names';

export interface DetailField extends Pick<LabelValueRow, 'canShowDataWithMoreOption' | 'moreButtonLabel'> {
  keyName: string;
  /** The value stands in another record than the label, or under another name there. */
  currentDataObj?: object;
  currentDataAltKey?: string;
  /** Another line that the row names in place of its value. */
  thirdPartyAccountNumber?: string;
}

type Fields = Readonly<Record<string, unknown>>;

/** A row of a back-end field, by whose name it is known. */
export interface DetailRow extends LabelValueRow {
  field?: string;
}

/** What nobody pays without having read it: what, for whom, and how much. */
const productFields = ['detail', 'description', 'offerName', 'purchaseDetail'];
const kindFields = ['productType', 'transactionType'];
const amountFields = ['amount', 'dueAmount', 'invoiceAmount', 'loanAmount', 'transferAmount', 'totalTransferAmount'];
const lineFields = ['accountNumber', 'msisdn', 'targetAccountNumber', 'targetMsisdn'];
const accountFields = ['accountId', 'acountNumber', 'accountToEnroll'];
const isMoney = /(amount|fee|balance)$/i;
const isNeeded = (field: string) => amountFields.includes(field) || lineFields.includes(field);

/** Rows of what is paid, from the back end's fields: the choice of the method and the check of the data list them. */
@Injectable({ providedIn: 'root' })
export class DetailRowsService {
  private readonly accounts = inject(AccountsService);
  private readonly country = inject(CountryService);
  private readonly money = moneyOf[this.country.countryCode];
  private readonly subjects = inject(PaidSubjectService);
  private readonly translate = inject(TranslateService);

  /**
   * A row for each field that is shown; no label stands twice, unless that hides an amount. The kind of product and
   * the account get a row of their own making where the back end sends none.
   */
  rowsOf(
    data: object | null | undefined,
    fields: readonly (DetailField | string)[],
    isAutoPayment = false,
  ): DetailRow[] {
    const rows: DetailRow[] = [];
    const source = (data ?? {}) as Fields;
    for (const field of fields) {
      const detail = typeof field === 'string' ? { keyName: field } : field;
      const isOwn = detail.keyName === 'productType' || detail.keyName === 'accountId';
      const row = isOwn ? this.ownRow(source, detail, isAutoPayment) : this.shownRow(source, detail);
      if (row && !rows.some((other) => repeats(row, other))) rows.push(row);
    }
    return rows;
  }

  /**
   * For every page from which something can be paid: what the back end lists of it, and of the record that is sent all
   * that the list lacks or has otherwise.
   */
  paidRowsOf(
    payment: Payment | FollowedPayment,
    data: object | null | undefined,
    fields: readonly (DetailField | string)[],
    isAutoPayment = false,
  ): DetailRow[] {
    const { product, receiver, buyer, cost, formerCost } = this.subjects.of(payment);
    const rows = this.rowsOf(data, fields, isAutoPayment);
    const isListed = (alike: readonly string[], isRight: (row: DetailRow) => boolean = () => true) =>
      rows.some((row) => row.value && alike.includes(row.field ?? '') && isRight(row));
    const add = (field: string, value: string | undefined, label = rowNames[field]) => {
      if (value) rows.push({ field, label, value });
    };
    const isBought = isPurchase(payment) || payment.paymentFlowName === 'autoPacks';
    if (product && !isListed(isBought ? productFields : [...productFields, ...kindFields])) {
      const field = 'packageInfo' in payment ? 'offerName' : 'product';
      rows.unshift({ field, label: rowNames[field], value: product });
    }
    const isReceiver = ({ value }: DetailRow) => !isBought || isSameNumber(String(value), receiver);
    const areSeveral = payment.paymentFlowName === 'factura' && payment.invoices;
    if (areSeveral && !isListed(['invoiceId'])) add('invoiceId', receiver);
    else if (!areSeveral && !isListed([...lineFields, ...accountFields], isReceiver)) add('msisdn', receiver);
    add('buyer', buyer);
    const isCost = ({ value }: DetailRow) => numberIn(value, this.money) === cost?.value;
    if (cost?.value && !isListed(amountFields, isCost)) {
      add('amount', cost.text, isListed(amountFields) ? 'Pagas ahora:' : undefined);
    }
    add('formerCost', formerCost && `antes ${formerCost.text}`);
    return rows;
  }

  /** The line that gets it stands between the product and its price; back ends have two names for it. */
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

  private shownRow(data: Fields, field: DetailField): DetailRow | undefined {
    const show = fieldOf(data, field.keyName)?.show;
    if (show) return this.rowOf(data, field);
    const row = show !== false && isNeeded(field.keyName) ? this.rowOf(data, field) : undefined;
    return row?.value ? row : undefined;
  }

  private rowOf(data: Fields, field: DetailField): DetailRow {
    const { keyName, currentDataObj, currentDataAltKey, thirdPartyAccountNumber, ...look } = field;
    const source = (currentDataObj ?? data) as Fields;
    const sum = isMoney.test(keyName)
      ? sumIn(source[keyName] ?? source[currentDataAltKey ?? ''], this.money)
      : undefined;
    const value = thirdPartyAccountNumber
      ? this.country.getClippedAccountNum(thirdPartyAccountNumber)
      : (sum?.text ?? String(getCurrentData(source, keyName, currentDataAltKey)));
    return { field: keyName, label: fieldOf(data, keyName)?.label || rowNames[keyName], value, ...look };
  }

  private ownRow(data: Fields, field: DetailField, isAutoPayment: boolean): DetailRow | undefined {
    const known = fieldOf(data, field.keyName);
    if ('productType' in data) return known && this.rowOf(data, field);

    const isProduct = field.keyName === 'productType';
    const productKey = `BILLPAY.PRODUCT_DETAILS${isAutoPayment ? '_AUTOPAY' : ''}_VALUE`;
    const number = this.accounts.getSubscriberId(this.accounts.selectedAccountNumber());
    const value = isProduct ? productKey : this.country.getClippedAccountNum(number);
    const text = isProduct ? this.translate.instant(productKey) : value;

    // The same may stand there under another name.
    const same = Object.keys(data).find((name) => {
      const { show, formattedValue } = fieldOf(data, name) ?? {};
      return show && String(formattedValue).toLowerCase() === String(text).toLowerCase();
    });
    if (same) return this.rowOf(data, { ...field, keyName: same });
    if (known?.show !== undefined) return undefined;
    // The table of Costa Rica has no key for the line's label.
    return {
      field: field.keyName,
      label: isProduct ? 'BILLPAY.PRODUCT_DETAILS' : 'Número de línea:',
      value,
      isLabelTransRequired: true,
      isValueTransRequired: isProduct,
    };
  }
}

/** Back ends write the same number with a zero or a prefix before it, or with signs in it. */
function isSameNumber(told: string, number = ''): boolean {
  const [one, other] = [told, number].map((text) => text.replace(/\D/g, ''));
  return one !== '' && (one.endsWith(other) || other.endsWith(one));
}

/** A field without a name of any kind is like no other. */
function repeats(row: DetailRow, other: DetailRow): boolean {
  const isOtherAmount = amountFields.includes(row.field ?? '') && row.value !== other.value;
  return Boolean(row.label) && row.label === other.label && !isOtherAmount;
}

function fieldOf(data: Fields, name: string): BackendValue | undefined {
  const field = data[name];
  return typeof field === 'object' && field !== null ? field : undefined;
}

/** The images of what a package includes. */
export function includeRow(
  include: NonNullable<OrderDetails['data']>['include'],
  imagePath: string | null | undefined,
): LabelValueRow[] {
  if (!include?.show) return [];
  const images = listOf(include.tags?.imageName).map((name) => `${imagePath ?? ''}/${name}`);
  return [{ id: 'include', label: include.label, value: images }];
}
