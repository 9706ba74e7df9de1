import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { useRefresh } from '@/components/hooks/useRefresh';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';

export interface Page<Item> {
  items: Item[];
  /** Missing on the last page. */
  nextToken?: string;
}

interface PageSource<Item> {
  /** Identifies the list. When it changes, the list is loaded again. If undefined, the list is empty. */
  key: string | undefined;
  read: (nextToken?: string) => Promise<Page<Item>>;
  idOf: (item: Item) => string | number;
  /** Called when a list with items could not be refreshed or continued. The items stay. */
  onFailure?: () => void;
}

interface State<Item> extends Partial<Page<Item>> {
  key: string | undefined;
  hasFailed?: boolean;
  isLoadingMore?: boolean;
  hasMoreFailed?: boolean;
}

export interface Pages<Item> {
  /** Undefined until the first page has loaded. */
  items?: Item[];
  /** The first page has failed and is not being loaded. */
  hasFailed: boolean;
  /** Whether there are more pages. */
  hasMore: boolean;
  isLoadingMore: boolean;
  isRefreshing: boolean;
  /** Loads the first page again. The old items stay until then. */
  reload: () => Promise<void>;
  /** Like `reload`, but sets `isRefreshing`: for pull-to-refresh. */
  refresh: () => Promise<void>;
  /**
   * Call it when the end of the list becomes visible. After a failure it does nothing, otherwise it would retry
   * endlessly.
   */
  loadMore: () => void;
  /** Defined if loading another page has failed. */
  retryMore?: () => void;
}

const noItems: never[] = [];

/** A paginated list. Only the response to the last request is used. */
export function usePages<Item>({ key, read, idOf, onFailure }: PageSource<Item>): Pages<Item> {
  const [state, setState] = useState<State<Item>>({ key });
  const lastRequest = useRef({ number: 0, isDone: true });
  const defaultItems = key === undefined ? noItems : undefined;
  const current: State<Item> = state.key === key ? state : { key };
  const { items = defaultItems, nextToken } = current;
  const hasFailed = !items && current.hasFailed === true;

  async function load(next?: string): Promise<void> {
    const number = lastRequest.current.number + 1;
    lastRequest.current = { number, isDone: false };
    const known = next ? (items ?? []) : [];
    const ids = new Set(known.map(idOf));
    const page = await readNewItems(read, next, {
      isNew: (item) => !ids.has(idOf(item)),
      isCurrent: () => lastRequest.current.number === number,
    }).catch(() => undefined);
    if (lastRequest.current.number !== number) return;
    lastRequest.current.isDone = true;
    if (page) {
      setState({ ...page, key, items: [...known, ...page.items] });
    } else {
      setState({ key, items, nextToken, hasFailed: true, hasMoreFailed: !!next });
      if (items) onFailure?.();
    }
  }

  const start = useEffectEvent(load);
  useEffect(() => {
    if (key !== undefined) void start();
  }, [key]);

  async function reload(): Promise<void> {
    if (key === undefined) return;
    if (!items) setState({ key });
    await load();
  }
  const { isRefreshing, refresh } = useRefresh(reload);
  useRegularRetry(hasFailed ? () => lastRequest.current.isDone && load() : undefined);

  function loadNextPage(): void {
    if (!nextToken || !lastRequest.current.isDone) return;
    setState({ key, items, nextToken, isLoadingMore: true });
    void load(nextToken);
  }

  return {
    items,
    hasFailed,
    hasMore: nextToken !== undefined,
    isLoadingMore: current.isLoadingMore === true,
    isRefreshing,
    reload,
    refresh,
    loadMore() {
      if (!current.hasMoreFailed) loadNextPage();
    },
    retryMore: current.hasMoreFailed ? loadNextPage : undefined,
  };
}

/** Skips pages without new items, because they would not trigger `loadMore` again. */
async function readNewItems<Item>(
  read: PageSource<Item>['read'],
  token: string | undefined,
  checks: { isNew: (item: Item) => boolean; isCurrent: () => boolean },
): Promise<Page<Item>> {
  const page = await read(token);
  const items = page.items.filter(checks.isNew);
  const nextToken = page.nextToken === token ? undefined : page.nextToken;
  const continues = items.length === 0 && nextToken && checks.isCurrent();
  return continues ? readNewItems(read, nextToken, checks) : { items, nextToken };
}
