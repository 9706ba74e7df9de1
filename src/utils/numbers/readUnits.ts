/** 2^256, which no contract counts beyond, has as many. Longer numbers would keep a phone busy for minutes. */
export const MOST_DIGITS = 78;
const UNITS = new RegExp(`^\\d{1,${MOST_DIGITS}}$`);

export const isUnits = (value: unknown): boolean =>
  typeof value === 'bigint' ? value >= 0n : UNITS.test(String(value));

/** An amount in base units from outside: a `bigint`, a number or digits. Anything else fails. */
export function readUnits(value: unknown): bigint {
  if (!isUnits(value)) throw new RangeError('That is no amount');
  return BigInt(value as bigint | number | string);
}
