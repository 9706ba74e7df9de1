/** `JSON.stringify` that writes a `bigint` as a plain number, as the real services do. */
export const toJson = (value: unknown): string =>
  JSON.stringify(value, (_key, item: unknown) =>
    typeof item === 'bigint' ? rawNumber(item) : item,
  );

const { rawJSON } = JSON as typeof JSON & { rawJSON(text: string): unknown };
const rawNumber = (value: bigint) =>
  value <= Number.MAX_SAFE_INTEGER ? Number(value) : rawJSON(value.toString());

export const base64 = (bytes: Uint8Array): string => Buffer.from(bytes).toString('base64');
