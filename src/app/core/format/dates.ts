const englishMonths: Record<string, string> = { Ene: 'Jan', Abr: 'Apr', Ago: 'Aug', Dic: 'Dec' };

/** Day first, as the back ends write it, to month first; any other form gives nothing. */
export function convertToEnglish(date: string): string | undefined {
  const [, day, month, year] = /^(\d\d).(\d\d|\p{L}{3}).(\d{4})$/u.exec(date) ?? [];
  return day && `${englishMonths[month] ?? month} ${day} ${year}`;
}

/** ISO 8601 in local time, with its offset. Empty for what is no date. */
export function getFormattedDate(value: Date | number | string): string {
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return '';
  const offset = -date.getTimezoneOffset();
  const local = new Date(date.getTime() + offset * 60_000).toISOString().slice(0, 19);
  const twoDigits = (part: number) => String(Math.floor(part)).padStart(2, '0');
  const size = Math.abs(offset);
  return `${local}${offset < 0 ? '-' : '+'}${twoDigits(size / 60)}:${twoDigits(size % 60)}`;
}

/** YYYYMMDDHH in a time zone. */
export function dateWithHour(date: Date, timeZone: string): string {
  // Sweden writes dates in this order.
  const format = new Intl.DateTimeFormat('sv-SE', {
    timeZone,
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    hourCycle: 'h23',
  });
  return format.format(date).replace(/\D/g, '');
}
