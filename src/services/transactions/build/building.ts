import { assignGroupID, bytesToBase64, type SuggestedParams, type Transaction } from 'algosdk';

import { isValidAddress } from '@/utils/codecs/address';
import { networkOfGenesisHash } from '@/services/network/genesisHashes';
import type { NetworkService } from '@/services/network/NetworkService';
import type { SingleTransaction, TransactionGroup } from '@/services/transactions/types';

const MAX_GROUP_SIZE = 16;
const DISTINCT_VALIDITIES = 100;
let builds = 0;

/** What people are told that a transaction costs, before it is built. */
const LEAST_FEE = 1000;
/** For a group that is reviewed as it was built: a busy network may ask for somewhat more. */
const HIGHEST_FEE = 10_000;
/** Bytes of a small transaction: their fee can go by size, so what is built is checked again. */
const SMALL_SIZE = 250;

/**
 * The node's suggested parameters. Two equal payments built in the same round would be one and the
 * same transaction, and the second would never happen: so the validity of each build ends elsewhere.
 */
export async function getFreshParams(network: NetworkService): Promise<SuggestedParams> {
  const params = await network.getSuggestedParams();
  assertTrustworthy(params, network);
  const shorter = builds++ % DISTINCT_VALIDITIES;
  return { ...params, lastValid: BigInt(params.lastValid) - BigInt(shorter) };
}

/** What is signed for another network, or for any fee, is money lost: no node decides that alone. */
function assertTrustworthy({ genesisHash, fee, minFee }: SuggestedParams, network: NetworkService) {
  const networkId = genesisHash && networkOfGenesisHash(bytesToBase64(genesisHash));
  if (networkId !== network.getCurrentNetworkId())
    throw new Error('The node that was asked belongs to another network.');
  assertUsualFee(Math.max(Number(fee) * SMALL_SIZE, Number(minFee)));
}

function assertUsualFee(fee: number | bigint, highest: number | bigint = HIGHEST_FEE): void {
  if (fee > highest)
    throw new Error('The network asks for an unusually high fee at the moment. Try again later.');
}

/** No more is signed than was shown. `shownFee`: one that was shown in place of the least. */
export function assertShownFee({ fee }: Transaction, shownFee: number | bigint = 0): void {
  assertUsualFee(fee, shownFee > LEAST_FEE ? shownFee : LEAST_FEE);
}

export const encodeNote = (note?: string) => (note ? new TextEncoder().encode(note) : undefined);

export function asSingle(txn: Transaction, shownFee?: number | bigint): SingleTransaction {
  assertShownFee(txn, shownFee);
  return { txn, txnBytes: txn.toByte() };
}

export function asGroup(transactions: Transaction[], needsMbrPayment: boolean): TransactionGroup {
  if (transactions.length > MAX_GROUP_SIZE)
    throw new Error(
      `This takes ${transactions.length} transactions, and at most ${MAX_GROUP_SIZE} can go together. Choose fewer at once.`,
    );
  for (const { fee } of transactions) assertUsualFee(fee);
  if (transactions.length > 1) assignGroupID(transactions);
  return { transactions, txnBytes: transactions.map((txn) => txn.toByte()), needsMbrPayment };
}

export function assertAddress(address: string, role: 'sender' | 'recipient' | 'owner'): void {
  if (!isValidAddress(address)) throw new Error(`Invalid ${role} address: ${address}`);
}
