/*
 * Holds an action on a Ledger account back until the device has answered for its key, and runs it
 * at once for other accounts. `prove` marks its wait with a fresh object in a ref. The effect's
 * cleanup, on a new `choice` or an unmount, clears that mark and cancels the connection, so an
 * answer that still arrives counts for nothing.
 */
import { useEffect, useRef, useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import { ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { requireLedgerKey } from '@/services/secure/ledgerReadiness';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { toError } from '@/utils/errors/errorCauses';

/** Lets nothing pass to a Ledger that has not shown the key. The wait ends when `choice` changes. */
export function useLedgerProof(choice: string) {
  const wait = useRef<object>(undefined);
  const [isWaiting, setIsWaiting] = useState(false);

  useEffect(
    () => () => {
      // With no wait of its own pending, the hook must leave the shared transport service alone.
      if (!wait.current) return;
      wait.current = undefined;
      setIsWaiting(false);
      ledgerTransportService.cancelConnect();
    },
    [choice],
  );

  async function prove(target: AccountRecord, onProven: () => void): Promise<void> {
    const holder = ownAccount(target);
    if (holder.type !== AccountType.LEDGER) return onProven();
    // An object equals no other, so the check after the await tells this wait from a later one,
    // even for the same account.
    const own = (wait.current = {});
    setIsWaiting(true);
    // Success becomes `undefined` and failure an error value, so the check for an outdated wait
    // comes before either is acted on.
    const failure = await requireLedgerKey(holder).then(() => undefined, toError);
    if (wait.current !== own) return;
    wait.current = undefined;
    setIsWaiting(false);
    if (failure) showDialog('Verification Failed', explainFailure(failure));
    else onProven();
  }

  return { isWaiting, prove };
}
