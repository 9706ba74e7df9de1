import { useEffect, useRef, useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { requireLedgerKey } from '@/services/secure/ledgerSigning';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { toError } from '@/utils/errors/errorCauses';

/** Lets nothing pass to a Ledger that has not shown the key. The wait ends when `choice` changes. */
export function useLedgerProof(choice: string) {
  const wait = useRef<AbortController>(undefined);
  const [isWaiting, setIsWaiting] = useState(false);

  useEffect(
    () => () => {
      wait.current?.abort();
      setIsWaiting(false);
    },
    [choice],
  );

  async function prove(target: AccountRecord, onProven: () => void): Promise<void> {
    const holder = ownAccount(target);
    if (holder.type !== AccountType.LEDGER) return onProven();
    const { signal } = (wait.current = new AbortController());
    setIsWaiting(true);
    const failure = await requireLedgerKey(holder, { signal }).then(() => undefined, toError);
    if (signal.aborted) return;
    setIsWaiting(false);
    if (failure) showDialog('Verification Failed', explainFailure(failure));
    else onProven();
  }

  return { isWaiting, prove };
}
