import { useEffect, useState } from 'react';

/** What is over sooner needs no notice: it would only flash. */
const MOMENT = 500;

/** Whether something has been going on for a while. */
export function useLasting(isGoingOn: boolean): boolean {
  const [hasLasted, setHasLasted] = useState(false);
  useEffect(() => {
    if (!isGoingOn) return;
    const timer = setTimeout(() => setHasLasted(true), MOMENT);
    return () => {
      clearTimeout(timer);
      setHasLasted(false);
    };
  }, [isGoingOn]);
  return isGoingOn && hasLasted;
}
