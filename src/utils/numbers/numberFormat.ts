const formats = new Map<string, Intl.NumberFormat>();

/** Making a formatter costs far more than using it, and lists format thousands of numbers. */
export function numberFormat(
  locale: string,
  options: Intl.NumberFormatOptions = {},
): Intl.NumberFormat {
  const key = locale + JSON.stringify(options);
  let format = formats.get(key);
  if (!format) {
    format = new Intl.NumberFormat(locale, options);
    formats.set(key, format);
  }
  return format;
}

/**
 * Writes an amount with more digits than a double holds. Phones' formatters take only doubles, so
 * one writes a power of ten of the same length, and the amount's own digits take the place of its.
 */
export function formatExactly(
  amount: bigint,
  decimals: number,
  fraction: { minimum: number; maximum: number },
  locale: string,
): string {
  const { sign, whole, rest } = roundDecimal(amount, decimals, fraction);
  const powerOfTen = Number(`1e${whole.length - 1}`); // engines compute large powers inexactly
  const places = rest ? 1 : 0; // one for the whole fraction, which may be longer than formatters allow
  const template = numberFormat(locale, {
    minimumFractionDigits: places,
    maximumFractionDigits: places,
  }).format(sign * powerOfTen);

  const zero = numberFormat(locale).format(0).codePointAt(0)!;
  const inLocale = (digits: string) =>
    Array.from(digits, (digit) => String.fromCodePoint(zero + Number(digit))).join('');
  const pieces = [...whole, rest].values();
  return Array.from(template, (character) => {
    const isDigit = [zero, zero + 1].includes(character.codePointAt(0)!);
    return isDigit ? inLocale(pieces.next().value!) : character;
  }).join('');
}

function roundDecimal(
  amount: bigint,
  decimals: number,
  fraction: { minimum: number; maximum: number },
) {
  const size = amount < 0n ? -amount : amount;
  const unit = 10n ** BigInt(Math.max(decimals - fraction.maximum, 0));
  const restLength = Math.min(decimals, fraction.maximum);
  const rounded = ((size + unit / 2n) / unit).toString().padStart(restLength + 1, '0');
  const wholeLength = rounded.length - restLength;
  const rest = rounded.slice(wholeLength).replace(/0+$/, '').padEnd(fraction.minimum, '0');
  return { sign: amount < 0n ? -1 : 1, whole: rounded.slice(0, wholeLength), rest };
}
