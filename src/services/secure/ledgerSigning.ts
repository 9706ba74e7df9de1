import type { Transaction } from 'algosdk';

import { updateLedgerAccountDevice } from '@/services/accounts/ledger/ledgerAssociation';
import type { LedgerDeviceInfo, LedgerCallbacks, LedgerField } from '@/services/ledger/types';
import type { LedgerAccountRecord } from '@/services/model/types';

/** The position of a signature among those requested, counted from 1. */
export interface SigningStep {
  index: number;
  total: number;
}

/** Callbacks for the progress of signing on a Ledger. */
export interface LedgerSigningCallbacks extends LedgerCallbacks {
  onLedgerPrompt?: (step: SigningStep, shown: LedgerField[]) => void;
  onLedgerSigned?: (step: SigningStep) => void;
  onLedgerRejected?: (step: SigningStep & { error: Error }) => void;
}

// Loaded on demand, as most users have no Ledger
const loadLedgerServices = async () => ({
  ...(await import('@/services/ledger/app/algorandApp')),
  ...(await import('@/services/ledger/app/shownFields')),
  ...(await import('@/services/ledger/app/whenReady')),
});

/** Resolves when a Ledger is connected and its Algorand app responds. */
export async function ensureLedgerDeviceReady(
  account: LedgerAccountRecord,
  watch: LedgerCallbacks = {},
): Promise<LedgerDeviceInfo> {
  const { whenReady } = await loadLedgerServices();
  return whenReady(account, watch, async (device) => {
    // Another device's id is only stored after it has signed with the account's key
    if (device.id === account.deviceId) await updateLedgerAccountDevice(account.id, device);
    return device;
  });
}

/**
 * Rejects if the connected Ledger doesn't have the account's key. Only the key tells whether it is another device, or
 * one that was reset.
 */
export async function requireLedgerKey(
  account: LedgerAccountRecord,
  watch: LedgerCallbacks = {},
): Promise<void> {
  const { ledgerAlgorandService, whenReady } = await loadLedgerServices();
  const { address, derivationIndex } = account;
  await whenReady(account, watch, () => ledgerAlgorandService.requireKey(address, derivationIndex));
}

/** Signs the transactions one after another on the account's Ledger, and returns them encoded. */
export async function signWithLedger(
  transactions: readonly Transaction[],
  account: LedgerAccountRecord,
  watch: LedgerSigningCallbacks = {},
): Promise<Uint8Array[]> {
  const { ledgerAlgorandService, listShownFields, whenReady } = await loadLedgerServices();
  const { address: signerAddress, derivationIndex } = account;
  const signed: Uint8Array[] = [];
  for (const [i, transaction] of transactions.entries()) {
    const step = { index: i + 1, total: transactions.length };
    const { signedTransaction } = await whenReady(account, watch, async (device) => {
      watch.onLedgerPrompt?.(step, listShownFields(transaction));
      const request = { transaction, derivationIndex, signerAddress };
      const answer = await ledgerAlgorandService.signTransaction(request).catch((error) => {
        watch.onLedgerRejected?.({ ...step, error });
        throw error;
      });
      // The device has the account's key, so its id is stored, which may have changed
      await updateLedgerAccountDevice(account.id, device).catch((error) =>
        console.warn('The new id of a Ledger could not be stored:', error),
      );
      return answer;
    });
    signed.push(signedTransaction);
    watch.onLedgerSigned?.(step);
  }
  return signed;
}
