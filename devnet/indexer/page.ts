import type { Chain } from '../chain/Chain.ts';
import { HttpError } from '../http/routes.ts';

/** Every response of an indexer contains the current round, and a token for the next page. */
export const createResponse = (chain: Chain) => (fields: object, next?: string) => ({
  'current-round': chain.indexedRound,
  ...fields,
  'next-token': next,
});

/** Undefined when the parameter is missing. Anything but a number is answered with status 400. */
export function numberIn(query: URLSearchParams, name: string): number | undefined {
  const value = query.get(name);
  if (!value) return undefined;
  if (!/^\d+$/.test(value)) throw new HttpError(400, `invalid ${name}: ${value}`);
  return Number(value);
}

export interface Page<T> {
  items: T[];
  next?: string;
}

/**
 * Returns the page that follows the token in the query. The token is a position counted from the oldest item, so that
 * new items don't shift it. As with a real indexer, every page with items has a token, even the last one.
 */
export function page<T>(
  list: readonly T[],
  query: URLSearchParams,
  {
    newestFirst = false,
    most: maxLimit = 1000,
    passes: filter = (_item: T) => true as boolean,
    countRows = (_item: T): number => 1,
  } = {},
): Page<T> {
  const limit = Math.min(numberIn(query, 'limit') || 1000, maxLimit);
  const step = newestFirst ? -1 : 1;
  const start = numberIn(query, 'next') ?? (newestFirst ? list.length : 0);
  const items: T[] = [];
  let next: string | undefined;
  let rows = 0;
  let position = newestFirst ? start - 1 : start;
  for (; position >= 0 && position < list.length && rows < limit; position += step) {
    if (!filter(list[position]!)) continue;
    items.push(list[position]!);
    rows += countRows(list[position]!);
    next = String(newestFirst ? position : position + 1);
  }
  return { items, next };
}
