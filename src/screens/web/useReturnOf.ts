import { useEffect } from 'react';
import { useVisibility } from '@/components/hooks/useVisibility';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { fetchBytes } from '@/platform/http/fetchBytes';
import { isInForeground, onForeground } from '@/platform/runtime/foreground';

const PACE = 10_000;

const isThere = (url: string): Promise<boolean> =>
  fetchBytes({ url, method: 'HEAD', timeout: PACE }).then(
    ({ status }) => status < 500, // some refuse to answer without the page
    () => false,
  );

/** Tells when a page that is missing may be there again, for as long as somebody waits for it. */
export function useReturnOf(url: string, isMissing: boolean, onReturn: () => void): void {
  const isAwaited = useVisibility().isFocused && isMissing;
  const report = useStableCallback(onReturn);
  useEffect(() => {
    if (!isAwaited) return;
    let isOver = false;
    const timer = setInterval(async () => {
      if (isInForeground() && (await isThere(url)) && !isOver) report();
    }, PACE);
    const stop = onForeground(report);
    return () => {
      isOver = true;
      clearInterval(timer);
      stop();
    };
  }, [isAwaited, report, url]);
}
