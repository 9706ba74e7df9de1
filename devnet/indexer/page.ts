import type { Chain } from '../chain/Chain.ts';
import { HttpError } from '../http/routes.ts';

/** Every answer of an indexer says up to which round it holds, and where its next page begins. */
export const answering = (chain: Chain) => (fields: object, next?: string) => ({
  'current-round': chain.lastRound,
  ...fields,
  'next-token': next,
});

/** The number that a query gives, or nothing; refused when it is none. */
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
 * One page of the items that pass, read from where the last page's token points.
 * The token is a place between two items, counted from the list's old end so that new items don't shift it.
 * As with a real indexer it comes with every page that holds anything, also with the last.
 */
export function page<T>(
  list: readonly T[],
  query: URLSearchParams,
  { newestFirst = false, most = 1000, passes = (_item: T) => true as boolean } = {},
): Page<T> {
  const limit = Math.min(numberIn(query, 'limit') || 1000, most);
  const step = newestFirst ? -1 : 1;
  const place = numberIn(query, 'next') ?? (newestFirst ? list.length : 0);
  const items: T[] = [];
  let next: string | undefined;
  let position = newestFirst ? place - 1 : place;
  for (; position >= 0 && position < list.length && items.length < limit; position += step) {
    if (!passes(list[position]!)) continue;
    items.push(list[position]!);
    next = String(newestFirst ? position : position + 1);
  }
  return { items, next };
}
