import { useEffect, useEffectEvent } from 'react';

import { useTicks } from '@/components/hooks/useTicks';
import { useVisibility } from '@/components/hooks/useVisibility';
import { lateOutcomes } from '@/services/transactions/lateOutcomes';
import type { LoadOutcome } from '@/stores/wallet/types';
import { useAuth } from '@/stores/auth/AuthProvider';

/**
 * Loads a history whenever its screen becomes visible, and regularly while it is visible. Also loads it again if it was
 * removed from the store, for example by a change of the network, and if the user is told that a transaction has ended
 * otherwise than expected. `subject` identifies the history.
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
  useEffect(() => {
    if (subject === undefined || !isVisible) return;
    return lateOutcomes.on('corrected', () => loadAgain());
  }, [subject, isVisible]);
}
