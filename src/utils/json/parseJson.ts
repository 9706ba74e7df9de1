/**
 * Parses a stored text and converts the value with `read`. Undefined when the text is missing or invalid, or when
 * `read` throws. The error is not logged, because its message quotes the text, which may be a secret.
 */
export function parseJson<T = unknown>(
  text: string | null | undefined,
  read: (value: never) => T = (value) => value,
  reviver?: (key: string, value: unknown) => unknown,
): T | undefined {
  if (!text) return undefined;
  try {
    return read(JSON.parse(text, reviver) as never);
  } catch {
    return undefined;
  }
}
