/** JSON that keeps big integers, as `{"__bigint":"<decimal digits>"}`. */
export function toJson(value: unknown): string {
  return JSON.stringify(value, (_key, member) =>
    typeof member === 'bigint' ? { __bigint: member.toString() } : member,
  );
}

export function fromJson(json: string): unknown {
  return JSON.parse(json, (_key, member) =>
    typeof member?.__bigint === 'string' ? BigInt(member.__bigint) : member,
  );
}
