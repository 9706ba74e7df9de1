import { MAX_DIGITS } from '@/utils/numbers/parseBaseUnits';

/** JSON that keeps big integers, as `{"__bigint":"<decimal digits>"}`. */
export function toJson(value: unknown): string {
  return JSON.stringify(value, (_key, member) =>
    typeof member === 'bigint' ? { __bigint: member.toString() } : member,
  );
}

export function fromJson(json: string): unknown {
  return withBigInts(JSON.parse(json));
}

/** Changes parsed JSON in place: for a large balance a `JSON.parse` reviver is ten times slower. */
export function withBigInts(value: unknown, marker = '__bigint'): unknown {
  if (typeof value !== 'object' || value === null) return value;
  const object = value as Record<string, unknown>;
  const digits = object[marker];
  if (typeof digits === 'string') {
    if (digits.length > MAX_DIGITS + 1) throw new RangeError('No number has so many digits');
    return BigInt(digits);
  }
  for (const key of Object.keys(object)) {
    const member = object[key];
    if (typeof member === 'object' && member !== null) object[key] = withBigInts(member, marker);
  }
  return value;
}
