import { useEffect, useEffectEvent } from 'react';

import { useTicks } from '@/components/hooks/useTicks';
import { useVisibility } from '@/components/hooks/useVisibility';
import type { LoadOutcome } from '@/stores/wallet/types';
import { useAuth } from '@/stores/auth/AuthProvider';

/**
 * Has a history loaded whenever somebody comes to look at it, and again while they do: another phone may have paid
 * meanwhile. Also when what was loaded is gone, as after a change of the network. `subject` is whose and what history
 * it is.
 */
export function useHistoryLoading(
  subject: string | undefined,
  { outcome, isLoading }: { outcome?: LoadOutcome; isLoading: boolean },
  load: () => Promise<void>,
): void {
  const { updateActivity } = useAuth();
  const { isVisible } = useVisibility();
  const isMissing = !outcome && !isLoading;
  const ticks = useTicks();

  const loadOnView = useEffectEvent(() => {
    updateActivity();
    void load();
  });
  const loadAgain = useEffectEvent(() => void load());

  useEffect(() => {
    if (subject !== undefined && isVisible) loadOnView();
  }, [subject, isVisible]);
  useEffect(() => {
    if (subject !== undefined && isVisible && (isMissing || ticks > 0)) loadAgain();
  }, [subject, isVisible, isMissing, ticks]);
}
