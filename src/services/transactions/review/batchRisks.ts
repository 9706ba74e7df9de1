import { computeGroupID, decodeUnsignedTransaction, type Transaction } from 'algosdk';

import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { MAX_GROUP_SIZE } from '@/services/transactions/create/building';
import { costsOf } from './cost';
import { joinIds } from './details';
import { findHighFees } from './highFees';
import type { Risk, TransactionSummaryItem } from './types';

/**
 * About half an hour, as in ARC-0001. A transaction that becomes valid later could be sent long after it was signed.
 */
const MAX_USUAL_DELAY_ROUNDS = 500n;

/** What is known about a batch besides its entries. Empty on a signer phone. */
export interface BatchContext {
  /** The entries are the complete request, including the transactions of other accounts. */
  isComplete?: boolean;
  /** The network that the request names. */
  networkId?: NetworkId;
  /** The current round of each network. */
  rounds?: Partial<Record<NetworkId, bigint>>;
}

interface ReadEntry {
  /** In the request, from 1. */
  position: number;
  txn: Transaction;
  item: TransactionSummaryItem;
}

/** Returns a function for the risks of an own transaction that depend on the rest of the batch. */
export function batchRisks(entries: readonly ReadEntry[], circumstances: BatchContext) {
  const own = entries.filter(({ item }) => item.isOwn);
  const others = entries.filter(({ item }) => !item.isOwn);
  const hasHighFee = findHighFees(entries);
  const isMixed = new Set(own.map(({ item }) => item.networkId)).size > 1;

  // Checked once for each group, as that takes long for large transactions
  const checkedGroups = new Map<string, boolean>();
  const isComplete = (txn: Transaction): boolean => {
    const id = String(txn.group);
    const members = () => entries.flatMap((one) => (isGrouped(txn, one.txn) ? one.txn : []));
    const result = checkedGroups.get(id) ?? isOneGroup(members());
    checkedGroups.set(id, result);
    return result;
  };

  const groupRisk = ({ txn }: ReadEntry): Risk | undefined => {
    if (txn.group && !isComplete(txn)) return incompleteGroup;
    const givesAway = costsOf([txn]).some(({ sent, nfts }) => sent.length + nfts.length > 0);
    const bound = others.filter((other) => isGrouped(txn, other.txn));
    if (!givesAway || bound.length === others.length) return undefined;
    return bound.length > 0 ? partlyGrouped(bound.map(({ position }) => position)) : notGrouped;
  };

  return (entry: ReadEntry): Risk[] => {
    const { firstValid } = entry.txn;
    const { networkId } = entry.item;
    const { networkId: named, rounds } = circumstances;
    const round = networkId && rounds?.[networkId];
    return [
      hasHighFee(entry) && highFee,
      networkId && isMixed && severalNetworks(networkId),
      networkId && named && named !== networkId && wrongNetwork(networkId, named),
      round !== undefined &&
        firstValid - round > MAX_USUAL_DELAY_ROUNDS &&
        postdated(firstValid - round),
      circumstances.isComplete && groupRisk(entry),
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

/** Whether these transactions, in this order, are the complete group whose id they contain. */
export function isOneGroup(members: readonly Transaction[]): boolean {
  if (members.length === 1 && !members[0]!.group) return true;
  if (members.length > MAX_GROUP_SIZE) return false;
  const id = computeGroupID(members.map(ungrouped));
  return members.every(({ group }) => group && isEqual(group, id));
}

const highFee: Risk = {
  title: 'Unusually high fee',
  explanation: 'It is paid to the network whatever happens, and nobody gives it back.',
  threatens: 'assets',
};

/**
 * The account has money on both networks, and the user may not notice that some of the transactions are for another.
 */
const severalNetworks = (networkId: NetworkId): Risk => ({
  title: 'Reaches into several networks',
  explanation: `This transaction is for ${getNetworkDisplayName(networkId)}. Others of this request are for another network.`,
});

const wrongNetwork = (networkId: NetworkId, named: NetworkId): Risk => ({
  title: 'For another network',
  explanation: `The request names ${getNetworkDisplayName(named)}, but this transaction spends on ${getNetworkDisplayName(networkId)}.`,
  threatens: 'assets',
});

const postdated = (rounds: bigint): Risk => ({
  title: 'Valid only in the future',
  explanation: `It becomes valid ${rounds} rounds from now. Whoever holds it can send it then, and you cannot take your signature back.`,
});

const notGrouped: Risk = {
  title: 'Can go through alone',
  explanation:
    'It is not bound to what others are shown to send. You may pay while their part never happens.',
  threatens: 'assets',
};

/** Either one of several purchases, or a worthless one that is paid too well. Only the user can tell. */
const partlyGrouped = (positions: number[]): Risk => ({
  title: 'Can go through without the rest',
  explanation: `It is bound to transaction${positions.length > 1 ? 's' : ''} ${joinIds(positions)}, but not to everything that others are shown to send. You may pay while the rest never happens.`,
  threatens: 'assets',
});

const incompleteGroup: Risk = {
  title: 'Not the group that is shown',
  explanation:
    'It belongs to a group that these transactions do not add up to. What is shown with it may never happen.',
  threatens: 'assets',
};
