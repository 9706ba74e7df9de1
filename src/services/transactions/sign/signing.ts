import type { Transaction } from 'algosdk';

import { toError } from '@/utils/errors/errorCauses';
import { wait } from '@/utils/async/wait';
import { LedgerUserRejectedError } from '@/services/model/errors';
import type { NetworkId } from '@/services/network/networks';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { assertCurrent, SigningCancelledError } from '@/services/transactions/cancellation';
import { buildUserFacingLedgerMessage, toLedgerFriendlyError } from './ledgerErrors';
import { findLedgerSigner, recoverLedger } from './ledgerSigner';
import { naming } from '@/utils/errors/naming';
import type { SigningCallbacks } from '@/services/transactions/types';

const MAX_RETRIES = 2;
const FIRST_PAUSE = 400;

interface SigningTask {
  /** One transaction, or a group in its order. */
  transactions: readonly Transaction[];
  address: string;
  pin?: string;
  networkId?: NetworkId;
  callbacks?: SigningCallbacks;
}

/** Encoded signed transactions in the order of the group. */
export async function signAll(task: SigningTask): Promise<Uint8Array[]> {
  const { transactions, address, pin, networkId, callbacks } = task;
  if (!(await findLedgerSigner(address, networkId)))
    return SecureKeyManager.signTransactions(transactions, address, pin, networkId);

  // The user looks at each on the device
  const total = transactions.length;
  const signed: Uint8Array[] = [];
  for (const [i, transaction] of transactions.entries()) {
    const index = i + 1;
    assertCurrent(callbacks);
    callbacks?.onLedgerPrompt?.({ index, total });
    try {
      signed.push(await SecureKeyManager.signTransaction(transaction, address, pin, networkId));
    } catch (error) {
      callbacks?.onLedgerRejected?.({ index, total, error: toError(error) });
      throw error;
    }
    callbacks?.onLedgerSigned?.({ index, total });
  }
  return signed;
}

/** Tries again after whatever may pass, a Ledger made ready in between; a refusal by the user is final. */
export async function signWithRecovery(task: SigningTask): Promise<Uint8Array[]> {
  const { address, networkId, callbacks } = task;
  const retries = callbacks?.guidesLedger ? 0 : MAX_RETRIES;
  for (let attempt = 0; ; attempt++) {
    const isLast = attempt === retries;
    try {
      if (attempt > 0) {
        await recoverLedger(address, networkId, isLast);
        await wait(FIRST_PAUSE * 2 ** (attempt - 1));
      }
      assertCurrent(callbacks);
      return await naming('Transaction signing failed', () => signAll(task));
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
      if (isLast) throw new Error(buildUserFacingLedgerMessage(failure), { cause: error });
    }
  }
}
