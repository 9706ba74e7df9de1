/** JSON.stringify that writes big integers as the plain numbers that the chains' services send. */
export const toJson = (value: unknown): string =>
  JSON.stringify(value, (_key, item: unknown) =>
    typeof item === 'bigint' ? rawNumber(item) : item,
  );

const { rawJSON } = JSON as typeof JSON & { rawJSON(text: string): unknown };
const rawNumber = (value: bigint) =>
  value <= Number.MAX_SAFE_INTEGER ? Number(value) : rawJSON(value.toString());

export const base64 = (bytes: Uint8Array): string => Buffer.from(bytes).toString('base64');
