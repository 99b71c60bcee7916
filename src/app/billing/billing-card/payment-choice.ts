import type { CardLink } from '@core/events/data-events.service';
import { type Money, type Sum, numberIn, readAmount, sumIn } from '@core/format/money';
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
export function limitsOf(option: BillPaymentOption | undefined, money: Money): readonly [number, number] | undefined {
  const [min, max] = [numberIn(option?.minPayment, money), numberIn(option?.maxPayment, money)];
  return min !== undefined && max !== undefined ? [min, max] : undefined;
}

/** Of a text as it was typed. */
export function amountError(text: string, money: Money, option?: BillPaymentOption): AmountError | undefined {
  if (!text) return 'missing';
  const amount = Number(readAmount(text, money));
  const [min, max] = limitsOf(option, money) ?? [0, Infinity];
  if (!(amount > 0)) return 'invalid';
  if (amount < min) return 'min';
  return amount > max ? 'max' : undefined;
}

/**
 * What is paid for a choice: the whole bill, the part that the back end fixed, or the typed one.
 * Nothing while that can't be said.
 */
export function amountToPay(
  { data, config }: CurrentBill,
  part: BillPart,
  typed: string,
  money: Money,
): Sum | undefined {
  const debt = sumIn(data?.dueAmount, money);
  if (part === 'total') return owed(debt);
  const option = optionFor({ config }, 'partial');
  if (!option) return undefined;
  if (option.isEditable === false) return owed(sumIn(data?.oldestPendingInvoiceAmount, money, debt?.currency));
  return amountError(typed, money, option) ? undefined : sumIn(readAmount(typed, money), money, debt?.currency);
}

/** A negative amount is the customer's credit. */
const owed = (sum: Sum | undefined): Sum | undefined => (sum && sum.value > 0 ? sum : undefined);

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
