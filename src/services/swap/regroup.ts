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
 * A provider's group with more at its end, base64. The whole gets another id, under which a logic signature still
 * holds, and one with a key only if its owner signs again. Nothing when that is missing.
 */
export async function extendGroup(
  { unsignedTransactions, signAgain }: SwapQuote,
  added: readonly Transaction[],
): Promise<string[] | undefined> {
  const members = unsignedTransactions.map(decodeEntry);
  const group = assignGroupID([...members.map(({ txn }) => txn!), ...added].map(ungrouped));
  const signed = await Promise.all(
    group.map(async (txn, place) => {
      if (!members[place]?.isSigned) return txn.toByte();
      const { lsig, sgnr } = decodeSignedTransaction(base64ToBytes(unsignedTransactions[place]!));
      if (lsig) return encodeMsgpack(new SignedTransaction({ txn, lsig, sgnr }));
      return signAgain?.(group, place);
    }),
  );
  return signed.every((bytes) => bytes !== undefined) ? signed.map(bytesToBase64) : undefined;
}
