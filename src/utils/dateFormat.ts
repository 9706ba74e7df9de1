const HOUR = 3_600_000;
const formats = new Map<string, Intl.DateTimeFormat>();

/** Formatters are cached: creating one is far slower than using it, and lists have thousands of dates. */
export function getDateFormat(options: Intl.DateTimeFormatOptions = {}): Intl.DateTimeFormat {
  // A formatter keeps the time zone in which it was created, and people travel
  const key = JSON.stringify(options) + new Date().getTimezoneOffset();
  let format = formats.get(key);
  if (!format) {
    format = new Intl.DateTimeFormat(undefined, options);
    formats.set(key, format);
  }
  return format;
}

/** The time within the last day, the weekday and time within the last week, and otherwise the date. */
export function formatRecentTime(timestamp: number, now = Date.now()): string {
  const date = new Date(timestamp);
  const hours = (now - timestamp) / HOUR;
  const time = { hour: '2-digit', minute: '2-digit' } as const;
  if (hours < 24) return getDateFormat(time).format(date);
  if (hours < 168) return getDateFormat({ weekday: 'short', ...time }).format(date);
  return getDateFormat().format(date);
}

/** The same for a sentence about the past: without its day, a time of yesterday may read as one that is still to come. */
export function formatPastTime(timestamp: number, now = Date.now()): string {
  const isYesterday = timestamp < new Date(now).setHours(0, 0, 0, 0) && now - timestamp < 24 * HOUR;
  return `${isYesterday ? 'yesterday at ' : ''}${formatRecentTime(timestamp, now)}`;
}
