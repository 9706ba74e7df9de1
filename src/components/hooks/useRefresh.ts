import { useState } from 'react';

/** For pull-to-refresh and refresh buttons: `isRefreshing` is true while `refresh` runs `reload`. */
export function useRefresh(reload: () => Promise<unknown>) {
  const [isRefreshing, setIsRefreshing] = useState(false);

  async function refresh(): Promise<void> {
    setIsRefreshing(true);
    await reload();
    setIsRefreshing(false);
  }

  return { isRefreshing, refresh };
}
