import { MOST_DIGITS } from '@/utils/numbers/readUnits';

/** JSON that keeps big integers, as `{"__bigint":"<decimal digits>"}`. */
export function toJson(value: unknown): string {
  return JSON.stringify(value, (_key, member) =>
    typeof member === 'bigint' ? { __bigint: member.toString() } : member,
  );
}

export function fromJson(json: string): unknown {
  return withBigInts(JSON.parse(json));
}

/** Changes freshly parsed JSON in place: a reviver takes ten times as long over a large balance. */
export function withBigInts(value: unknown, mark = '__bigint'): unknown {
  if (typeof value !== 'object' || value === null) return value;
  const members = value as Record<string, unknown>;
  const digits = members[mark];
  if (typeof digits === 'string') {
    if (digits.length > MOST_DIGITS + 1) throw new RangeError('No number has so many digits');
    return BigInt(digits);
  }
  for (const key of Object.keys(members)) {
    const member = members[key];
    if (typeof member === 'object' && member !== null) members[key] = withBigInts(member, mark);
  }
  return value;
}
