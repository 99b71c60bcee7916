import type { CardLink } from '@core/events/data-events.service';
import { getAmountNumber } from '@core/format/amounts';
import { listOf } from '@core/format/values';
import type { BillPaymentOption, CurrentBill } from '@core/records/billing';
import type { PaymentMethodCode } from '@core/names/payments';

export type BillPart = NonNullable<BillPaymentOption['value']>;

/** What is wrong with a typed amount. */
export type AmountError = 'missing' | 'invalid' | 'min' | 'max';

export function optionFor(bill: CurrentBill | undefined, part: BillPart): BillPaymentOption | undefined {
  return listOf(bill?.config?.options?.payment).find(({ value, show }) => value === part && show);
}

/** Typed with a point or a comma, in whole cents. Limits count only when both are given. */
export function amountError(
  text: string,
  { minPayment, maxPayment }: Pick<BillPaymentOption, 'minPayment' | 'maxPayment'> = {},
): AmountError | undefined {
  if (!text.trim()) return 'missing';
  if (!/^\d+([.,]\d{1,2})?$/.test(text.trim())) return 'invalid';
  const amount = Number(amountOf(text));
  const [min, max] = [getAmountNumber(minPayment), getAmountNumber(maxPayment)];
  if (min !== null && max !== null) {
    if (amount < min) return 'min';
    if (amount > max) return 'max';
  }
  return amount > 0 ? undefined : 'invalid';
}

/** The text as requests carry it. */
export function amountOf(text: string): string {
  return text.trim().replace(',', '.');
}

/**
 * What is paid for a choice: the whole bill, the part that the back end fixed, or the typed one.
 * Nothing while that can't be said.
 */
export function amountToPay(bill: CurrentBill, part: BillPart, typed: string): number | string | undefined {
  if (part === 'total') return owed(bill.data?.dueAmount?.value);
  const option = optionFor(bill, 'partial');
  if (!option) return undefined;
  if (option.isEditable === false) return owed(bill.data?.oldestPendingInvoiceAmount?.value);
  return amountError(typed, option) ? undefined : amountOf(typed);
}

/** A negative amount is the customer's credit. */
function owed(amount: number | string | null | undefined): number | string | undefined {
  return amount && (getAmountNumber(amount) ?? 0) > 0 ? amount : undefined;
}

/** What a link from outside asks for. */
export interface PaymentLink {
  part: BillPart;
  amount: string;
  method?: PaymentMethodCode;
}

export function paymentLinkOf({ amount, enteredAmount, selectedPaymentMethodName }: CardLink['state']): PaymentLink {
  return {
    part: amount === 'partial' ? 'partial' : 'total',
    amount: enteredAmount ?? '',
    method: selectedPaymentMethodName,
  };
}
