import { useState } from 'react';

/**
 * The rows that a search has found. While `isSearching` and the new ones are still undefined, it returns the last ones:
 * if the list vanished with each letter that is typed, everything below it would jump. That the last search found
 * nothing says nothing about the new one, so an empty list doesn't stay.
 */
export function useLastRows<Rows extends readonly unknown[]>(
  rows: Rows | undefined,
  isSearching: boolean,
): Rows | undefined {
  const [last, setLast] = useState(rows);
  const shown = rows ?? (isSearching && last?.length ? last : undefined);
  if (shown !== last) setLast(shown);
  return shown;
}
