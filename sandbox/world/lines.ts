import type { CountryCode } from '@core/names/countries';
import type { UserAccount } from '@core/records/account';
import type { HomeProduct } from '@core/records/consumption';
import { isPlanWord } from '../../src/app/core/names/plan-types';
import type { Card } from './bank';

/**
 * Line or home account in the sandbox, with its balance, packages and bill. Endpoints derive their answers from it, and
 * purchases change it.
 */
export interface Line {
  country: CountryCode;
  account: Omit<UserAccount, 'msisdn'> & { msisdn?: string; displayId: string };
  /** Balance that the line can spend, in the country's currency. */
  balance: number;
  /** Money that the line has borrowed. It can't exceed the credit limit. */
  debt: number;
  creditLimit: number;
  /** Promotional balance, which expires and can't pay every purchase. */
  promotions: { name: string; amount: number; until: Date }[];
  packages: Package[];
  bill?: Bill;
  products: HomeProduct[];
  /** Packages that renew themselves: whenever such a package expires, a stored card buys it again. */
  renewals: Renewal[];
  subscriptions: { id: string; name: string; until: Date }[];
  /** Plan with favourite numbers, which the line calls without limits. */
  favorites?: { id: string; name: string; until: Date; slots: number; numbers: string[] };
  /** Offer to double the next top-up. "active" means that the customer has accepted it. */
  doubleTopUp?: 'offered' | 'active';
  /** Card that pays the account's bills automatically. */
  automaticPaymentCard?: Card;
}

export interface Renewal {
  id: string;
  offerId: string;
  card: Card;
  next: Date;
}

/** Unit in which the contents of a package are counted. "data" stands for megabytes. */
export type Unit = 'data' | 'minutes' | 'messages';

export interface Package {
  name: string;
  unit: Unit;
  total: number;
  left: number;
  unlimited?: boolean;
  /** Icons of the apps in which the package can be used. */
  apps?: string[];
  until: Date;
}

export interface Bill {
  invoiceId: string;
  total: number;
  paid: number;
  dueDate: Date;
  /**
   * Earlier amounts of a bill that has grown. The app may still send one of them to pay the whole bill, and the
   * customer is then charged the current amount.
   */
  formerlyOwed?: number[];
  /** Unpaid part of the previous invoice. If it is set, the customer can pay either this amount or the whole bill. */
  overdue?: number;
  /** First day of the billed month. */
  month: Date;
  /** Earlier invoices, latest first. */
  earlier: EarlierInvoice[];
}

interface EarlierInvoice {
  invoiceId: string;
  month: Date;
  dueDate: Date;
  total: number;
  /** Whether the invoice wasn't paid in time, so that the next bill includes its amount. */
  isCarriedOver?: boolean;
  isFileLost?: boolean;
}

export interface BilledInvoice extends EarlierInvoice {
  /** Unpaid part of the invoice. */
  due: number;
}

export const isMobile = ({ account }: Line): boolean => account.businessUnit === 'mobile';

/** Returns all invoices of the line, latest first. The unpaid parts add up to what the bill asks for. */
export function invoicesOf({ bill }: Line): BilledInvoice[] {
  if (!bill) return [];
  const { invoiceId, month, dueDate, earlier, overdue = 0 } = bill;
  const carried = earlier.filter(({ isCarriedOver }) => isCarriedOver).reduce((sum, { total }) => sum + total, 0);
  return [
    { invoiceId, month, dueDate, total: roundToCents(bill.total - carried), due: roundToCents(owed(bill) - overdue) },
    ...earlier.map((invoice) => ({ ...invoice, due: invoice.isCarriedOver ? overdue : 0 })),
  ];
}

export const owed = (bill: Bill | undefined): number => (bill ? Math.max(0, roundToCents(bill.total - bill.paid)) : 0);

/**
 * Returns the month and due date of the oldest unpaid invoice: the previous one if part of it is overdue, otherwise the
 * latest.
 */
const oldestOf = (bill: Bill): Pick<Bill, 'month' | 'dueDate'> => (bill.overdue && bill.earlier[0]) || bill;

export const dueDateOf = (bill: Bill): Date => oldestOf(bill).dueDate;

/** Formats the billed months, such as "diciembre de 2026" or "noviembre–diciembre de 2026". */
export const periodOf = (bill: Bill): string =>
  new Intl.DateTimeFormat('es', { month: 'long', year: 'numeric' }).formatRange(oldestOf(bill).month, bill.month);

/** Takes money from the balance. Returns false and takes nothing if the balance is too small. */
export function spend(line: Line, amount: number): boolean {
  if (!(amount >= 0) || amount > line.balance) return false;
  line.balance = roundToCents(line.balance - amount);
  return true;
}

/** Adds a purchase to the line's debt. Returns false if the credit limit doesn't allow it. */
export function lend(line: Line, amount: number): boolean {
  if (!(amount > 0) || roundToCents(line.debt + amount) > line.creditLimit) return false;
  line.debt = roundToCents(line.debt + amount);
  return true;
}

export function topUp(line: Line, amount: number): void {
  if (!(amount > 0)) throw new RangeError(`No top-up of ${amount}`);
  line.balance = roundToCents(line.balance + amount);
}

export function addPackage(line: Line, bought: Omit<Package, 'left' | 'until'> & { days: number }): void {
  const { days, ...contents } = bought;
  line.packages.push({ ...contents, left: contents.total, until: inDays(days) });
}

/** Pays the bill in full or in part. Returns false if the amount exceeds what is owed. */
export function payBill(line: Line, amount: number): boolean {
  if (!line.bill || !(amount > 0) || amount > owed(line.bill)) return false;
  line.bill.paid = roundToCents(line.bill.paid + amount);
  if (line.bill.overdue) line.bill.overdue = Math.max(0, roundToCents(line.bill.overdue - amount));
  return true;
}

/** Adds an amount to an unpaid bill. */
export function growBill(bill: Bill | undefined, amount: number): void {
  if (!bill || !owed(bill)) return;
  bill.formerlyOwed = [...(bill.formerlyOwed ?? []), owed(bill)];
  bill.total = roundToCents(bill.total + amount);
}

/** Adds a purchase to the bill. Returns false if the line has no bill. */
export function chargeToBill({ bill }: Line, amount: number): boolean {
  if (!bill || !(amount > 0)) return false;
  bill.total = roundToCents(bill.total + amount);
  return true;
}

export function inDays(days: number): Date {
  const date = new Date();
  date.setDate(date.getDate() + days);
  return date;
}

export const roundToCents = (amount: number): number => Math.round(amount * 100) / 100;

export type Plan = 'prepaid' | 'postpaid' | 'hybrid' | 'home' | 'temp';

/** Returns the kind of plan of an account. The account's template and payment methods depend on it. */
export function planOf({ billingType }: UserAccount): Plan {
  if (billingType === 'temp') return 'temp';
  return (['hybrid', 'prepaid', 'postpaid'] as const).find((plan) => isPlanWord(plan, billingType)) ?? 'home';
}
