import type { Transaction } from 'algosdk';

import { withErrorContext } from '@/utils/errors/withErrorContext';
import { wait } from '@/utils/async/wait';
import { LedgerUserRejectedError } from '@/services/model/errors';
import type { NetworkId } from '@/services/network/networks';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { findSigner, type Signer } from '@/services/secure/signers';
import { assertNotCancelled, SigningCancelledError } from '@/services/transactions/cancellation';
import type { SigningCallbacks } from '@/services/transactions/types';
import { buildUserFacingLedgerMessage, toLedgerFriendlyError } from './ledgerErrors';

const MAX_RETRIES = 2;
const FIRST_RETRY_DELAY_MS = 400;

export interface SigningOptions {
  address: string;
  pin?: string;
  networkId?: NetworkId;
  /** The signer of the address on this network, if it is already known. */
  signer?: Signer;
  callbacks?: SigningCallbacks;
}

/** The account's key is on a signer phone, and `signRemotely` is missing. */
export class RemoteSignerRequiredError extends Error {
  override readonly name = 'RemoteSignerRequiredError';
}

/** Throws if nobody can sign. */
export function assertCanSign(signer: Signer, callbacks?: SigningCallbacks): void {
  if (signer.keyLocation === 'none') throw new Error(signer.cannotSignReason);
  if (signer.keyLocation === 'remote' && !callbacks?.signRemotely)
    throw new RemoteSignerRequiredError(
      'This account uses remote signing via QR codes. Please use the remote signer flow instead of direct signing.',
    );
}

/**
 * Returns the encoded signed transactions in group order, for every kind of signer. Retries after temporary errors, but
 * not if the user has rejected the request.
 */
export async function signTransactions(
  transactions: readonly Transaction[],
  { address, pin, networkId, callbacks, ...known }: SigningOptions,
): Promise<Uint8Array[]> {
  let signer = known.signer ?? (await findSigner(address, networkId));
  assertCanSign(signer, callbacks);
  if (signer.keyLocation === 'remote') return callbacks!.signRemotely!(transactions, signer);

  const isWatched = signer.keyLocation === 'ledger' && callbacks?.onLedgerStage;
  const retries = isWatched ? 0 : MAX_RETRIES; // with `onLedgerStage`, the key manager itself waits for the Ledger
  for (let attempt = 0; ; attempt++) {
    try {
      assertNotCancelled(callbacks);
      const options = { ...callbacks, signer };
      return await withErrorContext('Transaction signing failed', () =>
        SecureKeyManager.signTransactions(transactions, address, pin, networkId, options),
      );
    } catch (error) {
      assertNotCancelled(callbacks);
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
    await wait(FIRST_RETRY_DELAY_MS * 2 ** attempt);
    if (signer.failure) signer = await findSigner(address, networkId);
  }
}
