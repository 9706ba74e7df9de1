/*
 * Polls the page with HEAD requests while it is unavailable on a focused screen, and retries at
 * once when the app returns to the foreground. Losing the focus or recovering ends both.
 */
import { useEffect } from 'react';
import { useVisibility } from '@/components/hooks/useVisibility';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { fetchBytes } from '@/platform/http/fetchBytes';
import { isInForeground, onForeground } from '@/platform/runtime/foreground';

const CHECK_INTERVAL_MS = 10_000;

const isAvailable = (url: string): Promise<boolean> =>
  fetchBytes({ url, method: 'HEAD', timeout: CHECK_INTERVAL_MS }).then(
    ({ status }) => status < 500, // some servers refuse HEAD requests
    () => false,
  );

/** Calls `retry` when an unavailable page may be available again, as long as its screen has the focus. */
export function useRetryWhenAvailable(
  url: string,
  isUnavailable: boolean,
  retry: () => void,
): void {
  const isActive = useVisibility().isFocused && isUnavailable;
  const stableRetry = useStableCallback(retry);
  useEffect(() => {
    if (!isActive) return;
    let isStopped = false;
    const timer = setInterval(async () => {
      // The order matters: nothing is requested in the background, and `isStopped` is read after
      // the wait, as the effect may have ended meanwhile.
      if (isInForeground() && (await isAvailable(url)) && !isStopped) stableRetry();
    }, CHECK_INTERVAL_MS);
    const unsubscribe = onForeground(stableRetry);
    return () => {
      isStopped = true;
      clearInterval(timer);
      unsubscribe();
    };
  }, [isActive, stableRetry, url]);
}
