import { useEffect } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { isInForeground } from '@/platform/runtime/foreground';
import { acknowledgeOutcome } from '@/services/transactions/send/journal';
import type { SendOutcome } from '@/services/transactions/send/outcome';
import { isLocked } from '@/stores/auth/lockState';

/** An outcome counts as read after this time. It doesn't if the app is locked or left before. */
const READING_MS = 1500;

/**
 * For screens that show an outcome: acknowledges it once it has been visible for a moment, or the user has moved on.
 */
export function useOutcomeSeen(outcome: SendOutcome | undefined): void {
  const { isVisible } = useVisibility();

  useEffect(() => {
    if (!outcome || !isVisible) return;
    const acknowledge = () => {
      if (isInForeground() && !isLocked()) void acknowledgeOutcome(outcome);
    };
    const timer = setTimeout(acknowledge, READING_MS);
    return () => {
      clearTimeout(timer);
      acknowledge();
    };
  }, [outcome, isVisible]);
}
