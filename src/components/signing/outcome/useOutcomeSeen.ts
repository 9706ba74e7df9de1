import { useEffect } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { isInForeground } from '@/platform/runtime/foreground';
import { acknowledgeOutcome } from '@/services/transactions/send/journal';
import type { SendOutcome } from '@/services/transactions/send/outcome';
import { isLocked } from '@/stores/auth/lockState';

/** What is on the screen for less than this, and then covered, was not read. */
const READING_TIME = 1500;

/** For a screen that shows an outcome: it is seen once it was in view for a moment, or the user moves on. */
export function useOutcomeSeen(outcome: SendOutcome | undefined): void {
  const { isVisible } = useVisibility();

  useEffect(() => {
    if (!outcome || !isVisible) return;
    const acknowledge = () => {
      if (isInForeground() && !isLocked()) void acknowledgeOutcome(outcome);
    };
    const timer = setTimeout(acknowledge, READING_TIME);
    return () => {
      clearTimeout(timer);
      acknowledge();
    };
  }, [outcome, isVisible]);
}
