import { useEffect, useState } from 'react';

import { RequestFailure } from '@/utils/errors/RequestFailure';
import { reportRequest } from './reconnections';

let isNetworkDisabled = false;
let decision: Promise<void> | undefined;

/** Disables all requests until the app restarts if the promise resolves to true. Until then all requests wait. */
export function disableNetworkIf(shouldDisable: Promise<boolean>): void {
  isNetworkDisabled = true;
  decision = shouldDisable.then((isDisabled) => {
    isNetworkDisabled = isDisabled;
  });
}

/** Every request must await this first. */
export async function assertNetworkAllowed(): Promise<void> {
  await decision;
  if (!isNetworkDisabled) return;
  reportRequest(false);
  throw new RequestFailure('noConnection');
}

/** For pictures, whose requests are made by the system and don't pass `assertNetworkAllowed`. */
export function useIsNetworkDisabled(): boolean {
  const [isDisabled, setIsDisabled] = useState(isNetworkDisabled);
  useEffect(() => {
    void decision?.then(() => setIsDisabled(isNetworkDisabled));
  }, []);
  return isDisabled;
}
