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
