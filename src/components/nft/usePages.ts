import { useEffect, useEffectEvent, useRef, useState } from 'react';

export interface Page<Item> {
  items: Item[];
  /** Present while there are more. */
  nextToken?: string;
}

interface PageSource<Item> {
  /** What is listed. With another one the list starts anew; without one it is empty. */
  key: string | undefined;
  read: (nextToken?: string) => Promise<Page<Item>>;
  idOf: (item: Item) => string | number;
  /** What is listed stays, but could not be renewed or continued. */
  onFailure?: () => void;
}

interface State<Item> extends Partial<Page<Item>> {
  key: string | undefined;
  hasFailed?: boolean;
  isLoadingMore?: boolean;
  hasMoreFailed?: boolean;
}

export interface Pages<Item> {
  /** Absent until the first page is there. */
  items?: Item[];
  /** There is no first page, and none on its way. */
  hasFailed: boolean;
  isLoadingMore: boolean;
  isRefreshing: boolean;
  /** Reads the first page again; the list stays until the new one is there. */
  reload: () => Promise<void>;
  /** The same, asked for by a person, who sees that it is done. */
  refresh: () => Promise<void>;
  /** For the list's end coming into view. After a failure it does nothing, or it would never stop. */
  loadMore: () => void;
  /** Present when a further page has failed. */
  retryMore?: () => void;
}

const noItems: never[] = [];

/** A list that comes page by page. An answer to anything but the last question is dropped. */
export function usePages<Item>({ key, read, idOf, onFailure }: PageSource<Item>): Pages<Item> {
  const [state, setState] = useState<State<Item>>({ key });
  const [isRefreshing, setIsRefreshing] = useState(false);
  const asked = useRef({ number: 0, isAnswered: true });
  const nothing = key === undefined ? noItems : undefined;
  const current: State<Item> = state.key === key ? state : { key };
  const { items = nothing, nextToken } = current;

  async function ask(next?: string): Promise<void> {
    const number = asked.current.number + 1;
    asked.current = { number, isAnswered: false };
    const known = next ? (items ?? []) : [];
    const ids = new Set(known.map(idOf));
    const page = await readNew(read, next, {
      isNew: (item) => !ids.has(idOf(item)),
      isWanted: () => asked.current.number === number,
    }).catch(() => undefined);
    if (asked.current.number !== number) return;
    asked.current.isAnswered = true;
    if (page) {
      setState({ ...page, key, items: [...known, ...page.items] });
    } else {
      setState({ key, items, nextToken, hasFailed: true, hasMoreFailed: !!next });
      if (items) onFailure?.();
    }
  }

  const start = useEffectEvent(ask);
  useEffect(() => {
    if (key !== undefined) void start();
  }, [key]);

  async function reload(): Promise<void> {
    if (key === undefined) return;
    if (!items) setState({ key });
    await ask();
  }

  function askMore(): void {
    if (!nextToken || !asked.current.isAnswered) return;
    setState({ key, items, nextToken, isLoadingMore: true });
    void ask(nextToken);
  }

  return {
    items,
    hasFailed: !items && current.hasFailed === true,
    isLoadingMore: current.isLoadingMore === true,
    isRefreshing,
    reload,
    async refresh() {
      setIsRefreshing(true);
      await reload();
      setIsRefreshing(false);
    },
    loadMore() {
      if (!current.hasMoreFailed) askMore();
    },
    retryMore: current.hasMoreFailed ? askMore : undefined,
  };
}

/** Reads on past pages that add nothing: they would not bring the list's end into view again. */
async function readNew<Item>(
  read: PageSource<Item>['read'],
  token: string | undefined,
  tests: { isNew: (item: Item) => boolean; isWanted: () => boolean },
): Promise<Page<Item>> {
  const page = await read(token);
  const items = page.items.filter(tests.isNew);
  const nextToken = page.nextToken === token ? undefined : page.nextToken;
  const goesOn = items.length === 0 && nextToken && tests.isWanted();
  return goesOn ? readNew(read, nextToken, tests) : { items, nextToken };
}
