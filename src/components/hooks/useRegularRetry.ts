import { useEffect, useEffectEvent } from 'react';

import { RELOAD_INTERVAL } from './useTicks';
import { useVisibility } from './useVisibility';

/**
 * Pass `retry` while the screen says that something could not be loaded. It is called regularly then, as the phone may only
 * have been in a tunnel. `retry` must not give up an attempt that still runs: on a slow network, none would ever end.
 */
export function useRegularRetry(retry: (() => void) | undefined): void {
  const isNeeded = useVisibility().isVisible && retry !== undefined;
  const onTick = useEffectEvent(() => retry?.());
  useEffect(() => {
    if (!isNeeded) return;
    const timer = setInterval(() => onTick(), RELOAD_INTERVAL);
    return () => clearInterval(timer);
  }, [isNeeded]);
}
