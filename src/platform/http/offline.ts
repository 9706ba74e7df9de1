import { useEffect, useState } from 'react';

import { RequestFailure } from '@/utils/errors/RequestFailure';

let isOffline = false;
let decision: Promise<void> | undefined;

/** Has nothing asked of any network in this run if the answer is yes, and nothing before it has come. */
export function disableNetworkIf(answer: Promise<boolean>): void {
  isOffline = true;
  decision = answer.then((isMeant) => {
    isOffline = isMeant;
  });
}

/** Stands before every request. */
export async function assertNetworkAllowed(): Promise<void> {
  await decision;
  if (isOffline) throw new RequestFailure('noConnection');
}

/** For pictures from outside, which the system loads by itself. */
export function useStaysOffline(): boolean {
  const [isKept, setIsKept] = useState(isOffline);
  useEffect(() => {
    void decision?.then(() => setIsKept(isOffline));
  }, []);
  return isKept;
}
