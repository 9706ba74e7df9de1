import {
  getLedgerSigningDetails,
  type LedgerSigningInfo,
} from '@/services/accounts/ledger/ledgerDetails';
import { LedgerAppNotOpenError } from '@/services/model/errors';
import { AccountType } from '@/services/model/types';
import { ledgerAlgorandService } from '@/services/ledger/app/algorandApp';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { NetworkId } from '@/services/network/networks';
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
  const signer = await findLedgerSigner(address, networkId);
  if (!signer) return;
  try {
    if (ledgerTransportService.getConnectedDevice()?.id !== signer.deviceId)
      await ledgerTransportService.connect(signer.deviceId);
  } catch (error) {
    console.warn('[TransactionService] Ledger reconnection failed:', error);
  }
  try {
    await ledgerAlgorandService.verifyApp({ requireAppOpen: true });
  } catch (error) {
    if (isLastAttempt && error instanceof LedgerAppNotOpenError) throw error;
    console.warn('[TransactionService] Ledger app check failed:', error);
  }
}
