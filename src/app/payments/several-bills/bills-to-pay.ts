import type { Properties } from '@core/analytics/track-records';
import { moneyOf, moneyText, sumIn } from '@core/format/money';
import { listOf } from '@core/format/values';
import type { BackendValue } from '@core/records/backend';
import type { OpenBills, PaidTogether } from '@core/records/billing';

/** Colombian currency, because only customers in Colombia can pay several bills together. */
const pesos = moneyOf.CO;

export type BillKind = keyof PaidTogether;

/** Unpaid bill that can be paid together with others. */
export interface BillToPay {
  /** Element id of the checkbox that selects the bill. */
  readonly id: string;
  readonly kind: BillKind;
  readonly invoiceId: string;
  /** Number of the contract or line, for the analytics events. */
  readonly reportedId: unknown;
  /** Amount in whole pesos. Centavos are neither shown nor paid. */
  readonly amount: number;
  /** Whether the customer has to pay the bill, and can't deselect it. */
  readonly isRequired: boolean;
  /** Address of a home account, or plan of a mobile line. */
  readonly description?: string;
  readonly account?: string;
  readonly amountText?: string;
  readonly dueDate?: BackendValue<string> | null;
  readonly isOverdue: boolean;
}

/**
 * Lists the bills that can be paid together. Bills without an id or an amount are left out, because they can't be
 * ordered.
 */
export function billsToPay({ data }: OpenBills, kind: BillKind): BillToPay[] {
  const bills =
    kind === 'home'
      ? listOf(data?.home).map((bill) => ({
          ...bill,
          description: bill.address,
          account: bill.billingAccountId,
          reportedId: bill.invoiceId?.value,
        }))
      : listOf(data?.mobile).map((bill) => ({
          ...bill,
          description: bill.billingType,
          account: bill.targetMsisdn,
          reportedId: bill.targetMsisdn?.value,
        }));
  return bills
    .map(({ selected, invoiceId, dueAmount, dueDate, description, account, reportedId }, index) => ({
      id: `${kind}Payment${index}`,
      kind,
      isOffered: selected?.value === true,
      isRequired: selected?.show === false,
      invoiceId: String(invoiceId?.formattedValue ?? invoiceId?.value ?? ''),
      reportedId,
      amount: Math.trunc(sumIn(dueAmount, pesos)?.value ?? 0),
      description: shownText(description),
      account: shownText(account),
      amountText: dueAmount?.show ? sumIn(dueAmount, pesos)?.text : undefined,
      dueDate: dueDate?.show ? dueDate : undefined,
      isOverdue: isPast(dueDate?.formattedValue),
    }))
    .filter(({ isOffered, invoiceId, amount }) => isOffered && invoiceId && amount > 0);
}

export const totalOf = (bills: readonly BillToPay[]): number => bills.reduce((sum, { amount }) => sum + amount, 0);

export const inPesos = (amount: number): string => moneyText(amount, pesos);

/**
 * Returns the ids of the selected bills as a request for payment needs them: separately for home accounts and mobile
 * lines.
 */
export function paidTogether(bills: readonly BillToPay[]): PaidTogether {
  const idsOf = (kind: BillKind) => ofKind(bills, kind).map(({ invoiceId }) => invoiceId);
  return { home: idsOf('home'), mobile: idsOf('mobile') };
}

/** Returns the properties of the selected bills for the analytics events. */
export function reportOf(bills: readonly BillToPay[]): Properties {
  const contracts = ofKind(bills, 'home').map(({ reportedId }) => reportedId);
  const lines = ofKind(bills, 'mobile').map(({ reportedId }) => reportedId);
  return {
    invoice_amount: totalOf(bills),
    ...(contracts.length && { selected_contract_id: contracts }),
    ...(lines.length && { selected_msisdn: lines }),
  };
}

const ofKind = (bills: readonly BillToPay[], kind: BillKind) => bills.filter((bill) => bill.kind === kind);

/** Tells whether a day is before today. The back end writes it as "31/12/2026" or "2026-12-31". */
function isPast(day: string | null | undefined): boolean {
  const parts = /^(\d{1,4})[/-](\d{1,2})[/-](\d{1,4})/.exec(day ?? '')?.slice(1) ?? [];
  const [year, month, date] = (parts[0]?.length === 4 ? parts : parts.reverse()).map(Number);
  return new Date(year, month - 1, date + 1) <= new Date();
}

function shownText(field: BackendValue | null | undefined): string | undefined {
  return field?.show ? String(field.formattedValue ?? field.value ?? '') : undefined;
}
