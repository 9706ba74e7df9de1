import {
  assignGroupID,
  base64ToBytes,
  bytesToBase64,
  decodeSignedTransaction,
  encodeMsgpack,
  SignedTransaction,
  type Transaction,
} from 'algosdk';

import { ungrouped } from '@/services/transactions/review/batchRisks';
import { decodeEntry } from '@/services/transactions/review/reviewTransactions';
import type { SwapQuote } from './types';

/**
 * Adds transactions to the end of a provider's group, and returns it in Base64. This changes the group id: logic
 * signatures stay valid, but the provider must sign its other transactions again. Undefined if it can't.
 */
export async function extendGroup(
  { unsignedTransactions, signAgain }: SwapQuote,
  added: readonly Transaction[],
): Promise<string[] | undefined> {
  const members = unsignedTransactions.map(decodeEntry);
  const group = assignGroupID([...members.map(({ txn }) => txn!), ...added].map(ungrouped));
  const signed = await Promise.all(
    group.map(async (txn, index) => {
      if (!members[index]?.isSigned) return txn.toByte();
      const { lsig, sgnr } = decodeSignedTransaction(base64ToBytes(unsignedTransactions[index]!));
      if (lsig) return encodeMsgpack(new SignedTransaction({ txn, lsig, sgnr }));
      return signAgain?.(group, index);
    }),
  );
  return signed.every((bytes) => bytes !== undefined) ? signed.map(bytesToBase64) : undefined;
}
