export function toError(value: unknown): Error {
  return value instanceof Error ? value : new Error(String(value || 'Unknown error'));
}

/** The error, its cause, the cause of that and so on. */
export function getCauseChain(error: unknown): Error[] {
  const causes: Error[] = [];
  for (let next = error; next instanceof Error && !causes.includes(next); next = next.cause)
    causes.push(next);
  return causes;
}

/** The first error of the given class in the chain of causes. */
export function findCause<T extends Error>(
  error: unknown,
  kind: abstract new (...args: never[]) => T,
): T | undefined {
  return getCauseChain(error).find((cause): cause is T => cause instanceof kind);
}
