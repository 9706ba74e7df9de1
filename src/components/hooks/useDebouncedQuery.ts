import { useEffect, useEffectEvent, useState } from 'react';

/**
 * Loads the data for a query that can change, for example while the user types. `load` is called when the query has not
 * changed for `delay` ms, and must not reject. Data of an earlier query is never returned.
 *
 * The query must contain everything that the data depends on.
 */
export function useDebouncedQuery<Data extends object>(
  query: string | undefined,
  load: () => Promise<Data>,
  delay = 0,
) {
  const [last, setLast] = useState<{ query: string; data?: Data; attempt?: object }>();
  const [attempt, setAttempt] = useState({ isQuiet: false });
  const latestLoad = useEffectEvent(load);

  useEffect(() => {
    if (query === undefined) return;
    let isCurrent = true;
    const timer = setTimeout(async () => {
      setLast((old) => (attempt.isQuiet && old?.query === query ? old : { query }));
      const data = await latestLoad();
      if (isCurrent) setLast({ query, data, attempt });
    }, delay);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [query, delay, attempt]);

  const current = query !== undefined && last?.query === query ? last : undefined;
  return {
    data: current?.data,
    isLoading: current !== undefined && current.data === undefined,
    refetch: () => setAttempt({ isQuiet: false }),
    /**
     * Keeps the old data until the new one is there, for retries that the user hasn't asked for. Does nothing while the last
     * one still runs: on a slow network, none would ever end.
     */
    refetchQuietly() {
      if (current?.attempt === attempt) setAttempt({ isQuiet: true });
    },
  };
}
