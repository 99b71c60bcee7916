import type { CardLink } from '@core/events/data-events.service';
import { type Money, type Sum, numberIn, readAmount, sumIn } from '@core/format/money';
import { listOf } from '@core/format/values';
import type { BillPaymentOption, CurrentBill } from '@core/records/billing';
import type { PaymentMethodCode } from '@core/names/payments';

export type BillPart = NonNullable<BillPaymentOption['value']>;

/** Reason why a typed amount can't be paid. */
export type AmountError = 'missing' | 'invalid' | 'min' | 'max';

export function optionFor(bill: CurrentBill | undefined, part: BillPart): BillPaymentOption | undefined {
  return listOf(bill?.config?.options?.payment).find(({ value, show }) => value === part && show);
}

/** Returns the smallest and the largest amount that the customer can pay. Undefined unless the back end sends both. */
export function limitsOf(option: BillPaymentOption | undefined, money: Money): readonly [number, number] | undefined {
  const [min, max] = [numberIn(option?.minPayment, money), numberIn(option?.maxPayment, money)];
  return min !== undefined && max !== undefined ? [min, max] : undefined;
}

/** Returns the reason why the customer can't pay the typed amount. Undefined if they can. */
export function amountError(text: string, money: Money, option?: BillPaymentOption): AmountError | undefined {
  if (!text) return 'missing';
  const amount = Number(readAmount(text, money));
  const [min, max] = limitsOf(option, money) ?? [0, Infinity];
  if (!(amount > 0)) return 'invalid';
  if (amount < min) return 'min';
  return amount > max ? 'max' : undefined;
}

/**
 * Returns the amount for a choice: the whole bill, the part that the back end has fixed, or the typed amount. Undefined
 * if that is not a valid amount.
 */
export function amountToPay(
  { data, config }: CurrentBill,
  part: BillPart,
  typed: string,
  money: Money,
): Sum | undefined {
  const debt = sumIn(data?.dueAmount, money);
  if (part === 'total') return positiveSum(debt);
  const option = optionFor({ config }, 'partial');
  if (!option) return undefined;
  if (option.isEditable === false) return positiveSum(sumIn(data?.oldestPendingInvoiceAmount, money, debt?.currency));
  return amountError(typed, money, option) ? undefined : sumIn(readAmount(typed, money), money, debt?.currency);
}

/** Returns an amount only if it is positive. A negative amount is money that the operator owes to the customer. */
const positiveSum = (sum: Sum | undefined): Sum | undefined => (sum && sum.value > 0 ? sum : undefined);

/** Payment that a deep link requests. */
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
