import { useEffect, useState } from 'react';

const USUAL = 10_000;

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
