import type { Transaction } from 'algosdk';

import { AccountType } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { findSigner } from '@/services/secure/signers';
import { SigningCancelledError } from '@/services/transactions/cancellation';

export type LedgerWait = 'waiting_for_connection' | 'waiting_for_confirmation';

/** Whoever keeps the user company while a Ledger is waited for, which may be for ever. */
export interface LedgerWatch {
  /** Without a stage the wait is over, and there is no way back any more. */
  onWait(stage?: LedgerWait): void;
  /** Ends the wait; nothing is submitted then. */
  signal: AbortSignal;
}

/** Why a holding of the account can't be changed from here, if so. */
export async function refusalToSign(
  address: string,
  networkId: NetworkId,
): Promise<string | undefined> {
  const { place, refusal } = await findSigner(address, networkId);
  return place === 'remote'
    ? 'This account signs on an air-gapped signer, with which assets cannot be added or removed here.'
    : refusal;
}

export async function signHoldingChange(
  transaction: Transaction,
  { networkId, pin, watch }: { networkId: NetworkId; pin?: string; watch?: LedgerWatch },
): Promise<Uint8Array> {
  const address = transaction.sender.toString();
  const sign = () => SecureKeyManager.signTransaction(transaction, address, pin, networkId);
  const { holder } = await findSigner(address, networkId);
  if (!watch || holder?.type !== AccountType.LEDGER) return sign();

  const { ledgerTransportService } = await import('@/services/ledger/transport/transportService');
  const givenUp = new Promise<never>((_, reject) =>
    watch.signal.addEventListener('abort', () => {
      ledgerTransportService.cancelConnect();
      reject(new SigningCancelledError());
    }),
  );
  try {
    watch.onWait('waiting_for_connection');
    await Promise.race([SecureKeyManager.ensureLedgerDeviceReady(holder), givenUp]);
    watch.onWait('waiting_for_confirmation');
    return await Promise.race([sign(), givenUp]);
  } finally {
    watch.onWait();
  }
}
