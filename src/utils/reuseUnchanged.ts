/**
 * Returns data equal to `next` that reuses the unchanged objects of `previous` (structural sharing). React compares by
 * identity, while each response consists of new objects.
 *
 * `keyOf` identifies the items of a list whose order may change. Items without a key are compared by their index.
 */
export function reuseUnchanged<T>(
  previous: unknown,
  next: T,
  keyOf: (member: object) => unknown = () => undefined,
): T {
  if (previous === next || !isObject(previous) || !isObject(next)) return next;
  if (Array.isArray(next)) {
    if (!Array.isArray(previous)) return next;
    const previousByKey = new Map(previous.map((member, index) => [getKey(member, index), member]));
    const merged = next.map((member, index) =>
      reuseUnchanged(previousByKey.get(getKey(member, index)), member, keyOf),
    );
    return (isShallowEqual(previous, merged) ? previous : merged) as T;
  }
  const merged: Record<string, unknown> = {};
  for (const [key, value] of Object.entries(next)) {
    merged[key] = reuseUnchanged((previous as Record<string, unknown>)[key], value, keyOf);
  }
  return (isShallowEqual(previous, merged) ? previous : merged) as T;

  function getKey(member: unknown, index: number): unknown {
    return (isObject(member) && keyOf(member)) || index;
  }
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}

/** A missing key equals `undefined`: stored JSON has no undefined values. */
function isShallowEqual(a: object, b: object): boolean {
  const isEqual = (key: string) => Object.is(a[key as keyof object], b[key as keyof object]);
  return Object.keys(b).every(isEqual) && Object.keys(a).every(isEqual);
}
