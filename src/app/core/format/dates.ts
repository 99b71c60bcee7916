/**
 * Writes a date in the format ISO 8601, in local time with its offset from UTC. Returns an empty text if the value is
 * not a date.
 */
export function getFormattedDate(value: Date | number | string): string {
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return '';
  const offset = -date.getTimezoneOffset();
  const local = new Date(date.getTime() + offset * 60_000).toISOString().slice(0, 19);
  const twoDigits = (part: number) => String(Math.floor(part)).padStart(2, '0');
  const size = Math.abs(offset);
  return `${local}${offset < 0 ? '-' : '+'}${twoDigits(size / 60)}:${twoDigits(size % 60)}`;
}

/** Writes a day as "31 dic". */
export const dayText = (date: Date): string => date.toLocaleDateString('es-ES', { day: '2-digit', month: 'short' });

/** Writes the day of a past moment. Returns an empty text if it is today. */
export const dayBeforeToday = (moment: Date): string =>
  moment.toDateString() === new Date().toDateString() ? '' : dayText(moment);
