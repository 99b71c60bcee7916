import type { UsageRecord } from '@core/records/consumption';

export interface UsageFilter {
  eventType?: string | null;
  /** The first and the last day, written year first; an empty one is no bound. */
  start?: string;
  end?: string;
}

/** The day of a date that may carry a time; empty for what is none. */
export function dayOf(date: string | null | undefined): string {
  return /^\d{4}-\d\d-\d\d/.exec(date ?? '')?.[0] ?? '';
}

/** "01 dic"; a dash for no day. */
export function shortDay(day: string): string {
  if (!day) return '—';
  return new Date(`${day}T00:00`).toLocaleDateString('es-ES', { day: '2-digit', month: 'short' });
}

export function filterData(records: UsageRecord[], { eventType, start, end }: UsageFilter): UsageRecord[] {
  return records.filter((record) => {
    const day = dayOf(record.dateTimeStart?.value);
    return (!eventType || record.eventType === eventType) && (!start || day >= start) && (!end || (day && day <= end));
  });
}
