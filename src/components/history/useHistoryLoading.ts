import { useEffect, useEffectEvent } from 'react';

import { useTicks } from '@/components/hooks/useTicks';
import { useVisibility } from '@/components/hooks/useVisibility';
import { lateOutcomes } from '@/services/transactions/lateOutcomes';
import { useAuth } from '@/stores/auth/AuthProvider';

/**
 * Loads a history whenever its screen becomes visible, and regularly while it is visible. Also loads it again if the user
 * is told that a transaction has ended otherwise than expected. `subject` identifies the history.
 */
export function useHistoryLoading(subject: string | undefined, load: () => Promise<void>): void {
  const { updateActivity } = useAuth();
  const { isVisible } = useVisibility();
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
    if (subject !== undefined && isVisible && ticks > 0) loadAgain();
  }, [subject, isVisible, ticks]);
  useEffect(() => {
    if (subject === undefined || !isVisible) return;
    return lateOutcomes.on('corrected', () => loadAgain());
  }, [subject, isVisible]);
}
