import { useEffect } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { isInForeground } from '@/platform/runtime/foreground';
import { acknowledgeOutcome, noteShownOutcome } from '@/services/transactions/send/journal';
import type { SendOutcome } from '@/services/transactions/send/outcome';
import { isLocked } from '@/stores/auth/lockState';

/** An outcome counts as read after this time. If the app is locked or left before, it was only shown. */
const READING_MS = 1500;

export const isUserPresent = (): boolean => isInForeground() && !isLocked();

/**
 * For screens that show an outcome: acknowledges it once it has been visible for a moment, or the user has moved on.
 */
export function useOutcomeSeen(outcome: SendOutcome | undefined): void {
  const { isVisible } = useVisibility();

  useEffect(() => {
    if (!outcome || !isVisible) return;
    void noteShownOutcome(outcome);
    const acknowledge = () => {
      if (isUserPresent()) void acknowledgeOutcome(outcome);
    };
    const timer = setTimeout(acknowledge, READING_MS);
    return () => {
      clearTimeout(timer);
      acknowledge();
    };
  }, [outcome, isVisible]);
}
