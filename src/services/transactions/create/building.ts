import { assignGroupID, bytesToBase64, type SuggestedParams, type Transaction } from 'algosdk';

import { isValidAddress } from '@/utils/codecs/address';
import { networkOfGenesisHash } from '@/services/network/genesisHashes';
import type { NetworkService } from '@/services/network/NetworkService';
import { checkRound } from '@/services/network/node/checkRound';
import type { SingleTransaction, TransactionGroup } from '@/services/transactions/types';
import { VALIDITY_ROUNDS } from '@/services/transactions/validity';
import { assertCost, assertUsualFee, withHeadroom } from './fees';

export const MAX_GROUP_SIZE = 16;
/** The node that gets a transaction may be a few rounds behind the one that has named the round. */
const MIN_ROUND_OFFSET = 10;
const ROUND_OFFSETS = 100;
let buildCount = 0;

/**
 * The node's suggested parameters. The first valid round is different each time: two equal payments that are built in
 * the same round would otherwise be identical, and the chain would only accept one of them.
 */
export async function getFreshParams(network: NetworkService): Promise<SuggestedParams> {
  const asking = network.getSuggestedParams();
  const params = await checkRound(asking, (one) => one.firstValid, network.getIndexerClient());
  assertNetwork(params, network);
  const round = BigInt(params.firstValid);
  const offset = BigInt(MIN_ROUND_OFFSET + (buildCount++ % ROUND_OFFSETS));
  const firstValid = round > offset ? round - offset : round;
  return { ...withHeadroom(params), firstValid, lastValid: round + BigInt(VALIDITY_ROUNDS) };
}

/** A transaction for another network could cost money there, so the node's genesis hash isn't trusted. */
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
