const formats = new Map<string, Intl.NumberFormat>();

/** Formatters are cached: creating one is far slower than using it, and lists have thousands of numbers. */
export function getNumberFormat(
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
 * Formats an amount with more digits than a double can hold. On phones `Intl` accepts only doubles, so a power of ten
 * of the same length is formatted first, and its digits are then replaced by those of the amount.
 */
export function formatExactly(
  amount: bigint,
  decimals: number,
  fraction: { minimum: number; maximum: number },
  locale: string,
): string {
  const { sign, whole, rest } = roundDecimal(amount, decimals, fraction);
  const powerOfTen = Number(`1e${whole.length - 1}`); // `10 ** n` is inexact in some engines
  const places = rest ? 1 : 0; // one digit, which is replaced by the whole fraction: that may be longer than formatters allow
  const template = getNumberFormat(locale, {
    minimumFractionDigits: places,
    maximumFractionDigits: places,
  }).format(sign * powerOfTen);

  const zero = getNumberFormat(locale).format(0).codePointAt(0)!;
  const inLocale = (digits: string) =>
    Array.from(digits, (digit) => String.fromCodePoint(zero + Number(digit))).join('');
  const digits = [...whole, rest].values();
  return Array.from(template, (character) => {
    const isDigit = [zero, zero + 1].includes(character.codePointAt(0)!);
    return isDigit ? inLocale(digits.next().value!) : character;
  }).join('');
}

function roundDecimal(
  amount: bigint,
  decimals: number,
  fraction: { minimum: number; maximum: number },
) {
  const magnitude = amount < 0n ? -amount : amount;
  const unit = 10n ** BigInt(Math.max(decimals - fraction.maximum, 0));
  const restLength = Math.min(decimals, fraction.maximum);
  const rounded = ((magnitude + unit / 2n) / unit).toString().padStart(restLength + 1, '0');
  const wholeLength = rounded.length - restLength;
  const rest = rounded.slice(wholeLength).replace(/0+$/, '').padEnd(fraction.minimum, '0');
  return { sign: amount < 0n ? -1 : 1, whole: rounded.slice(0, wholeLength), rest };
}
