import type { Transaction } from 'algosdk';

import { MIN_FEE, REWARDS_FEE } from '@/services/network/networks';
import { MAX_GROUP_SIZE } from '@/services/transactions/create/building';
import { tokenCallOf } from './tokenCalls';
import type { TransactionSummaryItem } from './types';

/** A fee of more than this many times the minimum is shown as a risk. */
const USUAL_FEE_FACTOR = 10n;
const usualFee = (count: number) => BigInt(count) * MIN_FEE * USUAL_FEE_FACTOR;
/** Contracts may send so many transactions in a group, and a call pays for them. Tokens and NFTs send none. */
const CALLED_FEES = 256n * MIN_FEE;

interface Entry {
  txn: Transaction;
  item: Pick<TransactionSummaryItem, 'isOwn' | 'networkId'>;
}

/** Returns a function that tells whether an own transaction of the batch has an unusually high fee. */
export function findHighFees(entries: readonly Entry[]): (entry: Entry) => boolean {
  const own = entries.filter(({ item }) => item.isOwn);
  const paysForRewards = ({ txn }: Entry) => !!txn.keyreg?.voteKey && txn.fee >= REWARDS_FEE;
  const rewarded = new Map(own.filter(paysForRewards).map((one) => [one.item.networkId, one]));
  const feeOf = (entry: Entry) =>
    entry.txn.fee - (rewarded.get(entry.item.networkId) === entry ? REWARDS_FEE : 0n);

  // A transaction may pay the fees of its whole group, but not those of many others, which could hide a high fee
  const paidCount = Math.min(entries.length, own.length * MAX_GROUP_SIZE);
  const totalFee = own.reduce((sum, entry) => sum + feeOf(entry), 0n);
  const isTotalHigh = totalFee > usualFee(paidCount) + calledFees(entries);
  // A high total may consist of fees that would all be usual alone
  return (entry) =>
    feeOf(entry) > (isTotalHigh ? usualFee(1) : usualFee(MAX_GROUP_SIZE) + calledFees([entry]));
}

const calledFees = (entries: readonly Entry[]): bigint =>
  entries.some(({ txn }) => txn.applicationCall && !tokenCallOf(txn)) ? CALLED_FEES : 0n;
