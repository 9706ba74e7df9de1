/**
 * What `read` makes of a stored text, or undefined when the text is absent, no JSON, or of a shape that makes
 * `read` throw. Nothing is logged: the parser's error quotes the text.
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
