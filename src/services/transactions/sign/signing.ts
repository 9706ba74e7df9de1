import type { Transaction } from 'algosdk';

import { withErrorContext } from '@/utils/errors/withErrorContext';
import { wait } from '@/utils/async/wait';
import { LedgerUserRejectedError } from '@/services/model/errors';
import type { NetworkId } from '@/services/network/networks';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { findSigner, type Signer } from '@/services/secure/signers';
import { assertCurrent, SigningCancelledError } from '@/services/transactions/cancellation';
import type { SigningCallbacks } from '@/services/transactions/types';
import { buildUserFacingLedgerMessage, toLedgerFriendlyError } from './ledgerErrors';

const MAX_RETRIES = 2;
const FIRST_PAUSE = 400;

/** On whose behalf something is signed, and with whose help. */
export interface Signing {
  address: string;
  pin?: string;
  networkId?: NetworkId;
  /** Who signs for the address on the network, where that has been asked already. */
  signer?: Signer;
  callbacks?: SigningCallbacks;
}

/** The account's key is on another phone, which the signing controller asks by QR code. */
export class RemoteSignerRequiredError extends Error {
  override readonly name = 'RemoteSignerRequiredError';
}

/** Before anything else is done: fails unless somebody can sign. */
export function assertCanSign(signer: Signer, callbacks?: SigningCallbacks): void {
  if (signer.keyLocation === 'none') throw new Error(signer.cannotSignReason);
  if (signer.keyLocation === 'remote' && !callbacks?.signRemotely)
    throw new RemoteSignerRequiredError(
      'This account uses remote signing via QR codes. Please use the remote signer flow instead of direct signing.',
    );
}

/**
 * Encoded signed transactions in the order of the group, wherever the key is. Tries again after whatever may pass; a
 * refusal by the user is final.
 */
export async function signTransactions(
  transactions: readonly Transaction[],
  { address, pin, networkId, callbacks, ...known }: Signing,
): Promise<Uint8Array[]> {
  let signer = known.signer ?? (await findSigner(address, networkId));
  assertCanSign(signer, callbacks);
  if (signer.keyLocation === 'remote') return callbacks!.signRemotely!(transactions, signer);

  const isWatched = signer.keyLocation === 'ledger' && callbacks?.onLedgerStage;
  const retries = isWatched ? 0 : MAX_RETRIES; // what may pass is waited for
  for (let attempt = 0; ; attempt++) {
    try {
      assertCurrent(callbacks);
      const how = { ...callbacks, signer };
      return await withErrorContext('Transaction signing failed', () =>
        SecureKeyManager.signTransactions(transactions, address, pin, networkId, how),
      );
    } catch (error) {
      assertCurrent(callbacks);
      const failure = toLedgerFriendlyError(error, { attemptCount: attempt });
      console.warn(
        `[TransactionService] Signing attempt ${attempt + 1}: ${failure.code}`,
        failure.message,
      );
      if (failure.code === 'LEDGER_USER_REJECTED')
        throw new LedgerUserRejectedError(new SigningCancelledError().message, { cause: error });
      if (!failure.retryable) throw error;
      if (attempt === retries)
        throw new Error(buildUserFacingLedgerMessage(failure), { cause: error });
    }
    await wait(FIRST_PAUSE * 2 ** attempt);
    if (signer.failure) signer = await findSigner(address, networkId);
  }
}
