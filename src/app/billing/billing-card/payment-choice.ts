import type { CardLink } from '@core/events/data-events.service';
import { getAmountNumber } from '@core/format/amounts';
import { type Money, readAmount } from '@core/format/money';
import { listOf } from '@core/format/values';
import type { BillPaymentOption, CurrentBill } from '@core/records/billing';
import type { PaymentMethodCode } from '@core/names/payments';

export type BillPart = NonNullable<BillPaymentOption['value']>;

/** What is wrong with a typed amount. */
export type AmountError = 'missing' | 'invalid' | 'min' | 'max';

export function optionFor(bill: CurrentBill | undefined, part: BillPart): BillPaymentOption | undefined {
  return listOf(bill?.config?.options?.payment).find(({ value, show }) => value === part && show);
}

/** Limits count only when both are given. */
export function limitsOf({ minPayment, maxPayment }: BillPaymentOption = {}): readonly [number, number] | undefined {
  const [min, max] = [getAmountNumber(minPayment), getAmountNumber(maxPayment)];
  return min !== null && max !== null ? [min, max] : undefined;
}

/** Of a text as it was typed. */
export function amountError(text: string, money: Money, option?: BillPaymentOption): AmountError | undefined {
  if (!text) return 'missing';
  const amount = Number(readAmount(text, money));
  const [min, max] = limitsOf(option) ?? [0, Infinity];
  if (!(amount > 0)) return 'invalid';
  if (amount < min) return 'min';
  return amount > max ? 'max' : undefined;
}

/**
 * What is paid for a choice: the whole bill, the part that the back end fixed, or the typed one.
 * Nothing while that can't be said.
 */
export function amountToPay(
  bill: CurrentBill,
  part: BillPart,
  typed: string,
  money: Money,
): number | string | undefined {
  if (part === 'total') return owed(bill.data?.dueAmount?.value);
  const option = optionFor(bill, 'partial');
  if (!option) return undefined;
  if (option.isEditable === false) return owed(bill.data?.oldestPendingInvoiceAmount?.value);
  return amountError(typed, money, option) ? undefined : readAmount(typed, money);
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
