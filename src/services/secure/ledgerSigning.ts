import type { Transaction } from 'algosdk';

import { errorMessage } from '@/utils/errors/errorMessage';
import { updateLedgerAccountDevice } from '@/services/accounts/ledger/ledgerAssociation';
import { LedgerAccountError } from '@/services/model/errors';
import type { LedgerAccountRecord } from '@/services/model/types';
import { ensureLedgerDeviceReady } from './ledgerReadiness';

/** Has the account's device sign and gives the encoded signed transaction. */
export async function signWithLedger(
  transaction: Transaction,
  account: LedgerAccountRecord,
): Promise<Uint8Array> {
  try {
    await ensureLedgerDeviceReady(account);
    const { ledgerAlgorandService } = await import('@/services/ledger/app/algorandApp');
    const { signedTransaction } = await ledgerAlgorandService.signTransaction({
      transaction,
      derivationIndex: account.derivationIndex,
      signerAddress: account.address,
    });
    await followDevice(account);
    return signedTransaction;
  } catch (cause) {
    console.error('Ledger Signing Error:', cause);
    if (cause instanceof LedgerAccountError) throw cause;
    throw new LedgerAccountError(
      `Failed to sign transaction with Ledger device: ${errorMessage(cause)}`,
      undefined,
      { cause },
    );
  }
}

/** The device that has signed is the account's from then on, also under a new id. */
async function followDevice({ id, deviceId }: LedgerAccountRecord): Promise<void> {
  const { ledgerTransportService } = await import('@/services/ledger/transport/transportService');
  const device = ledgerTransportService.getConnectedDevice();
  if (!device || device.id === deviceId) return;
  await updateLedgerAccountDevice(id, device).catch((error) =>
    console.warn('The new id of a Ledger could not be stored:', error),
  );
}
