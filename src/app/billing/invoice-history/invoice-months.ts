import type { Invoice } from '@core/records/billing';

export interface Month {
  /** "2026-03": sorts as a text. */
  key: string;
  /** "marzo 2026" */
  label: string;
}

/** The month in which the invoice's period ends names it. */
function monthOf(invoice: Invoice): string | undefined {
  return /^\d{4}-(0[1-9]|1[0-2])/.exec(String(invoice.billingCycle?.value?.endDateTime ?? ''))?.[0];
}

/** The months that have invoices, in order. */
export function monthsOf(invoices: readonly Invoice[]): Month[] {
  const keys = new Set(invoices.map(monthOf).filter((key) => key !== undefined));
  return [...keys].sort().map((key) => ({ key, label: labelOf(key) }));
}

/** From one month to another, both included; without a bound, all. */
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
