import { formatExactly, getNumberFormat } from './numberFormat';

export interface FormatNumberOptions {
  /** The maximum number of fraction digits. By default it depends on the size of the value. */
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
/** The most that all `Intl` formatters accept. A token may have up to 255 decimals. */
const MAX_FRACTION_DIGITS = 20;

let getLocaleSetting: () => string | null | undefined = () => undefined;

/** Tells where to read the user's number format. Without one the device's locale is used. */
export function setLocaleSource(read: () => string | null | undefined): void {
  getLocaleSetting = read;
}

export function resolveLocale(locale?: string | null): string {
  return locale || getLocaleOverride() || getUserLocale() || 'en-US';
}

function getLocaleOverride(): string | undefined {
  try {
    const setting = getLocaleSetting();
    return setting && setting !== 'system' ? setting : undefined;
  } catch {
    return undefined;
  }
}

let userLocale: string | undefined;

/** Cached: finding the locale is slower than formatting, and lists need it for every number. */
function getUserLocale(): string {
  // Not from a date formatter, which would have to be loaded as well
  return (userLocale ??= new Intl.NumberFormat().resolvedOptions().locale);
}

/** An amount of a network's own coin, without its symbol. */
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
  // The division above rounds, which can lose one more bit of a double's precision
  const isBeyondDoubles = Math.abs(value) * 10 ** fraction.maximum > Number.MAX_SAFE_INTEGER / 2;
  const isTooLong = isBeyondDoubles || fraction.maximum > MAX_FRACTION_DIGITS;
  if (isWhole(amount) && isTooLong && !options.compact) {
    try {
      return formatExactly(BigInt(amount), decimals, fraction, resolveLocale(options.locale));
    } catch {
      // An unknown locale, which `formatNumber` handles
    }
  }
  return formatNumber(value, options);
}

/** With all decimals, where a rounded amount would be wrong: in a history, or for what is signed. */
export const formatExactAmount = (amount: Amount, decimals: number): string =>
  formatTokenBalance(amount, decimals, { decimals });

/** The same for a network's own coin. */
export const formatExactCoins = (amount: Amount): string =>
  formatExactAmount(amount, NATIVE_DECIMALS);

/** An amount of a network's own coin, always with six decimals. */
export const formatCoins = (amount: Amount): string =>
  formatTokenBalance(amount, NATIVE_DECIMALS, {
    decimals: NATIVE_DECIMALS,
    showTrailingZeros: true,
  });

/** Rounded down, for the least that somebody gets. */
export function formatMinimum(amount: bigint, decimals: number): string {
  const digits = getSignificantDecimals(Number(amount) / 10 ** decimals);
  const unit = 10n ** BigInt(Math.max(decimals - digits, 0));
  return formatExactAmount(amount < unit ? amount : amount - (amount % unit), decimals);
}

/** A whole number has no fraction digits. For others, the smaller the value, the more digits are shown. */
export function formatNumber(value: number, options: FormatNumberOptions = {}): string {
  const { minimum, maximum } = fractionDigits(value, options);
  try {
    return getNumberFormat(resolveLocale(options.locale), {
      minimumFractionDigits: minimum,
      maximumFractionDigits: maximum,
      notation: options.compact ? 'compact' : 'standard',
    }).format(value);
  } catch {
    return value.toFixed(Math.min(maximum, MAX_FRACTION_DIGITS));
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
  const magnitude = Math.abs(value);
  if (magnitude === 0) return minimum;
  if (magnitude >= 1000) return Math.max(minimum, 2);
  if (magnitude >= 1) return Math.max(minimum, 4);
  if (magnitude >= 0.01) return Math.max(minimum, 6);
  return Math.min(Math.max(Math.floor(-Math.log10(magnitude)) + 4, minimum), maximum);
}

/** Always with this number of decimals, for example for a percentage. */
export const formatFixed = (value: number, decimals: number): string =>
  formatNumber(value, { decimals, showTrailingZeros: true });

export function formatCurrency(value: number, options: FormatCurrencyOptions = {}): string {
  const { currency = 'USD', showCurrencySymbol = true, compact = false } = options;
  try {
    const format = getNumberFormat(resolveLocale(options.locale), {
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

export const userDecimalSeparator = (): string =>
  // Not `charAt`: some scripts have digits of two code units
  Array.from(formatNumber(1.5, { decimals: 1 }))[1] ?? '.';

/**
 * Whether the user knows a point or a comma as thousands separator. Some countries write prices otherwise than other
 * numbers: in Austria, "1 500" may cost "1.500,00".
 */
export const separatesThousands = (sign: string): boolean =>
  [formatNumber(1_234_567), formatCurrency(1_234_567)].some((written) =>
    // The Arabic separator looks like a comma. The symbol of a currency can contain points
    written
      .replaceAll('٬', ',')
      .split(sign)
      .slice(1)
      .some((rest) => /^\p{Nd}{3}/u.test(rest)),
  );

/** The amount of a network's coin with all decimals, in the same format for every locale. */
export function formatZunBalance(amount: Amount): string {
  if (typeof amount === 'number' && !Number.isInteger(amount)) return (amount / 1e6).toFixed(6);
  const digits = BigInt(amount)
    .toString()
    .replace('-', '')
    .padStart(NATIVE_DECIMALS + 1, '0');
  const whole = digits.slice(0, -NATIVE_DECIMALS);
  return `${amount < 0 ? '-' : ''}${whole}.${digits.slice(-NATIVE_DECIMALS)}`;
}

/** Negative when `a` is smaller, and 0 only when both are equal. */
export function compareBigIntSafe(a: Amount, b: Amount): number {
  return subtractBigIntSafe(a, b);
}

/** The difference as a `number`, which may be rounded. Compute amounts that will be signed with `bigint`. */
export function subtractBigIntSafe(a: Amount, b: Amount): number {
  return isWhole(a) && isWhole(b) ? Number(BigInt(a) - BigInt(b)) : Number(a) - Number(b);
}

function isWhole(amount: Amount): boolean {
  return typeof amount === 'bigint' || Number.isInteger(amount);
}
