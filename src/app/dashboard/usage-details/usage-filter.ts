import { dayText } from '@core/format/dates';
import type { UsageRecord } from '@core/records/consumption';

export interface UsageFilter {
  eventType?: string | null;
  /** First and last day, written as "2024-12-31". An empty text sets no limit. */
  start?: string;
  end?: string;
}

/** Returns a date without its time, such as "2024-12-31". Empty if the text is not a date. */
export function dayOf(date: string | null | undefined): string {
  return /^\d{4}-\d\d-\d\d/.exec(date ?? '')?.[0] ?? '';
}

/** Writes the date "2024-12-01" as "01 dic", and an empty text as a dash. */
export function shortDay(day: string): string {
  return day ? dayText(new Date(`${day}T00:00`)) : '—';
}

export function filterData(records: UsageRecord[], { eventType, start, end }: UsageFilter): UsageRecord[] {
  return records.filter((record) => {
    const day = dayOf(record.dateTimeStart?.value);
    return (!eventType || record.eventType === eventType) && (!start || day >= start) && (!end || (day && day <= end));
  });
}
