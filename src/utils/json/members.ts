// Anybody can write a backup file or a code. These give a value of one only if it is of the expected type.

export type Members = Partial<Record<string, unknown>>;

export const isObject = (value: unknown): value is Members =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const membersOf = (value: unknown): Members => (isObject(value) ? value : {});

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** An empty text counts as none. */
export const textOf = (value: unknown): string | undefined =>
  typeof value === 'string' && value !== '' ? value : undefined;

export const numberOf = (value: unknown, least = 0, most = Infinity): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) && value >= least && value <= most
    ? value
    : undefined;

export const indexOf = (value: unknown): number | undefined =>
  Number.isInteger(value) ? numberOf(value, 0, 2 ** 31 - 1) : undefined;

/** As ISO 8601 text, from a text or from milliseconds. */
export function timeOf(value: unknown): string | undefined {
  const time = new Date(textOf(value) ?? (numberOf(value, 1) || NaN));
  return Number.isNaN(time.getTime()) ? undefined : time.toISOString();
}

export const oneOf = <T>(value: unknown, allowed: readonly T[]): T | undefined =>
  allowed.find((candidate) => candidate === value);
