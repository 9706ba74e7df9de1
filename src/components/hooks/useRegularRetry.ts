import { useEffect, useEffectEvent } from 'react';

import { useTicks } from './useTicks';

/**
 * Pass `retry` while the screen says that something could not be loaded. It is called regularly then, as the phone may only
 * have been in a tunnel.
 */
export function useRegularRetry(retry: (() => void) | undefined): void {
  const ticks = useTicks();
  const onTick = useEffectEvent(() => retry?.());
  useEffect(() => {
    if (ticks > 0) onTick();
  }, [ticks]);
}
