import { useEffect, useState } from 'react';

const SLOW_AFTER_MS = 10_000;

/** Shown when the network takes longer than that to confirm a transaction. */
export const SLOW_NETWORK_TEXT =
  'The network takes longer than usual. Your transaction goes on without you.';

/** Returns whether a phase has lasted so long that the user should be able to leave. */
export function useIsSlow(phase: string): boolean {
  const [slowPhase, setSlowPhase] = useState<string>();
  useEffect(() => {
    const timer = setTimeout(() => setSlowPhase(phase), SLOW_AFTER_MS);
    return () => {
      clearTimeout(timer);
      setSlowPhase(undefined);
    };
  }, [phase]);
  return slowPhase === phase;
}
