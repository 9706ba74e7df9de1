/**
 * Plain data equal to `next`, made of the parts of `previous` that did not change. Screens tell
 * change from no change by identity, and every answer from outside is made of new objects.
 *
 * `keyOf` names the members of a list that may move; without a name they are compared in place.
 */
export function reuseUnchanged<T>(
  previous: unknown,
  next: T,
  keyOf: (member: object) => unknown = () => undefined,
): T {
  if (previous === next || !isObject(previous) || !isObject(next)) return next;
  if (Array.isArray(next)) {
    if (!Array.isArray(previous)) return next;
    const known = new Map(previous.map((member, index) => [nameOf(member, index), member]));
    const merged = next.map((member, index) =>
      reuseUnchanged(known.get(nameOf(member, index)), member, keyOf),
    );
    return (isSame(previous, merged) ? previous : merged) as T;
  }
  const merged: Record<string, unknown> = {};
  for (const [key, value] of Object.entries(next)) {
    merged[key] = reuseUnchanged((previous as Record<string, unknown>)[key], value, keyOf);
  }
  return (isSame(previous, merged) ? previous : merged) as T;

  function nameOf(member: unknown, index: number): unknown {
    return (isObject(member) && keyOf(member)) || index;
  }
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}

/** What was stored has no members that are `undefined`. */
function isSame(a: object, b: object): boolean {
  const isEqual = (key: string) => Object.is(a[key as keyof object], b[key as keyof object]);
  return Object.keys(b).every(isEqual) && Object.keys(a).every(isEqual);
}
