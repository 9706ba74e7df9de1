const formats = new Map<string, Intl.DateTimeFormat>();

/** Making a formatter costs far more than using it, and lists date thousands of rows. */
export function dateFormat(options: Intl.DateTimeFormatOptions = {}): Intl.DateTimeFormat {
  // A formatter keeps the time zone that it was made in, and people travel
  const key = JSON.stringify(options) + new Date().getTimezoneOffset();
  let format = formats.get(key);
  if (!format) {
    format = new Intl.DateTimeFormat(undefined, options);
    formats.set(key, format);
  }
  return format;
}
