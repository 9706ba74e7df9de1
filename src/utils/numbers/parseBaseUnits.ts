/** The number of digits of 2^256, the limit of token contracts. Parsing a much longer number would block a phone. */
export const MAX_DIGITS = 78;
const UNITS = new RegExp(`^\\d{1,${MAX_DIGITS}}$`);

export const isBaseUnits = (value: unknown): boolean =>
  typeof value === 'bigint' ? value >= 0n : UNITS.test(String(value));

/** Reads an amount from outside: a `bigint`, a number or a text of digits. Throws on anything else. */
export function parseBaseUnits(value: unknown): bigint {
  if (!isBaseUnits(value)) throw new RangeError('That is no amount');
  return BigInt(value as bigint | number | string);
}
