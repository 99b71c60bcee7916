import type { CountryCode } from '@core/names/countries';
import type { UserAccount } from '@core/records/account';
import type { HomeProduct } from '@core/records/consumption';
import { isPlanWord } from '../../src/app/core/names/plan-types';
import type { Card } from './bank';

/** A line or home account with all that it holds. Reading endpoints derive from it, purchases change it. */
export interface Line {
  country: CountryCode;
  account: Omit<UserAccount, 'msisdn'> & { msisdn?: string; displayId: string };
  /** Money to spend, in the country's currency. */
  balance: number;
  /** What it borrowed, and how much it may owe in all. */
  debt: number;
  creditLimit: number;
  /** Money that only some purchases may use, and that ends. */
  promotions: { name: string; amount: number; until: Date }[];
  packages: Package[];
  bill?: Bill;
  products: HomeProduct[];
  /** Packages that a card pays again whenever they end. */
  renewals: Renewal[];
  subscriptions: { id: string; name: string; until: Date }[];
  /** Numbers that it calls without limits, with a plan of their own. */
  favorites?: { id: string; name: string; until: Date; slots: number; numbers: string[] };
  /** Its next top-up can be, or will be, worth twice what it costs. */
  doubleTopUp?: 'offered' | 'active';
  /** Pays later bills by itself. */
  paysAutomatically?: Card;
}

export interface Renewal {
  id: string;
  offerId: string;
  card: Card;
  next: Date;
}

/** Data is counted in MB, the others in minutes and messages. */
export type Unit = 'data' | 'minutes' | 'messages';

export interface Package {
  name: string;
  unit: Unit;
  total: number;
  left: number;
  unlimited?: boolean;
  /** Icons of the applications that it covers. */
  apps?: string[];
  until: Date;
}

export interface Bill {
  invoiceId: string;
  total: number;
  paid: number;
  dueDate: Date;
  /** What was owed before more was put on it. Who pays one of these sums in full pays what is owed now. */
  formerlyOwed?: number[];
  /** The unpaid rest of the invoice before. Then a part payment pays just that. */
  overdue?: number;
  /** Its month's first day. */
  month: Date;
  /** The invoices before it, the latest first. */
  earlier: EarlierInvoice[];
}

interface EarlierInvoice {
  invoiceId: string;
  month: Date;
  dueDate: Date;
  total: number;
  /** It wasn't paid in time, so the next bill has it in its total. */
  isCarriedOver?: boolean;
  isFileLost?: boolean;
}

export interface BilledInvoice extends EarlierInvoice {
  /** What is still unpaid of it. */
  due: number;
}

export const isMobile = ({ account }: Line): boolean => account.businessUnit === 'mobile';

/** All invoices of the line, the latest first. What they have due is what the bill has. */
export function invoicesOf({ bill }: Line): BilledInvoice[] {
  if (!bill) return [];
  const { invoiceId, month, dueDate, earlier, overdue = 0 } = bill;
  const carried = earlier.filter(({ isCarriedOver }) => isCarriedOver).reduce((sum, { total }) => sum + total, 0);
  return [
    { invoiceId, month, dueDate, total: cents(bill.total - carried), due: cents(owed(bill) - overdue) },
    ...earlier.map((invoice) => ({ ...invoice, due: invoice.isCarriedOver ? overdue : 0 })),
  ];
}

export const owed = (bill: Bill | undefined): number => (bill ? Math.max(0, cents(bill.total - bill.paid)) : 0);

/** The oldest invoice that the bill still asks for: one that is overdue, or its own. */
const oldestOf = (bill: Bill): Pick<Bill, 'month' | 'dueDate'> => (bill.overdue && bill.earlier[0]) || bill;

export const dueDateOf = (bill: Bill): Date => oldestOf(bill).dueDate;

/** "diciembre de 2026", "noviembre–diciembre de 2026" */
export const periodOf = (bill: Bill): string =>
  new Intl.DateTimeFormat('es', { month: 'long', year: 'numeric' }).formatRange(oldestOf(bill).month, bill.month);

/** Takes money from the balance; false, and nothing taken, when there is too little. */
export function spend(line: Line, amount: number): boolean {
  if (!(amount >= 0) || amount > line.balance) return false;
  line.balance = cents(line.balance - amount);
  return true;
}

/** Puts a purchase on the line's debt; false when it may not owe that much. */
export function lend(line: Line, amount: number): boolean {
  if (!(amount > 0) || cents(line.debt + amount) > line.creditLimit) return false;
  line.debt = cents(line.debt + amount);
  return true;
}

export function topUp(line: Line, amount: number): void {
  if (!(amount > 0)) throw new RangeError(`No top-up of ${amount}`);
  line.balance = cents(line.balance + amount);
}

export function addPackage(line: Line, bought: Omit<Package, 'left' | 'until'> & { days: number }): void {
  const { days, ...contents } = bought;
  line.packages.push({ ...contents, left: contents.total, until: inDays(days) });
}

/** Pays the bill in full or in part; more than is owed is refused. */
export function payBill(line: Line, amount: number): boolean {
  if (!line.bill || !(amount > 0) || amount > owed(line.bill)) return false;
  line.bill.paid = cents(line.bill.paid + amount);
  if (line.bill.overdue) line.bill.overdue = Math.max(0, cents(line.bill.overdue - amount));
  return true;
}

/** Puts more on a bill that isn't paid. */
export function growBill(bill: Bill | undefined, amount: number): void {
  if (!bill || !owed(bill)) return;
  bill.formerlyOwed = [...(bill.formerlyOwed ?? []), owed(bill)];
  bill.total = cents(bill.total + amount);
}

/** Puts a purchase on the bill; false when the line has none. */
export function chargeToBill({ bill }: Line, amount: number): boolean {
  if (!bill || !(amount > 0)) return false;
  bill.total = cents(bill.total + amount);
  return true;
}

export function inDays(days: number): Date {
  const date = new Date();
  date.setDate(date.getDate() + days);
  return date;
}

export const cents = (amount: number): number => Math.round(amount * 100) / 100;

export type Plan = 'prepaid' | 'postpaid' | 'hybrid' | 'home' | 'temp';

/** The kind by which the app asks for an account's template. */
export function planOf({ billingType }: UserAccount): Plan {
  if (billingType === 'temp') return 'temp';
  return (['hybrid', 'prepaid', 'postpaid'] as const).find((plan) => isPlanWord(plan, billingType)) ?? 'home';
}
