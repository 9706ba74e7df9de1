import { formatExactly, numberFormat } from './numberFormat';

export interface FormatNumberOptions {
  /** A fixed largest number of fraction digits, instead of the one that follows the value's size. */
  decimals?: number;
  locale?: string;
  showTrailingZeros?: boolean;
  minDecimals?: number;
  maxDecimals?: number;
  compact?: boolean;
}

export interface FormatCurrencyOptions {
  locale?: string;
  currency?: string;
  showCurrencySymbol?: boolean;
  compact?: boolean;
}

type Amount = bigint | number;

const NATIVE_DECIMALS = 6;
/** Not every formatter writes more, and the maker of a token may give it 255. */
const MOST_FRACTION_DIGITS = 20;

let readLocaleSetting: () => string | null | undefined = () => undefined;

/** Says where the user's choice of number format is kept; without one the device's locale applies. */
export function setLocaleSource(read: () => string | null | undefined): void {
  readLocaleSetting = read;
}

export function resolveLocale(locale?: string | null): string {
  return locale || getLocaleOverride() || getUserLocale() || 'en-US';
}

function getLocaleOverride(): string | undefined {
  try {
    const setting = readLocaleSetting();
    return setting && setting !== 'system' ? setting : undefined;
  } catch {
    return undefined;
  }
}

let userLocale: string | undefined;

/** Asking costs more than formatting does, and lists ask for each of their numbers. */
export function getUserLocale(): string {
  // The formatter for dates knows it as well, but takes as long again to load
  return (userLocale ??= new Intl.NumberFormat().resolvedOptions().locale);
}

/** An amount of a network's own coin; callers put the symbol beside it. */
export function formatNativeBalance(
  amount: Amount,
  _nativeSymbol?: string,
  options?: FormatNumberOptions,
): string {
  return formatTokenBalance(amount, NATIVE_DECIMALS, options);
}

export function formatAssetBalance(
  amount: Amount,
  decimals: number,
  options?: FormatNumberOptions,
): string {
  return formatTokenBalance(amount, decimals, options);
}

export function formatTokenBalance(
  amount: Amount,
  decimals: number,
  options: FormatNumberOptions = {},
): string {
  const value = Number(amount) / 10 ** decimals;
  const fraction = fractionDigits(value, options);
  // Dividing costs the last of the bits that whole numbers have
  const isBeyondDoubles = Math.abs(value) * 10 ** fraction.maximum > Number.MAX_SAFE_INTEGER / 2;
  const isTooLong = isBeyondDoubles || fraction.maximum > MOST_FRACTION_DIGITS;
  if (typeof amount === 'bigint' && isTooLong && !options.compact) {
    try {
      return formatExactly(amount, decimals, fraction, resolveLocale(options.locale));
    } catch {
      // An unknown locale: formatNumber has an answer for that
    }
  }
  return formatNumber(value, options);
}

/** A whole number shows no fraction; any other shows the more digits the smaller it is. */
export function formatNumber(value: number, options: FormatNumberOptions = {}): string {
  const { minimum, maximum } = fractionDigits(value, options);
  try {
    return numberFormat(resolveLocale(options.locale), {
      minimumFractionDigits: minimum,
      maximumFractionDigits: maximum,
      notation: options.compact ? 'compact' : 'standard',
    }).format(value);
  } catch {
    return value.toFixed(Math.min(maximum, MOST_FRACTION_DIGITS));
  }
}

function fractionDigits(value: number, options: FormatNumberOptions) {
  const { minDecimals = 2, maxDecimals = 8 } = options;
  const maximum = options.decimals ?? getSignificantDecimals(value, maxDecimals, minDecimals);
  if (options.showTrailingZeros) return { minimum: maximum, maximum };
  const isShort = Number.isInteger(value) || options.compact;
  return { minimum: isShort ? 0 : Math.min(minDecimals, maximum), maximum };
}

export function getSignificantDecimals(value: number, maximum = 8, minimum = 2): number {
  const size = Math.abs(value);
  if (size === 0) return minimum;
  if (size >= 1000) return Math.max(minimum, 2);
  if (size >= 1) return Math.max(minimum, 4);
  if (size >= 0.01) return Math.max(minimum, 6);
  return Math.min(Math.max(Math.floor(-Math.log10(size)) + 4, minimum), maximum);
}

export function formatCurrency(value: number, options: FormatCurrencyOptions = {}): string {
  const { currency = 'USD', showCurrencySymbol = true, compact = false } = options;
  try {
    const format = numberFormat(resolveLocale(options.locale), {
      ...(showCurrencySymbol && { style: 'currency', currency }),
      minimumFractionDigits: 2,
      maximumFractionDigits: 2,
      notation: compact ? 'compact' : 'standard',
    });
    return value > 0 && value < 0.01 ? `<${format.format(0.01)}` : format.format(value);
  } catch {
    return `${showCurrencySymbol ? '$' : ''}${value.toFixed(2)}`;
  }
}

/** What stands before the decimals in the number format that the user has chosen. */
export const chosenSeparator = (): string => formatNumber(1.5, { decimals: 1 }).charAt(1);

/** The point or comma that stands between its thousands; nothing where that is another sign. */
export const groupSeparator = (): string | undefined =>
  ['.', ','].find((sign) => formatNumber(1_234_567).includes(sign));

/** The native amount with all its decimals, written the same way in every locale. */
export function formatZunBalance(amount: Amount): string {
  if (typeof amount === 'number' && !Number.isInteger(amount)) return (amount / 1e6).toFixed(6);
  const digits = BigInt(amount)
    .toString()
    .replace('-', '')
    .padStart(NATIVE_DECIMALS + 1, '0');
  const whole = digits.slice(0, -NATIVE_DECIMALS);
  return `${amount < 0 ? '-' : ''}${whole}.${digits.slice(-NATIVE_DECIMALS)}`;
}

/** The same for people, in the number format that they have chosen. */
export const formatCoins = (amount: Amount): string =>
  formatZunBalance(amount).replace('.', chosenSeparator());

export function getCurrencySymbol(currency?: string | null): string {
  return currency || 'ZUN';
}

/** Negative when `a` is the smaller one, 0 only when both are equal. */
export function compareBigIntSafe(a: Amount, b: Amount): number {
  return subtractBigIntSafe(a, b);
}

/**
 * The difference for showing and estimating. It is a floating number and may be rounded:
 * an amount to sign is computed with `bigint`s.
 */
export function subtractBigIntSafe(a: Amount, b: Amount): number {
  return isWhole(a) && isWhole(b) ? Number(BigInt(a) - BigInt(b)) : Number(a) - Number(b);
}

function isWhole(amount: Amount): boolean {
  return typeof amount === 'bigint' || Number.isInteger(amount);
}
