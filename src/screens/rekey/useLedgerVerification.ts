import { useEffect, useRef, useState } from 'react';

import { handleBluetoothRefusal } from '@/components/ledger/bluetoothRefusal';
import { showDialog } from '@/platform/dialogs/dialogs';
import { ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { requireLedgerKey } from '@/services/secure/ledgerSigning';
import { explainFailure } from '@/services/transactions/explainFailure';
import { toError } from '@/utils/errors/errorCauses';

/**
 * Verifies that the Ledger has the key of the target before an account is rekeyed to it. This stops waiting for the
 * device when `choice` changes.
 */
export function useLedgerVerification(choice: string) {
  const controller = useRef<AbortController>(undefined);
  const [isWaiting, setIsWaiting] = useState(false);

  useEffect(
    () => () => {
      controller.current?.abort();
      setIsWaiting(false);
    },
    [choice],
  );

  async function verify(target: AccountRecord, onVerified: () => void): Promise<void> {
    const own = ownAccount(target);
    if (own.type !== AccountType.LEDGER) return onVerified();
    const { signal } = (controller.current = new AbortController());
    setIsWaiting(true);
    const failure = await requireLedgerKey(own, { signal }).then(() => undefined, toError);
    if (signal.aborted) return;
    setIsWaiting(false);
    if (!failure) onVerified();
    else if (!handleBluetoothRefusal(failure))
      showDialog('Verification Failed', explainFailure(failure));
  }

  return { isWaiting, verify };
}
