import {
  getLedgerSigningDetails,
  type LedgerSigningInfo,
} from '@/services/accounts/ledger/ledgerDetails';
import { LedgerAppNotOpenError } from '@/services/model/errors';
import { AccountType } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { ensureLedgerDeviceReady } from '@/services/secure/ledgerReadiness';
import { findSigner } from '@/services/secure/signers';

/** The Ledger account that signs for the address on the network, or null when another key does. */
export async function findLedgerSigner(
  address: string,
  networkId?: NetworkId,
): Promise<LedgerSigningInfo | null> {
  const { holder } = await findSigner(address, networkId);
  return holder?.type === AccountType.LEDGER ? getLedgerSigningDetails(holder) : null;
}

/** Before another attempt: the device connected again, with the Algorand app open. */
export async function recoverLedger(
  address: string,
  networkId: NetworkId | undefined,
  isLastAttempt: boolean,
): Promise<void> {
  const { holder } = await findSigner(address, networkId);
  if (holder?.type !== AccountType.LEDGER) return;
  try {
    await ensureLedgerDeviceReady(holder);
  } catch (error) {
    if (isLastAttempt && error instanceof LedgerAppNotOpenError) throw error;
    console.warn('[TransactionService] Ledger recovery failed:', error);
  }
}
