import type { Invoice } from '@core/records/billing';

export interface Month {
  /** Year and month, such as "2026-03". In alphabetical order, the earliest month comes first. */
  key: string;
  /** Month for the screen, such as "marzo 2026". */
  label: string;
}

/** Returns the month in which the invoice's billing period ends. */
function monthOf(invoice: Invoice): string | undefined {
  return /^\d{4}-(0[1-9]|1[0-2])/.exec(String(invoice.billingCycle?.value?.endDateTime ?? ''))?.[0];
}

/** Returns the months that have invoices, in order. */
export function monthsOf(invoices: readonly Invoice[]): Month[] {
  const keys = new Set(invoices.map(monthOf).filter((key) => key !== undefined));
  return [...keys].sort().map((key) => ({ key, label: labelOf(key) }));
}

/**
 * Returns the invoices from one month to another, inclusive. Without months, returns all invoices, even those without a
 * date.
 */
export function invoicesWithin(invoices: readonly Invoice[], from?: string, to?: string): readonly Invoice[] {
  if (!from && !to) return invoices;
  return invoices.filter((invoice) => {
    const month = monthOf(invoice);
    return month && (!from || month >= from) && (!to || month <= to);
  });
}

function labelOf(key: string): string {
  const [year, month] = key.split('-').map(Number);
  return `${new Date(year, month - 1).toLocaleDateString('es', { month: 'long' })} ${year}`;
}
