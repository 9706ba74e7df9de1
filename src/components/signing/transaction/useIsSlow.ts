import { useEffect, useState } from 'react';

const USUAL = 10_000;

/** What to say once something that is on its way takes so long. */
export const GOES_ON = 'The network takes longer than usual. Your transaction goes on without you.';

/** Whether a phase lasts so long that people want a way out. */
export function useIsSlow(phase: string): boolean {
  const [slowPhase, setSlowPhase] = useState<string>();
  useEffect(() => {
    const timer = setTimeout(() => setSlowPhase(phase), USUAL);
    return () => {
      clearTimeout(timer);
      setSlowPhase(undefined);
    };
  }, [phase]);
  return slowPhase === phase;
}
