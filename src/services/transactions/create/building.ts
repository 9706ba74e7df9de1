import { assignGroupID, bytesToBase64, type SuggestedParams, type Transaction } from 'algosdk';

import { isValidAddress } from '@/utils/codecs/address';
import { networkOfGenesisHash } from '@/services/network/genesisHashes';
import type { NetworkService } from '@/services/network/NetworkService';
import type { SingleTransaction, TransactionGroup } from '@/services/transactions/types';
import { assertCost, assertUsualFee, withHeadroom } from './fees';

const MAX_GROUP_SIZE = 16;
/**
 * Rounds, less than 20 minutes. Until it expires, a payment whose answer was lost stands in the way of an equal one. The
 * same for all: then a later one keeps the lease that they share until no earlier one can be confirmed any more.
 */
const LIFE = 400n;
const DISTINCT_VALIDITIES = 100;
let builds = 0;

/**
 * The node's suggested parameters. Two equal payments built in the same round would be one and the
 * same transaction, and the second would never happen: so the validity of each build begins elsewhere.
 */
export async function getFreshParams(network: NetworkService): Promise<SuggestedParams> {
  const params = await network.getSuggestedParams();
  assertNetwork(params, network);
  const round = BigInt(params.firstValid);
  const earlier = BigInt(builds++ % DISTINCT_VALIDITIES);
  const firstValid = round > earlier ? round - earlier : round;
  return { ...withHeadroom(params), firstValid, lastValid: round + LIFE };
}

/** What is signed for another network is money lost: no node decides that alone. */
function assertNetwork({ genesisHash }: SuggestedParams, network: NetworkService): void {
  const networkId = genesisHash && networkOfGenesisHash(bytesToBase64(genesisHash));
  if (networkId !== network.getCurrentNetworkId())
    throw new Error('The node that was asked belongs to another network.');
}

export const encodeNote = (note?: string) => (note ? new TextEncoder().encode(note) : undefined);

export function asSingle(txn: Transaction, shownFee?: number | bigint): SingleTransaction {
  const built = { txn, txnBytes: txn.toByte() };
  assertCost(built, shownFee);
  return built;
}

export function asGroup(transactions: Transaction[], needsMbrPayment: boolean): TransactionGroup {
  if (transactions.length > MAX_GROUP_SIZE)
    throw new Error(
      `This takes ${transactions.length} transactions, and at most ${MAX_GROUP_SIZE} can go together. Hide some in the list, and claim them afterwards.`,
    );
  for (const { fee } of transactions) assertUsualFee(fee);
  if (transactions.length > 1) assignGroupID(transactions);
  return { transactions, txnBytes: transactions.map((txn) => txn.toByte()), needsMbrPayment };
}

export function assertAddress(address: string, role: 'sender' | 'recipient' | 'owner'): void {
  if (!isValidAddress(address)) throw new Error(`Invalid ${role} address: ${address}`);
}
