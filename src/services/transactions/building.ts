import { assignGroupID, type SuggestedParams, type Transaction } from 'algosdk';

import { isValidAddress } from '../../utils/address';
import type { NetworkService } from '../network/NetworkService';
import type { SingleTransaction, TransactionGroup } from './types';

const MAX_GROUP_SIZE = 16;
const DISTINCT_VALIDITIES = 100;
let builds = 0;

/**
 * The node's suggested parameters. Two equal payments built in the same round would be one and the
 * same transaction, and the second would never happen: so the validity of each build ends elsewhere.
 */
export async function getFreshParams(network: NetworkService): Promise<SuggestedParams> {
  const params = await network.getSuggestedParams();
  const shorter = builds++ % DISTINCT_VALIDITIES;
  return { ...params, lastValid: BigInt(params.lastValid) - BigInt(shorter) };
}

export const encodeNote = (note?: string) => (note ? new TextEncoder().encode(note) : undefined);

export function asSingle(txn: Transaction): SingleTransaction {
  return { txn, txnBytes: txn.toByte() };
}

export function asGroup(transactions: Transaction[], needsMbrPayment: boolean): TransactionGroup {
  if (transactions.length > MAX_GROUP_SIZE)
    throw new Error(
      `This takes ${transactions.length} transactions, and at most ${MAX_GROUP_SIZE} can go together. Choose fewer at once.`,
    );
  if (transactions.length > 1) assignGroupID(transactions);
  return { transactions, txnBytes: transactions.map((txn) => txn.toByte()), needsMbrPayment };
}

export function assertAddress(address: string, role: 'sender' | 'recipient' | 'owner'): void {
  if (!isValidAddress(address)) throw new Error(`Invalid ${role} address: ${address}`);
}
