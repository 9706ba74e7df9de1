import { computeGroupID, decodeUnsignedTransaction, type Transaction } from 'algosdk';

import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { costsOf } from './cost';
import type { Risk, TransactionSummaryItem } from './types';

const MIN_FEE = 1000n;
/** How many times the least fee a transaction may cost before somebody should notice. */
const USUAL_FEES = 10n;
export const usualFee = (count: number) => BigInt(count) * MIN_FEE * USUAL_FEES;
export const LARGEST_GROUP = 16;
/** ARC-0001: about half an hour. Anything later is a cheque that its holder cashes at will. */
const USUAL_DELAY = 500n;

/** What is known about a batch besides its entries. A signer phone knows none of it. */
export interface Circumstances {
  /** The entries are all that was asked for, the transactions of others included. */
  isWhole?: boolean;
  /** What whoever asks has said the batch is for. */
  networkId?: NetworkId;
  /** The round that each network has reached. */
  rounds?: Partial<Record<NetworkId, bigint>>;
}

interface ReadEntry {
  txn: Transaction;
  item: TransactionSummaryItem;
}

/** Gives what an own transaction may be regretted for, of what can't be seen from it alone. */
export function batchRisks(entries: readonly ReadEntry[], circumstances: Circumstances) {
  const own = entries.filter(({ item }) => item.isOwn);
  const others = entries.filter(({ item }) => !item.isOwn);
  // One may pay for the rest of its group, but not for a crowd that is there to hide the fee
  const paidFor = Math.min(entries.length, own.length * LARGEST_GROUP);
  const isCostly = own.reduce((sum, { txn }) => sum + txn.fee, 0n) > usualFee(paidFor);
  const isMixed = new Set(own.map(({ item }) => item.networkId)).size > 1;

  const groupRisk = ({ txn }: ReadEntry): Risk | undefined => {
    const fellows = entries.flatMap((other) => (isGrouped(txn, other.txn) ? other.txn : []));
    if (txn.group && !isOneGroup(fellows)) return brokenGroup;
    const givesAway = costsOf([txn]).some(({ sent, nfts }) => sent.length + nfts.length > 0);
    const isAlone = others.some((other) => !isGrouped(txn, other.txn));
    return givesAway && isAlone ? unbound : undefined;
  };

  return (entry: ReadEntry): Risk[] => {
    const { fee, firstValid } = entry.txn;
    const { networkId } = entry.item;
    const { isWhole, networkId: named, rounds } = circumstances;
    const round = networkId && rounds?.[networkId];
    return [
      fee > usualFee(isCostly ? 1 : LARGEST_GROUP) && costly,
      networkId && isMixed && amongOthers(networkId),
      networkId && named && named !== networkId && elsewhere(networkId, named),
      round !== undefined && firstValid - round > USUAL_DELAY && postdated(firstValid - round),
      isWhole && groupRisk(entry),
    ].filter((risk) => !!risk);
  };
}

const isEqual = (a: Uint8Array, b: Uint8Array) => a.every((byte, i) => byte === b[i]);

export const isGrouped = (a: Transaction, b: Transaction) =>
  !!a.group && !!b.group && isEqual(a.group, b.group);

/** A copy that belongs to no group. */
export function ungrouped(txn: Transaction): Transaction {
  const copy = decodeUnsignedTransaction(txn.toByte());
  copy.group = undefined;
  return copy;
}

/** The network holds a transaction to the group whose hash it carries, whatever is shown beside it. */
export function isOneGroup(members: readonly Transaction[]): boolean {
  if (members.length === 1 && !members[0]!.group) return true;
  if (members.length > LARGEST_GROUP) return false;
  const id = computeGroupID(members.map(ungrouped));
  return members.every(({ group }) => group && isEqual(group, id));
}

export const costly: Risk = {
  title: 'Unusually high fee',
  explanation: 'It is paid to the network whatever happens, and nobody gives it back.',
};

/** The same account has money on both: what is meant for one must not pass unseen on the other. */
const amongOthers = (networkId: NetworkId): Risk => ({
  title: 'Reaches into several networks',
  explanation: `This transaction is for ${getNetworkDisplayName(networkId)}. Others of this request are for another network.`,
});

const elsewhere = (networkId: NetworkId, named: NetworkId): Risk => ({
  title: 'For another network',
  explanation: `The request names ${getNetworkDisplayName(named)}, but this transaction spends on ${getNetworkDisplayName(networkId)}.`,
});

const postdated = (rounds: bigint): Risk => ({
  title: 'Valid only in the future',
  explanation: `It becomes valid ${rounds} rounds from now. Whoever holds it can send it then, and you cannot take your signature back.`,
});

const unbound: Risk = {
  title: 'Can go through alone',
  explanation:
    'It is not bound to what others are shown to send. You may pay while their part never happens.',
};

const brokenGroup: Risk = {
  title: 'Not the group that is shown',
  explanation:
    'It belongs to a group that these transactions do not add up to. What is shown with it may never happen.',
};
