// For JSON from outside, such as backup files and scanned codes: each returns the value only if it has the expected
// type.

export type JsonObject = Partial<Record<string, unknown>>;

export const isObject = (value: unknown): value is JsonObject =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const asObject = (value: unknown): JsonObject => (isObject(value) ? value : {});

export const asArray = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Undefined for an empty text. */
export const asText = (value: unknown): string | undefined =>
  typeof value === 'string' && value !== '' ? value : undefined;

export const asNumber = (value: unknown, min = 0, max = Infinity): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) && value >= min && value <= max
    ? value
    : undefined;

export const asIndex = (value: unknown): number | undefined =>
  Number.isInteger(value) ? asNumber(value, 0, 2 ** 31 - 1) : undefined;

/** Accepts a date as text or in milliseconds. */
export function asIsoTime(value: unknown): string | undefined {
  const time = new Date(asText(value) ?? (asNumber(value, 1) || NaN));
  return Number.isNaN(time.getTime()) ? undefined : time.toISOString();
}

export const oneOf = <T>(value: unknown, allowed: readonly T[]): T | undefined =>
  allowed.find((candidate) => candidate === value);
