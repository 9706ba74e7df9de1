import type { Transaction } from 'algosdk';

import { updateLedgerAccountDevice } from '@/services/accounts/ledger/ledgerAssociation';
import type { LedgerDeviceInfo, LedgerWatch } from '@/services/ledger/types';
import type { LedgerAccountRecord } from '@/services/model/types';

/** Position among the signatures that are asked for, counted from 1. */
export interface SigningStep {
  index: number;
  total: number;
}

/** Whoever leads the user through the questions on a Ledger. */
export interface LedgerSigningWatch extends LedgerWatch {
  onLedgerPrompt?: (step: SigningStep) => void;
  onLedgerSigned?: (step: SigningStep) => void;
  onLedgerRejected?: (step: SigningStep & { error: Error }) => void;
}

// Loaded only when there is a Ledger to use
const load = async () => ({
  ...(await import('@/services/ledger/app/algorandApp')),
  ...(await import('@/services/ledger/app/whenReady')),
});

/** Resolves once a device with the account's key is connected and its Algorand app answers. */
export async function ensureLedgerDeviceReady(
  account: LedgerAccountRecord,
  watch: LedgerWatch = {},
): Promise<LedgerDeviceInfo> {
  const { whenReady } = await load();
  return whenReady(account, watch, async (device) => {
    // Another one may tell any key as its own: the account follows it once it has signed
    if (device.id === account.deviceId) await updateLedgerAccountDevice(account.id, device);
    return device;
  });
}

/**
 * Fails unless the account's own Ledger is at hand. One that was reset, or another one of its model, looks
 * the same until it is asked for the key.
 */
export async function requireLedgerKey(
  account: LedgerAccountRecord,
  watch: LedgerWatch = {},
): Promise<void> {
  const { ledgerAlgorandService, whenReady } = await load();
  const { address, derivationIndex } = account;
  await whenReady(account, watch, () => ledgerAlgorandService.requireKey(address, derivationIndex));
}

/** Has the account's device sign one after another, and gives the encoded signed transactions. */
export async function signWithLedger(
  transactions: readonly Transaction[],
  account: LedgerAccountRecord,
  watch: LedgerSigningWatch = {},
): Promise<Uint8Array[]> {
  const { ledgerAlgorandService, whenReady } = await load();
  const { address: signerAddress, derivationIndex } = account;
  const signed: Uint8Array[] = [];
  for (const [i, transaction] of transactions.entries()) {
    const step = { index: i + 1, total: transactions.length };
    const { signedTransaction } = await whenReady(account, watch, async (device) => {
      watch.onLedgerPrompt?.(step);
      const request = { transaction, derivationIndex, signerAddress };
      const answer = await ledgerAlgorandService.signTransaction(request).catch((error) => {
        watch.onLedgerRejected?.({ ...step, error });
        throw error;
      });
      // The device that has signed is the account's from then on, also under a new id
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
